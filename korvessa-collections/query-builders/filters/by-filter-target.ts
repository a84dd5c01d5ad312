/*
 * Builds the query that finds filters by their target, and keeps the result within one community
 * by combining both conditions.
 */
import findByFilterTarget from "korvessa-collections/param-builders/filters/find-by-filter-target";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

export default createQueryBuilder(combineParamBuilders(findByCommunityIdBuilder, findByFilterTarget));
