/*
 * Builds the plain actions that drive the stored state of searchable selects. Each payload carries
 * the select's name, by which the reducer finds the entry to change. The `as const` on every
 * creator keeps its `type` a literal instead of a widened string, so a switch over the
 * `SelectSearchAction` union can tell the payloads apart.
 */
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";

export const INITIALIZE = "redux-select-search/INITIALIZE";
export const DESTROY = "redux-select-search/DESTROY";
export const SEARCH = "redux-select-search/SEARCH";
export const ADD_IDS = "redux-select-search/ADD_IDS";

type Named = Readonly<{ name: string }>;
type Search = Named &
  Readonly<{ query?: string | null; searchBy?: readonly SearchTerm[]; offline?: boolean }>;
type Ids = Named & Readonly<{ ids: string | readonly string[] }>;

export const initialize = ({ name }: Named) => ({ type: INITIALIZE, payload: { name } }) as const;

export const destroy = ({ name }: Named) => ({ type: DESTROY, payload: { name } }) as const;

export const search = ({ name, query, searchBy, offline }: Search) =>
  ({ type: SEARCH, payload: { name, query, searchBy, offline } }) as const;

/** Ids whose records the select offers whatever is searched for. */
export const addIds = ({ name, ids }: Ids) => ({ type: ADD_IDS, payload: { name, ids } }) as const;

export type SelectSearchAction = ReturnType<
  typeof initialize | typeof destroy | typeof search | typeof addIds
>;
