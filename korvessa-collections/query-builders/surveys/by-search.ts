/*
 * Searches the surveys of a community by typed fields, type, survey and entity, without the
 * removed and blank ones and without ids that the terms exclude.
 */
import excludeBlank from "korvessa-collections/param-builders/exclude-blank-builder";
import excludeIds from "korvessa-collections/param-builders/exclude-ids";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { findByEntityIdBuilder } from "korvessa-collections/param-builders/find-by-entity-id";
import { findBySurveyIdBuilder } from "korvessa-collections/param-builders/find-by-survey-id";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByTypeBuilder } from "korvessa-utilities/param-builders/find-by-type-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * The same options as in the query below, for use without its selector.
 */
export { optionsForSearch as optionsBuilder };

/**
 * A named export, which the set of survey queries takes in as bySearch. Removed and blank surveys
 * are left out here but not in the search for the API.
 */
export const surveysBySearchQueryBuilder = createQueryBuilder(
  combineParamBuilders(
    excludeRemoved,
    excludeBlank,
    findByCommunityIdBuilder,
    searchByFieldBuilder,
    findByTypeBuilder,
    findBySurveyIdBuilder,
    findByEntityIdBuilder,
    excludeIds,
  ),
  optionsForSearch,
);
