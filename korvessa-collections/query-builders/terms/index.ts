/*
 * Gives the search for terms the name bySearch.
 */
import { termsBySearch } from "./by-search";

export const termsQueries = { bySearch: termsBySearch };
