import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { Backlog } from "korvessa-platform/jobs/backlog";
import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import {
  awardPointsForActivity,
  AwardOnInsert,
  AwardOnUpdate,
  type Rules,
  type Write,
} from "korvessa-collections/collections/mixins/gamifiable/rules";
import type { AfterInsert, AfterUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";
import type Community from "korvessa-collections/models/communities/community";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { GameActivity } from "korvessa-utilities/constants/games";
import { textOf } from "korvessa-utilities/common/operation";

/** Hardly anything changes less often, and each thing that anybody does asks for it. */
const communities = new ResultCache<Community | undefined>({ keyPrefix: "playing-communities" });

type Playing = { awardInserted(id: string): void };

const isPlaying = (collection: object): collection is Playing => "awardInserted" in collection;

/** An award costs more than most of what it is given for: when a large audience votes, they get their points a little later. */
const dueAwards = new Backlog("awards", awardInsertions, {
  atOnce: 50,
  after: 250,
  together: 10,
  share: 0.25,
  patience: 20_000,
});

function awardInsertions(collectionName: string, ids: readonly string[]): void {
  const collection = getCollection(collectionName);
  if (isPlaying(collection)) for (const id of ids) collection.awardInserted(id);
}

/**
 * Gives members points for what they do, where the community plays: each activity has a rule that finds it in a
 * write. `trackable` must lie beneath, so that an upsert is known for the insert or update that it was.
 */
export const gamifiable =
  (activities: readonly GameActivity[] = []) =>
  <Base extends Hooked>(base: Base) =>
    class Gamifiable extends base {
      override afterInsert(...[id, document, options, context]: AfterInsert): void {
        const isDue = isServer && activities.some((activity) => AwardOnInsert[activity]);
        if (isDue && this._name && this.#playingCommunity(id)) dueAwards.add(id, this._name);
        super.afterInsert(id, document, options, context);
      }

      override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
        for (const id of context.changedIds ?? []) {
          const previous = context.prevValues?.[id];
          if (options.upsert && !previous) this.#award(AwardOnInsert, { id, modifier, previous });
          this.#award(AwardOnUpdate, { id, modifier, previous });
        }
        super.afterUpdate(selector, modifier, options, result, context);
      }

      /** Where a document belongs, if members earn points there now. */
      #playingCommunity(_id: string): Community | undefined {
        const [document] = this.table.find({ selector: { _id }, fields: { communityId: 1 } });
        const communityId = textOf(document, "communityId");
        const community = communities.recall(communityId, () =>
          getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId),
        );
        return community?.canGamifyAction() ? community : undefined;
      }

      awardInserted(id: string): void {
        this.#award(AwardOnInsert, { id, modifier: {}, previous: undefined });
      }

      /** For what a write had to leave open. */
      awardUpdated(id: string): void {
        this.#award(AwardOnUpdate, { id, modifier: {}, previous: undefined });
      }

      /** A game that fails keeps nobody from what they do. */
      #award(rules: Rules, write: Write): void {
        const due = activities.flatMap((activity) => {
          const rule = rules[activity];
          return rule ? { activity, rule } : [];
        });
        if (!isServer || due.length === 0) return;
        try {
          const community = this.#playingCommunity(write.id);
          if (!community) return;
          for (const { activity, rule } of due)
            awardPointsForActivity({ ...rule(write), community, activityRuleKey: activity });
        } catch (error) {
          _console.warn("Error awarding points", error);
        }
      }
    };
