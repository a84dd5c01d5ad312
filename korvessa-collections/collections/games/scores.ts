/*
 * Stores awards of points and keeps the total on each profile in step with them. An insert adds
 * its points through `addToProfile`, and a removal first subtracts what it is about to take away.
 * Both do so on the server alone, so a browser that runs the same hooks doesn't count an award a
 * second time.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type AfterInsert, type BeforeRemove } from "korvessa-collections/collections/mixins/hooks";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import GameScoreModel from "korvessa-collections/models/games/score";
import * as scoresQueries from "korvessa-collections/query-builders/games/scores";
import { gameScoreSchema } from "korvessa-schema/models/games/score";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Every award of points. A member's profile has the sum of their own. */
class GameScoresCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.GAMES_SCORES,
    schema: gameScoreSchema,
    record: GameScoreModel,
  }),
  hooks,
  common,
  aggregatable,
  timestampable,
  redisNamespaceble,
  queryable2(scoresQueries),
) {
  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    if (isServer) addToProfile(String(document["profileId"]), Number(document["points"]));
    super.afterInsert(id, document, options, context);
  }

  /**
   * The sums must be made before the removal, while the documents can still be found. Grouping
   * gives one update per profile: removing awards of 10 and 5 of the same profile changes it once,
   * by -15.
   */
  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    const byProfile = { _id: "$profileId", totalPoints: { $sum: "$points" } };
    if (isServer)
      for (const { _id, totalPoints } of this.table.aggregate([{ $match: selector }, { $group: byProfile }]))
        addToProfile(String(_id), -Number(totalPoints));
    return super.beforeRemove(selector, options, context);
  }
}

/**
 * Takes negative points too, for removals.
 */
function addToProfile(profileId: string, points: number): void {
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  // `$inc` adds to whatever is stored at that moment, so no earlier reading of the total can be
  // out of date. With `noHooks` the change of the total doesn't set off the hooks of profiles.
  profiles.update(profileId, { $inc: { points } }, { noHooks: true });
}

/**
 * Gives `getCollection("games-scores")` its type.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "games-scores": GameScoresCollection;
  }
}

export const GameScores = builder(GameScoresCollection, COLLECTIONS_NAMES.GAMES_SCORES);
