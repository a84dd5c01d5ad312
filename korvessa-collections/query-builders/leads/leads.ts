/*
 * Gathers the leads' search and the shared lookup by community and id.
 */
import byId from "korvessa-collections/query-builders/by-community-and-id";
import { bySearch } from "./by-search";

export const leadsQueryBuilders = { bySearch, byId };
