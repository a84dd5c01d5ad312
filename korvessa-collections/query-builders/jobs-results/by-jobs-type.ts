/*
 * Builds the query that finds a community's job results by type, sorted and limited.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByTypeBuilder } from "korvessa-utilities/param-builders/find-by-type-builder";
import { limitBuilder } from "korvessa-utilities/param-builders/limit-builder";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";

/**
 * `sortBuilder` is a factory and must be called even without defaults; `limitBuilder` is a param
 * builder already and is passed as it is.
 */
export const byJobsType = createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByTypeBuilder),
  combineParamBuilders(sortBuilder(), limitBuilder),
);
