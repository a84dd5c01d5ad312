/*
 * Makes a builder that selects records by `pageId`, a term that callers must give unless they pass
 * `optional`.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export default <const Optional extends boolean = false>(options?: { optional?: Optional }) =>
  paramBuilder(idSchema("pageId", options), equalsId("pageId"));
