import { getLocation } from "korvessa-ui/composers/with-app-router/helpers";
import type { RouterOptions, RoutingStore } from "korvessa-ui/composers/with-app-router/helpers";
import { pagesBehind } from "korvessa-ui/router/history";
import type { QueryParams, RouterLocation } from "korvessa-ui/router/location";
import {
  HASH_PREFIX_FORMAT,
  objectToString,
  stringToObject,
} from "korvessa-utilities/common/url/query-string-helper";
import { omit } from "korvessa-vendor/lodash";
import { stringify } from "korvessa-vendor/query-string";

/** An address that the user has visited. */
export class RouteEntry {
  readonly pathname: string;
  readonly hash: string;
  readonly hashQuery: QueryParams;
  readonly search: string;
  readonly searchQuery: QueryParams;

  constructor({ pathname, hash, hashQuery, search, searchQuery }: RouteEntry) {
    this.pathname = pathname;
    this.hash = hash;
    this.hashQuery = hashQuery;
    this.search = search;
    this.searchQuery = searchQuery;
  }
}

/** The addresses that were visited on this page, the oldest first. */
export class RouteHistory {
  readonly routes: RouteEntry[] = [];

  /** How far a way back leads within the application. */
  get length(): number {
    return pagesBehind();
  }

  add(entry: RouteEntry): void {
    this.routes.push(entry);
  }
}

export const createRouteHistory = (): RouteHistory => new RouteHistory();

/** The hash that leads back to a state of the page; without a query there is none. */
export const toHash = (query: QueryParams): string => {
  const text = objectToString(query);
  return text && `${HASH_PREFIX_FORMAT}?${text}`;
};

function toEntry(location: RouterLocation, excluded: readonly string[]): RouteEntry {
  const hashQuery = omit(stringToObject(location.hash), excluded);
  const searchQuery = omit(location.query, excluded);
  const holdsExcluded = excluded.some(
    (name) => location.search.includes(name) || location.hash.includes(name),
  );
  const search = stringify(searchQuery);
  return new RouteEntry({
    pathname: location.pathname,
    hash: holdsExcluded ? toHash(hashQuery) : location.hash,
    hashQuery,
    search: holdsExcluded ? search && `?${search}` : location.search,
    searchQuery,
  });
}

/** Records every location of the store, the present one included, until the returned function is called. */
export function populateHistoryFromStore(
  history: RouteHistory,
  store: RoutingStore & Readonly<{ subscribe: (listener: () => void) => () => void }>,
  { excludeFromQueryParams = [] }: RouterOptions = {},
): () => void {
  let last: RouterLocation | null = null;
  const record = (): void => {
    const location = getLocation(store);
    if (!location || location === last) return;
    last = location;
    history.add(toEntry(location, excludeFromQueryParams));
  };
  record();
  return store.subscribe(record);
}
