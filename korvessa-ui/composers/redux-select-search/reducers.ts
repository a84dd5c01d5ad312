/*
 * Keeps one immutable entry per select name and answers each action with the next state.
 * Initializing sets a fresh entry and destroying removes it, while searches and added ids go
 * through `edit`. A search with text drops `ids`, and adding ids drops `_searchCache`, so the
 * later of the two decides what the entry holds.
 */
import * as actions from "korvessa-ui/composers/redux-select-search/actions";
import type { SelectSearchAction } from "korvessa-ui/composers/redux-select-search/actions";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { IDENTITY_TAG } from "korvessa-utilities/constants/searchable";
import { Map } from "korvessa-vendor/immutable";
import type { MapOf } from "korvessa-vendor/immutable";

/** What a searchable select keeps: the terms by which its options are found. */
export type SelectSearchEntry = {
  ids?: readonly string[];
  /** As it was typed. */
  lastSearchQuery?: string;
  _searchCache?: readonly Readonly<{ value: string; tags: string }>[];
  limit?: number;
  skip?: number;
  searchBy?: readonly SearchTerm[] | undefined;
  /** The typed text while there is no server to search by it. */
  name?: string;
};

type Entry = MapOf<SelectSearchEntry>;
export type SelectSearchState = Map<string, Entry>;

const initial: SelectSearchState = Map();

const fresh: Entry = Map<SelectSearchEntry>({
  ids: [],
  lastSearchQuery: "",
  _searchCache: [],
  limit: 20,
  skip: 0,
});

type Search = ReturnType<typeof actions.search>["payload"];

function searched(entry: Entry, { query, searchBy, offline }: Search): Entry {
  // An empty query leaves `ids` alone, so ids added just before a reset outlive it.
  if (!query) return entry.delete("_searchCache");
  const typed = entry.set("lastSearchQuery", query).delete("ids");
  if (offline) return typed.set("name", query).delete("_searchCache");
  // Typing " ann " searches for "ann", while `lastSearchQuery` keeps the spaces.
  return typed
    .set("_searchCache", [{ value: query.trim(), tags: IDENTITY_TAG }])
    .set("searchBy", searchBy)
    .delete("name");
}

/**
 * A name without an entry starts from `fresh`, so a change that comes before INITIALIZE doesn't
 * fail, though INITIALIZE then overwrites it.
 */
const edit = (state: SelectSearchState, name: string, change: (entry: Entry) => Entry): SelectSearchState =>
  state.set(name, change(state.get(name) ?? fresh));

export default function reducer(
  state: SelectSearchState = initial,
  { type, payload }: SelectSearchAction,
): SelectSearchState {
  switch (type) {
    case actions.INITIALIZE:
      return state.set(payload.name, fresh);
    case actions.DESTROY:
      return state.delete(payload.name);
    case actions.ADD_IDS:
      // `flat` turns the single id "a" into ["a"] and leaves a list as it is; earlier ids are
      // replaced, not joined.
      return edit(state, payload.name, (entry) =>
        entry.set("ids", [payload.ids].flat()).delete("_searchCache"),
      );
    case actions.SEARCH:
      // A reset may come when the select has left the page.
      if (!payload.query && !state.has(payload.name)) return state;
      return edit(state, payload.name, (entry) => searched(entry, payload));
    default:
      return state;
  }
}
