/*
 * Builds the query that finds the features at one location of a map, within the community given in
 * the terms.
 */
import { findByLocationId, findByMapId } from "korvessa-collections/param-builders/maps";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

export default createQueryBuilder(
  combineParamBuilders(findByMapId, findByLocationId, findByCommunityIdBuilder),
);
