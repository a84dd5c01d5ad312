/*
 * Keeps a flag, `needsToBeCounted`, on documents whose counts are stale. `invalidateCounts` sets
 * it, and a later call of `countNeedsToBeCounted` collects the flagged ids and lets each record
 * count itself before the flag is lifted. Setting and lifting happen on the server only, and both
 * ask for no hooks.
 */
import { atomic } from "korvessa-platform/collection/tables";
import type { Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { buildNoopThrow } from "korvessa-utilities/common/noop";

const MARKED = { needsToBeCounted: true };

type Counted = { updateCounts(): unknown };

/**
 * Records without `updateCounts` are accepted by `countAnew` too: they are only unmarked.
 */
const isCounted = (record: unknown): record is Counted =>
  typeof record === "object" && record !== null && "updateCounts" in record;

/** Marks documents whose figures are out of date, so that a later pass counts anew: not every write has to. */
const countInvalidatable =
  () =>
  <Base extends CollectionClass>(base: Base) =>
    class CountInvalidatable extends base {
      invalidateCounts(selector: Selector | string): void {
        // An empty selector would mark the whole collection, so it is refused. The check covers an
        // empty string as well, since `Object.keys` of a string lists its character positions.
        if (!isServer || Object.keys(selector).length === 0) return;
        const options = { multi: true, noHooks: true, pushToRedis: false };
        const found = typeof selector === "string" ? { _id: selector } : selector;
        // Leaves out documents already marked, so repeated invalidation does not write them again.
        const unmarked = { $and: [found, { needsToBeCounted: { $ne: true } }] };
        this.update(unmarked, { $set: MARKED }, options, buildNoopThrow());
      }

      findNeedsToBeCounted(): this["record"][] {
        return this.find(MARKED).fetch();
      }

      countNeedsToBeCounted(): void {
        // The ids are gathered in full before the first count, so lifting marks does not disturb
        // the loop.
        this.idsToBeCounted().forEach((id) => this.countAnew(id));
      }

      idsToBeCounted(): string[] {
        return this.table.find({ selector: MARKED, fields: { _id: 1 } }).map(({ _id }) => _id);
      }

      /** What changes while another process counts marks the record again. */
      countAnew(id: string): void {
        atomic(() => {
          const record = this.findOne(id);
          if (isCounted(record)) record.updateCounts();
          // Comes last: if `updateCounts` throws, this line is not reached and the mark is not
          // lifted here.
          this.markHasBeenCounted(id);
        });
      }

      markHasBeenCounted(id: string): void {
        if (isServer)
          this.update(id, { $unset: { needsToBeCounted: "" } }, { noHooks: true, pushToRedis: false });
      }
    };

export default countInvalidatable;

export type CountInvalidatable = InstanceType<ReturnType<ReturnType<typeof countInvalidatable>>>;
