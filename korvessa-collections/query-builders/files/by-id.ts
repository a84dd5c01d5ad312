/*
 * Builds the query that finds a file by its id.
 */
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByIdBuilder } from "korvessa-utilities/param-builders/find-by-id-builder";

/**
 * The id alone is not enough: the file must also belong to the community, pass the role filter and
 * not be removed.
 */
export default createQueryBuilder(
  combineParamBuilders(findByRoles, excludeRemoved, findByCommunityIdBuilder, findByIdBuilder),
);
