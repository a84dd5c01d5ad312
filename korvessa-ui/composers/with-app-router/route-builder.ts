import { getLocation, getPathParts } from "korvessa-ui/composers/with-app-router/helpers";
import type { RoutingStore } from "korvessa-ui/composers/with-app-router/helpers";
import { toHash } from "korvessa-ui/composers/with-app-router/route-history";
import type { RouteEntry, RouteHistory } from "korvessa-ui/composers/with-app-router/route-history";
import type { QueryParams } from "korvessa-ui/router/location";
import { findRoute, matchPath } from "korvessa-ui/router/routes";
import type { ParsedRoutes, RouteParams } from "korvessa-ui/router/routes";
import { stringToObject } from "korvessa-utilities/common/url/query-string-helper";
import { parsePath } from "korvessa-vendor/history";

type Surroundings = Readonly<{
  routes: ParsedRoutes;
  store: RoutingStore;
  history?: RouteHistory | undefined;
}>;

/** The id that stands for the next segment, by the name of its parameter: `{ meetingId }`. */
type PathParam = Readonly<Record<string, string | null | undefined>>;

/** The segments that a step adds. Users see the error. */
function toSegments(step: string | PathParam | null | undefined): string[] {
  if (typeof step === "string") return getPathParts(step);
  const [[name, value] = []] = Object.entries(step ?? {});
  if (!value) throw new Error(`This link is broken: it does not say which ${name ?? "page"} it leads to.`);
  return [encodeURIComponent(value)];
}

/**
 * Builds an address from the present one, step by step; each step answers a new builder. The state of the page, which
 * stands behind "#/?", stays unless it is dropped. The parameters before it never travel on.
 */
export default class RouteBuilder {
  readonly #around: Surroundings;
  readonly #segments: readonly string[];
  readonly #query: QueryParams;
  readonly #search: string;

  private constructor(around: Surroundings, segments: readonly string[], query: QueryParams, search = "") {
    this.#around = around;
    this.#segments = segments;
    this.#query = query;
    this.#search = search;
  }

  static create(around: Surroundings): RouteBuilder {
    const { pathname = "/", hash = "" } = getLocation(around.store) ?? {};
    return new RouteBuilder(around, getPathParts(pathname), stringToObject(hash));
  }

  #at(segments: readonly string[], query = this.#query, search = this.#search): RouteBuilder {
    return new RouteBuilder(this.#around, segments, query, search);
  }

  get value(): string {
    return `/${this.#segments.join("/")}${this.#search}${toHash(this.#query)}`;
  }

  /** Begins again at a path, with or without its leading "/". What the path itself says behind "#/?" is added. */
  reset(path: string, { keepQuery = true }: Readonly<{ keepQuery?: boolean }> = {}): RouteBuilder {
    const { pathname = "", search, hash } = parsePath(path);
    const query = { ...(keepQuery ? this.#query : {}), ...stringToObject(hash) };
    return this.#at(toSegments(pathname), query, search ?? "");
  }

  move(step: string | PathParam): RouteBuilder {
    return this.#at([...this.#segments, ...toSegments(step)]);
  }

  moveUp(): RouteBuilder {
    return this.#at(this.#segments.slice(0, -1));
  }

  updateQuery(query: QueryParams): RouteBuilder {
    return this.#at(this.#segments, { ...this.#query, ...query });
  }

  /** The last visit to a path of the route table's form. */
  getLastMatchedEntry(path: string): RouteEntry | undefined {
    const matches = matchPath(`/${getPathParts(path).join("/")}`);
    return this.#around.history?.routes.findLast(({ pathname }) => matches(pathname));
  }

  getPathParams(pathname: string): RouteParams {
    return findRoute(this.#around.routes, pathname)?.params ?? {};
  }
}
