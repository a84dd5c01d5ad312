/*
 * Finds the answers of a community for the API, by typed fields and by survey.
 */
import { findBySurveyIdBuilder } from "korvessa-collections/param-builders/find-by-survey-id";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * No builder leaves out removed or blank answers here, as the other search for answers does.
 */
export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, searchByFieldBuilder, findBySurveyIdBuilder),
  optionsForSearch,
);
