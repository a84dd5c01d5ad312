import { schema } from "korvessa-platform/schema/schema";
import { FieldPath } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Only records that have all of these fields. */
export default paramBuilder(
  schema({ excludeBlank: { type: Array, optional: true, maxCount: 30 }, "excludeBlank.$": FieldPath }),
  ({ excludeBlank: fields = [] }) =>
    // Apart from the conditions that other builders have on the same fields.
    fields.length > 0 ? { $and: fields.map((field) => ({ [field]: { $exists: true } })) } : {},
);
