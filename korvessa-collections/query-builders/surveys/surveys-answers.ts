/*
 * Gathers the queries for survey answers under the names by which they are chosen.
 */
import byCommunity from "korvessa-collections/query-builders/by-community";
import byId from "korvessa-collections/query-builders/by-community-and-id";
import byPersonId from "korvessa-collections/query-builders/by-person-id";
import bySelection from "korvessa-collections/query-builders/by-selection";
import { surveysAnswersBySearchQueryBuilder as bySearch } from "./answers/by-search";
import bySearchForApi from "./answers/by-search-for-api";

/**
 * byId also asks for the community, so an id alone is not enough.
 */
export const surveysAnswersQueryBuilders = {
  byCommunity,
  byPersonId,
  byId,
  bySearch,
  bySelection,
  bySearchForApi,
};
