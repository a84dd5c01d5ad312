/*
 * Builds the lookup of one person's profile in a community, with roles as a further condition.
 * There is no excludeRemoved here, unlike in by-search, so removal is not filtered by this
 * combination.
 */
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import optionsForFindOne from "korvessa-collections/query-builders/options-for-find-one";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByPersonIdBuilder } from "korvessa-utilities/param-builders/find-by-person-id-builder";

export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByPersonIdBuilder, findByRoles),
  optionsForFindOne,
);
