/*
 * Tells the labels collection which labels need a new count after records are inserted, updated or
 * removed. Each hook lets the base act first, then works out the label ids concerned and hands
 * them to `recount`. Inserts and removals concern all labels of a record, updates only those that
 * differ.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import type {
  AfterInsert,
  AfterRemove,
  AfterUpdate,
  Hooked,
} from "korvessa-collections/collections/mixins/hooks";
import { membersOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { xor } from "korvessa-vendor/lodash";

const labelsOf = (record: unknown): readonly unknown[] => membersOf(record, "labelsIds");

/**
 * With no labels concerned, or off the server, the labels collection is not even looked up.
 */
function recount(labelsIds: readonly unknown[]): void {
  if (isServer && labelsIds.length > 0)
    getCollection(COLLECTIONS_NAMES.LABELS).invalidateCounts({ _id: { $in: labelsIds } });
}

/** Labels say how many records carry them: those that a write gives or takes are soon counted anew. */
const countsLabels = <Base extends Hooked>(base: Base) =>
  class CountsLabels extends base {
    override afterInsert(...[id, document, options, context]: AfterInsert): void {
      super.afterInsert(id, document, options, context);
      recount(labelsOf(document));
    }

    override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
      super.afterUpdate(selector, modifier, options, result, context);
      const { changedIds = [], prevValues = {} } = context;
      const changed = this.table.find({ selector: { _id: { $in: changedIds } }, fields: { labelsIds: 1 } });
      // `xor` keeps what is in just one of the two lists: from a, b to b, c it gives a and c,
      // while b keeps its count.
      recount(changed.flatMap((now) => xor(labelsOf(now), labelsOf(prevValues[now._id]))));
    }

    override afterRemove(...[selector, options, result, context]: AfterRemove): void {
      super.afterRemove(selector, options, result, context);
      // The records are gone from the table by now, so their labels come from what the context has
      // kept.
      recount((context.removedItems ?? []).flatMap(labelsOf));
    }
  };

export default countsLabels;
