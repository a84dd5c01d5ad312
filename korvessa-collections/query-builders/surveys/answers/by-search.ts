/*
 * Searches the answers of a community by typed fields and survey instance, leaving out the removed
 * and blank ones.
 */
import excludeBlank from "korvessa-collections/param-builders/exclude-blank-builder";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { findBySurveyInstanceIdBuilder } from "korvessa-collections/param-builders/find-by-survey-instance-id";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * Gives the options on their own too, the same ones the query below uses.
 */
export { optionsForSearch as optionsBuilder };

/**
 * Narrows by survey instance, whereas the search for the API narrows by survey.
 */
export const surveysAnswersBySearchQueryBuilder = createQueryBuilder(
  combineParamBuilders(
    excludeRemoved,
    excludeBlank,
    findByCommunityIdBuilder,
    searchByFieldBuilder,
    findBySurveyInstanceIdBuilder,
  ),
  optionsForSearch,
);
