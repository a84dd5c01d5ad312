/*
 * Builds a query that narrows by location ids and by roles together, and passes no builder for
 * options.
 */
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByLocationIdsBuilder } from "korvessa-utilities/param-builders/find-by-location-ids-builder";

export default createQueryBuilder(combineParamBuilders(findByLocationIdsBuilder, findByRoles));
