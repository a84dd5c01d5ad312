import {
  getQueryStringObject,
  QUERY_PARAMS,
} from "korvessa-ui/components/shared/tables/url-encodable/helpers";
import { MAP_PARAMS_VALUES } from "korvessa-ui/containers/widgets/full-map/constants";
import { LOCATION_CHANGE } from "korvessa-ui/router/actions";
import type { LocationAction } from "korvessa-ui/router/actions";
import type { RouterLocation } from "korvessa-ui/router/location";
import { logSfs } from "korvessa-utilities/common/logs/sfs";

export type RoutingState = Readonly<{ locationBeforeTransitions: RouterLocation | null }>;

/** Parameters that only move the view inside a page. */
const WATCHED = [QUERY_PARAMS.scroll, "messageId", ...MAP_PARAMS_VALUES];

/** Whether two addresses of one page differ in where the view stands, and both say it. */
function movesViewOnly(from: RouterLocation, to: RouterLocation): boolean {
  if (from.pathname !== to.pathname) return false;
  const [before, after] = [from, to].map((location) =>
    getQueryStringObject({ locationBeforeTransitions: location }, WATCHED),
  );
  return WATCHED.some((name) => {
    const [one, other] = [before?.[name], after?.[name]];
    return Boolean(one && other) && String(one) !== String(other);
  });
}

/**
 * The location from which the routes are drawn. When only the view inside a page has moved, the state stays the same
 * object and takes over the new hash alone: nothing is drawn again, and the page keeps what it shows.
 */
export function routerReducer(
  state: RoutingState = { locationBeforeTransitions: null },
  action: LocationAction,
): RoutingState {
  if (action.type !== LOCATION_CHANGE) return state;
  const current = state.locationBeforeTransitions;
  const next = action.payload;
  const shouldSkip = current !== null && movesViewOnly(current, next);
  logSfs("shouldSkipUpdateState", shouldSkip);
  if (!shouldSkip) return { locationBeforeTransitions: next };
  current.hash = next.hash;
  window.location.hash = next.hash;
  return state;
}
