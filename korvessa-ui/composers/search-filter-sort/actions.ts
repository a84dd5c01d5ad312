/*
 * Builds the plain actions that start, change and drop the search and sort settings held under a
 * list's name. The creators only pack their arguments: a setting that is left out travels as
 * undefined, and the reducer decides what that means.
 */
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import type { Sort } from "korvessa-utilities/constants/filter-targets";

export const SFS_INITIALIZE = "SFS_INITIALIZE";
export const SFS_UPDATE = "SFS_UPDATE";
export const SFS_DESTROY = "SFS_DESTROY";

/** How a list is searched and sorted. */
export type SearchAndSort = Readonly<{ sortBy?: readonly Sort[]; searchBy?: readonly SearchTerm[] }>;

export const initialize = (name: string, { sortBy, searchBy }: SearchAndSort = {}) =>
  ({ type: SFS_INITIALIZE, payload: { name, sortBy, searchBy } }) as const;

export const update = (name: string, { sortBy, searchBy }: SearchAndSort = {}) =>
  ({ type: SFS_UPDATE, payload: { name, sortBy, searchBy } }) as const;

export const destroy = (name: string) => ({ type: SFS_DESTROY, payload: { name } }) as const;

/**
 * Each creator's `as const` keeps `type` a literal, so a switch on it narrows the payload.
 */
export type SearchFilterSortAction = ReturnType<typeof initialize | typeof update | typeof destroy>;
