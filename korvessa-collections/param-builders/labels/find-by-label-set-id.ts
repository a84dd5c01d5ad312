/*
 * Turns either of two terms into a condition on `labelSetId`.
 */
import { idSchema, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Labels of one set, else of any of several. */
export default paramBuilder(
  idSchema("labelSetId", { optional: true }).extend(idsSchema("labelSetsIds", { optional: true })),
  ({ labelSetId, labelSetsIds }) => {
    // An empty `labelSetsIds` is still truthy, so it becomes `$in: []` and matches no label.
    if (labelSetId) return { labelSetId };
    return labelSetsIds ? { labelSetId: { $in: labelSetsIds } } : {};
  },
);
