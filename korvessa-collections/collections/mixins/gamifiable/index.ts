import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import {
  awardPointsForActivity,
  AwardOnInsert,
  AwardOnUpdate,
  type Rules,
  type Write,
} from "korvessa-collections/collections/mixins/gamifiable/rules";
import type { AfterInsert, AfterUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { GameActivity } from "korvessa-utilities/constants/games";
import { textOf } from "korvessa-utilities/common/operation";

/**
 * Gives members points for what they do, where the community plays: each activity has a rule that finds it in a
 * write. `trackable` must lie beneath, so that an upsert is known for the insert or update that it was.
 */
export const gamifiable =
  (activities: readonly GameActivity[] = []) =>
  <Base extends Hooked>(base: Base) =>
    class Gamifiable extends base {
      override afterInsert(...[id, document, options, context]: AfterInsert): void {
        this.#award(AwardOnInsert, { id, modifier: {}, previous: undefined });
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

      /** A game that fails keeps nobody from what they do. */
      #award(rules: Rules, write: Write): void {
        const due = activities.flatMap((activity) => {
          const rule = rules[activity];
          return rule ? { activity, rule } : [];
        });
        if (!isServer || due.length === 0) return;
        try {
          const [document] = this.table.find({ selector: { _id: write.id }, fields: { communityId: 1 } });
          const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(
            textOf(document, "communityId"),
          );
          if (!community?.canGamifyAction()) return;
          for (const { activity, rule } of due)
            awardPointsForActivity({ ...rule(write), community, activityRuleKey: activity });
        } catch (error) {
          _console.warn("Error awarding points", error);
        }
      }
    };
