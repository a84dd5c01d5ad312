/*
 * Lists a community's roles with paging, which the roles `byCommunity` query lacks: `skip: 1` with
 * `limit: 1` gives the second role.
 */
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

export const rolesBySearchForApi = createQueryBuilder(findByCommunityIdBuilder, optionsForFind);
