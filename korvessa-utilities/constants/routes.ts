import { selfNamed, table, type ValueOf } from "./table";

/** Where a link leads: to a page of the community, or to any address. */
export const ROUTE_TYPES = selfNamed("ROUTE", "CUSTOM_URL");
export type RouteType = ValueOf<typeof ROUTE_TYPES>;

type Route = Readonly<{ type?: RouteType | null; pageRouteId?: string | null; customUrl?: string | null }>;

const REQUIRED_FIELD = table({ ROUTE: "pageRouteId", CUSTOM_URL: "customUrl" });

/** Whether a route holds what its type needs, so that a path can be made of it. */
export const hasRouteFieldRequiredConfig = (route: Route | null | undefined): boolean =>
  Boolean(route?.[REQUIRED_FIELD[route.type ?? ROUTE_TYPES.ROUTE]]);
