import { match } from "korvessa-vendor/path-to-regexp";
import type { ComponentType, ReactNode } from "korvessa-vendor/react";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";

/** By name, what stood in the place of each ":name" of a path. */
export type RouteParams = Readonly<Record<string, string>>;

/** What a route says to its page beside the parameters of the address. */
type RouteProperties = Readonly<{
  systemPageType?: SystemPageType;
  /** The part of the page that is open. */
  active?: string;
}>;

export type PageProps = RouteProperties &
  Readonly<{
    /** The address that is drawn: the one before, as long as the code of the next page is on its way. */
    pathname: string;
    routeParams: RouteParams;
    /** The page of a deeper route, to be shown inside this one. */
    children?: ReactNode;
  }>;

/**
 * A route's path continues that of the route around it. ":name" stands for one segment, a part in parentheses may be
 * missing, and "*" stands for any rest. A route without a path groups those inside it.
 */
export type Route = RouteProperties &
  Readonly<{
    path?: string;
    /** Belongs to the very path of the route around it. */
    isIndex?: boolean;
    component?: ComponentType<PageProps>;
    routes?: readonly Route[];
  }>;

type Destination = Readonly<{
  matches: (pathname: string) => RouteParams | undefined;
  /** The route and those around it, the outermost first. */
  branch: readonly Route[];
}>;

/** The route table as it is searched: every route that an address can lead to, in the order of the search. */
export type ParsedRoutes = readonly Destination[];

export type MatchedRoute = Readonly<{ branch: readonly Route[]; params: RouteParams }>;

/** The table's notation in that of the pattern library. */
const toPattern = (path: string): string =>
  path.replaceAll("(", "{").replaceAll(")", "}").replaceAll("*", "*rest");

/** An address may hold what no browser would have written; it stays as it is then. */
function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** Reads the parameters of a pathname by a path of the route table; nothing when it does not fit. */
export function matchPath(path: string): Destination["matches"] {
  const matchPattern = match(toPattern(path), { decode });
  return (pathname) => {
    const found = matchPattern(pathname);
    if (!found) return undefined;
    return Object.fromEntries(
      Object.entries(found.params).flatMap(([name, value]) =>
        value === undefined ? [] : [[name, Array.isArray(value) ? value.join("/") : value]],
      ),
    );
  };
}

const join = (outer: string, path = ""): string =>
  `/${[outer, path]
    .flatMap((part) => part.split("/"))
    .filter(Boolean)
    .join("/")}`;

function* destinations(
  routes: readonly Route[],
  outerPath: string,
  outer: readonly Route[],
): Generator<Destination> {
  for (const route of routes) {
    const path = join(outerPath, route.path);
    const branch = [...outer, route];
    yield* destinations(route.routes ?? [], path, branch);
    const leadsSomewhere = route.component && (route.path !== undefined || route.isIndex);
    if (leadsSomewhere) yield { branch, matches: matchPath(path) };
  }
}

export const parseRoutes = (routes: readonly Route[]): ParsedRoutes => [...destinations(routes, "/", [])];

/** The first route, in the order of the table, that fits the whole path. */
export function findRoute(routes: ParsedRoutes, pathname: string): MatchedRoute | undefined {
  for (const { matches, branch } of routes) {
    const params = matches(pathname);
    if (params) return { branch, params };
  }
  return undefined;
}
