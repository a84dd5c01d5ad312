/*
 * Holds one immutable entry of settings per list name and answers an action with the next map,
 * leaving the earlier one untouched. Starting and updating both replace the entry under the name
 * as a whole, and destroying removes it.
 */
import * as actions from "korvessa-ui/composers/search-filter-sort/actions";
import type { SearchAndSort, SearchFilterSortAction } from "korvessa-ui/composers/search-filter-sort/actions";
import { Map } from "korvessa-vendor/immutable";
import type { MapOf } from "korvessa-vendor/immutable";
import { omitBy } from "korvessa-vendor/lodash";

export type SearchFilterSortState = Map<string, MapOf<SearchAndSort>>;

const initial: SearchFilterSortState = Map();

export default function reducer(
  state: SearchFilterSortState = initial,
  { type, payload }: SearchFilterSortAction,
): SearchFilterSortState {
  switch (type) {
    case actions.SFS_INITIALIZE: {
      const { name, sortBy = [], searchBy = [] } = payload;
      return state.set(name, Map<SearchAndSort>({ sortBy, searchBy }));
    }
    case actions.SFS_UPDATE: {
      const { name, sortBy, searchBy } = payload;
      // Nothing is merged with the earlier entry: an update with only `sortBy` leaves an entry
      // without a `searchBy` key.
      return state.set(
        name,
        Map<SearchAndSort>(omitBy({ sortBy, searchBy }, (value) => value === undefined)),
      );
    }
    case actions.SFS_DESTROY:
      return state.delete(payload.name);
    default:
      return state;
  }
}
