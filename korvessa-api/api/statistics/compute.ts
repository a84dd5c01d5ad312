/** Loading this module has figures computed, by the search engine or without one. Server only. */
import { statistics } from "korvessa-api/api/statistics/methods/query-statistics-method";
import "korvessa-collections/elastic-search/synchronize";
import { queryStatistics } from "korvessa-utilities/korvessa-statistics/query-statistics";

statistics.provide(queryStatistics);
