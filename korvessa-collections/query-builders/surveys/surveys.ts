/*
 * Gathers the queries for surveys, with one search for the app and another for the API.
 */
import byCommunity from "korvessa-collections/query-builders/by-community";
import byId from "korvessa-collections/query-builders/by-community-and-id";
import bySelection from "korvessa-collections/query-builders/by-selection";
import { surveysBySearchQueryBuilder as bySearch } from "./by-search";
import bySearchForApi from "./by-search-for-api";

export const surveysQueryBuilders = { byCommunity, byId, bySearch, bySelection, bySearchForApi };
