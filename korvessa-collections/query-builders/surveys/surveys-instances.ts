/*
 * Gathers the queries for survey instances under their names; byId asks for the community as well.
 */
import byCommunity from "korvessa-collections/query-builders/by-community";
import byId from "korvessa-collections/query-builders/by-community-and-id";
import bySelection from "korvessa-collections/query-builders/by-selection";
import { surveysInstancesBySearchQueryBuilder as bySearch } from "./survey-instances/by-search";

export const surveysInstancesQueryBuilders = { byId, byCommunity, bySearch, bySelection };
