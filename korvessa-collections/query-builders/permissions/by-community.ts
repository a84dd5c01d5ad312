/*
 * Builds the query for a community's permissions, narrowed by system attribute, when and group.
 * Without a when param the cases expect only permissions whose when is null or absent, so owner is
 * left out.
 */
import findBySystemAttribute from "korvessa-collections/param-builders/find-by-system-attribute-builder";
import findByGroup from "korvessa-collections/param-builders/permissions/find-by-group";
import findByWhen from "korvessa-collections/param-builders/permissions/find-by-when";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findBySystemAttribute, findByWhen, findByGroup),
);
