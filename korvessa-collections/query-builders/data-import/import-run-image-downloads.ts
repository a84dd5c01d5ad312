/*
 * Builds the query that pages through what belongs to one import run of a community.
 */
import findByImportRunId from "korvessa-collections/param-builders/data-import/find-by-import-run-id";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { limitBuilder } from "korvessa-utilities/param-builders/limit-builder";
import { skipBuilder } from "korvessa-utilities/param-builders/skip-builder";

/**
 * The second group sets just limit and skip; a `sortBy` in the terms has no builder here to read
 * it.
 */
export const byImportRunId = createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByImportRunId),
  combineParamBuilders(limitBuilder, skipBuilder),
);
