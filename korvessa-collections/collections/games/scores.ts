import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import GameScoreModel from "korvessa-collections/models/games/score";
import * as scoresQueries from "korvessa-collections/query-builders/games/scores";
import { gameScoreSchema } from "korvessa-schema/models/games/score";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Every award of points. */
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
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "games-scores": GameScoresCollection;
  }
}

export const GameScores = builder(GameScoresCollection, COLLECTIONS_NAMES.GAMES_SCORES);
