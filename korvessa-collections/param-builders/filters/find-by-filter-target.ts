/*
 * Limits records to one `target`; without a `filterTarget` it adds no condition.
 */
import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export default paramBuilder(schema({ filterTarget: { type: String, optional: true } }), ({ filterTarget }) =>
  filterTarget ? { target: filterTarget } : {},
);
