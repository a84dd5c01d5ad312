/*
 * Leaves out the records with these ids; an absent or empty list adds no condition.
 */
import { idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export default paramBuilder(idsSchema("excludeIds", { optional: true }), ({ excludeIds = [] }) =>
  excludeIds.length > 0 ? always({ _id: { $nin: excludeIds } }) : {},
);
