import type { Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { buildNoopThrow } from "korvessa-utilities/common/noop";

type Counted = { updateCounts(): unknown };

const isCounted = (record: unknown): record is Counted =>
  typeof record === "object" && record !== null && "updateCounts" in record;

/** Marks documents whose figures are out of date, so that a later pass counts anew: not every write has to. */
const countInvalidatable =
  () =>
  <Base extends CollectionClass>(base: Base) =>
    class CountInvalidatable extends base {
      invalidateCounts(selector: Selector | string): void {
        if (!isServer || Object.keys(selector).length === 0) return;
        const options = { multi: true, noHooks: true, pushToRedis: false };
        this.update(selector, { $set: { needsToBeCounted: true } }, options, buildNoopThrow());
      }

      findNeedsToBeCounted(): this["record"][] {
        return this.find({ needsToBeCounted: true }).fetch();
      }

      countNeedsToBeCounted(): void {
        for (const { _id } of this.table.find({ selector: { needsToBeCounted: true }, fields: { _id: 1 } })) {
          const record = this.findOne(_id);
          if (isCounted(record)) record.updateCounts();
          this.markHasBeenCounted(_id);
        }
      }

      markHasBeenCounted(id: string): void {
        if (isServer)
          this.update(id, { $unset: { needsToBeCounted: "" } }, { noHooks: true, pushToRedis: false });
      }
    };

export default countInvalidatable;
