/*
 * Reads the current address from the store and navigates by dispatching to it. Reading operations
 * look at the store's location at each call, while `url`, `push` and `replace` can take a function
 * that derives a path from a fresh builder. The constructor also starts recording visited
 * addresses, which the builder searches for earlier visits, and this goes on until `detach` is
 * called.
 */
import { show } from "korvessa-ui/actions/flashes";
import { getPathname, getPathParts, getQueryParams } from "korvessa-ui/composers/with-app-router/helpers";
import type { RouterOptions } from "korvessa-ui/composers/with-app-router/helpers";
import RouteBuilder from "korvessa-ui/composers/with-app-router/route-builder";
import {
  createRouteHistory,
  populateHistoryFromStore,
} from "korvessa-ui/composers/with-app-router/route-history";
import type { RouteHistory } from "korvessa-ui/composers/with-app-router/route-history";
import { push, replace } from "korvessa-ui/router/actions";
import { browserHistory } from "korvessa-ui/router/history";
import type { QueryParams } from "korvessa-ui/router/location";
import { parseRoutes } from "korvessa-ui/router/routes";
import type { ParsedRoutes, Route, RouteParams } from "korvessa-ui/router/routes";
import type { AppStore } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";

export type AppRouterConfig = Readonly<{
  routes?: readonly Route[] | undefined;
  store?: AppStore | undefined;
  options?: RouterOptions | undefined;
}>;

export type BuildPath = (builder: RouteBuilder) => string;

const HOME = "/";

/**
 * The page's one way to read its address and to go elsewhere. Its operations keep working when they are taken off
 * the object.
 */
export default class AppRouter {
  readonly store: AppStore;
  readonly routes: ParsedRoutes;
  readonly options: RouterOptions;
  /** The addresses visited so far. */
  readonly history: RouteHistory;
  /** Ends the recording of visited addresses. */
  readonly detach: () => void;

  constructor({ routes = [], store, options = {} }: AppRouterConfig) {
    // The type lets the store be absent, so this is checked at run time, before anything
    // subscribes.
    if (!store) throw new Error("AppRouter: Store required");
    this.store = store;
    this.routes = parseRoutes(routes);
    this.options = options;
    this.history = createRouteHistory();
    // Records the present address at once, then each new location. The options go along so that
    // excluded parameters are kept out of the history too.
    this.detach = populateHistoryFromStore(this.history, store, options);
  }

  static create(config: AppRouterConfig): AppRouter {
    return new AppRouter(config);
  }

  /**
   * Throws until the store has a location, and so do `getPathParams` and `getPathParts`, which
   * rely on it. `getQueryParams` gives an empty object then.
   */
  readonly getPathname = (): string => {
    const pathname = getPathname(this.store);
    if (!pathname) throw new Error("AppRouter: Pathname not found");
    return pathname;
  };

  /**
   * Where a name occurs both behind the path and behind "#/?", the latter wins.
   */
  readonly getQueryParams = (): QueryParams => getQueryParams(this.store, this.options);

  readonly getQueryParam = (name: string): unknown => this.getQueryParams()[name];

  /** True also for a parameter without a value. */
  readonly hasQueryParam = (name: string): boolean => Object.hasOwn(this.getQueryParams(), name);

  /**
   * A builder takes its starting address when it is created, so a new one is made for each use.
   * The router itself serves as its source of routes, store and history.
   */
  readonly #builder = (): RouteBuilder => RouteBuilder.create(this);

  readonly getPathParams = (): RouteParams => this.#builder().getPathParams(this.getPathname());

  readonly getPathParts = (): string[] => getPathParts(this.getPathname());

  /** The path that the function builds. When it cannot, the user is told why and taken to the home page. */
  readonly url = (build: BuildPath): string => {
    // For example, `move({ meetingId: null })` throws; its message is logged and shown as an
    // alert, home is pushed, and "/" is returned. Callers therefore get a usable path and need no
    // catch of their own, but a failed build does navigate.
    try {
      return build(this.#builder());
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      _console.error(message, error);
      this.store.dispatch(show(message, FLASH_ALERT));
      this.store.dispatch(push(HOME));
      return HOME;
    }
  };

  /**
   * A string is dispatched as it stands; only a function goes through `url` and its error
   * handling.
   */
  readonly push = (target: string | BuildPath): unknown =>
    this.store.dispatch(push(typeof target === "string" ? target : this.url(target)));

  readonly replace = (target: string | BuildPath): unknown =>
    this.store.dispatch(replace(typeof target === "string" ? target : this.url(target)));

  readonly goBack = (): void => browserHistory.back();
}
