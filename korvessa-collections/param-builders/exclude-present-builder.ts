import { schema } from "korvessa-platform/schema/schema";
import { FieldPath } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Only records that have none of these fields. */
export default paramBuilder(
  schema({ excludePresent: { type: Array, optional: true, maxCount: 30 }, "excludePresent.$": FieldPath }),
  ({ excludePresent: fields = [] }) =>
    // Apart from the conditions that other builders have on the same fields.
    fields.length > 0 ? { $and: fields.map((field) => ({ [field]: { $exists: false } })) } : {},
);
