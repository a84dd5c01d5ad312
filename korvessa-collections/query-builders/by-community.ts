/*
 * Builds the query that finds documents by community, taking its options from the shared
 * `optionsForFind`.
 */
import { createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import optionsForFind from "./options-for-find";

export default createQueryBuilder(findByCommunityIdBuilder, optionsForFind);
