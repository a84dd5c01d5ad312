/*
 * Builds the query that finds several files by their ids, under the same role, community and
 * removal filters as the query for a single file, and optionally by type.
 */
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByIdsBuilder } from "korvessa-utilities/param-builders/find-by-ids-builder";
import { findByTypeBuilder } from "korvessa-utilities/param-builders/find-by-type-builder";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";

/**
 * Files come oldest first by default, not in the order of the ids given. No limit builder takes
 * part, so the list of ids bounds the result.
 */
export default createQueryBuilder(
  combineParamBuilders(
    findByRoles,
    excludeRemoved,
    findByCommunityIdBuilder,
    findByIdsBuilder(),
    findByTypeBuilder,
  ),
  sortBuilder({ defaults: [{ field: "createdAt", order: SORT_ORDER.ASCENDING }] }),
);
