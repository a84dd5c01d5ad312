import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByIdsSchema = <const Optional extends boolean = false>(options?: { optional?: Optional }) =>
  idsSchema("ids", options);
export const findByIdsConverter = holdsOneOf("ids", "_id", { emptyMeansAll: true });

/** An empty list is no condition: whoever may hold one does not ask. */
export const findByIdsBuilder = <const Optional extends boolean = false>(options?: { optional?: Optional }) =>
  paramBuilder(findByIdsSchema(options), findByIdsConverter);
