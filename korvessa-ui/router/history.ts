import { isClient } from "korvessa-platform/environment";
import { CALL_HISTORY_METHOD, locationChange } from "korvessa-ui/router/actions";
import type { HistoryAction, LocationAction } from "korvessa-ui/router/actions";
import { toRouterLocation } from "korvessa-ui/router/location";
import type { RouterLocation } from "korvessa-ui/router/location";
import { memberOf } from "korvessa-utilities/common/operation";
import { createBrowserHistory, createMemoryHistory } from "korvessa-vendor/history";
import type { History } from "korvessa-vendor/history";
import type { Middleware } from "korvessa-vendor/redux";

/** The history of the page's window. On the server every page begins at "/". */
export const browserHistory: History = isClient ? createBrowserHistory() : createMemoryHistory();

/** How many of the application's pages lie behind the present one, also after a way back or when it was loaded anew. */
export function pagesBehind(): number {
  const place = isClient ? memberOf(window.history.state, "idx") : undefined;
  return typeof place === "number" ? place : 0;
}

const isHistoryAction = (action: unknown): action is HistoryAction =>
  typeof action === "object" && action !== null && "type" in action && action.type === CALL_HISTORY_METHOD;

/** An address that began with two slashes would name another host. */
const withinThisHost = (path: string): string => path.replace(/^[/\\]{2,}/, "/");

/** Carries the router's actions out on the browser's history. */
export const routerMiddleware =
  (history: History): Middleware =>
  () =>
  (next) =>
  (action) => {
    if (!isHistoryAction(action)) return next(action);
    const { payload } = action;
    if (payload.method === "go") history.go(payload.steps);
    else history[payload.method](withinThisHost(payload.path));
    return undefined;
  };

type LocationStore = Readonly<{
  dispatch: (action: LocationAction) => unknown;
  getState: () => Readonly<{ routing: Readonly<{ locationBeforeTransitions: RouterLocation | null }> }>;
  subscribe: (listener: () => void) => () => void;
}>;

/** The history as the store tells it: some changes of the address are no reason to draw the page again. */
export type SynchronisedHistory = Readonly<{
  location: RouterLocation;
  listen: (listener: (location: RouterLocation) => void) => () => void;
  createHref: History["createHref"];
  push: History["push"];
  replace: History["replace"];
  back: () => void;
}>;

/** Mirrors the browser's location in the store, from now on. */
export function synchroniseHistory(history: History, store: LocationStore): SynchronisedHistory {
  const readLocation = (): RouterLocation =>
    store.getState().routing.locationBeforeTransitions ?? toRouterLocation(history);
  store.dispatch(locationChange(toRouterLocation(history)));
  history.listen((update) => store.dispatch(locationChange(toRouterLocation(update))));
  return {
    get location() {
      return readLocation();
    },
    listen(listener) {
      let last = readLocation();
      return store.subscribe(() => {
        const location = readLocation();
        if (location === last) return;
        last = location;
        listener(location);
      });
    },
    createHref: (to) => history.createHref(to),
    push: (to, state) => history.push(to, state),
    replace: (to, state) => history.replace(to, state),
    back: () => history.back(),
  };
}
