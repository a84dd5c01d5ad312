import type { QueryParams, RouterLocation } from "korvessa-ui/router/location";
import type { RoutingState } from "korvessa-ui/router/reducer";
import { stringToObject } from "korvessa-utilities/common/url/query-string-helper";
import { omit } from "korvessa-vendor/lodash";

/** What of the store the router reads. */
export type RoutingStore = Readonly<{ getState: () => Readonly<{ routing: RoutingState }> }>;

export type RouterOptions = Readonly<{
  /** Parameters of the address that are never read from it, since they are secret. */
  excludeFromQueryParams?: readonly string[];
}>;

export const getLocation = (store: RoutingStore): RouterLocation | null =>
  store.getState().routing.locationBeforeTransitions;

/** Nothing before the first location. */
export const getPathname = (store: RoutingStore): string | undefined => getLocation(store)?.pathname;

/** The parameters behind "#/?" and those behind the path. */
export function getQueryParams(
  store: RoutingStore,
  { excludeFromQueryParams = [] }: RouterOptions = {},
): QueryParams {
  const location = getLocation(store);
  return omit({ ...location?.query, ...stringToObject(location?.hash) }, excludeFromQueryParams);
}

export const getPathParts = (pathname: string): string[] => pathname.split("/").filter(Boolean);

export const getFirstPart = (pathname: string): string | undefined => getPathParts(pathname)[0];
