import { getCollection } from "korvessa-platform/collection/registry";
import type PageRoute from "korvessa-collections/models/page-route";
import type route from "korvessa-schema/types/route";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { encodeSegment, firstParameterOf, interpolateRoute } from "korvessa-utilities/common/routes";
import { APP_SUB_PATHS } from "korvessa-utilities/constants/app-paths";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

export type Route = DocumentOf<typeof route>;

type RouteData = Route & Readonly<{ originalReference?: object }>;

/** Where a link leads. `originalReference` is the record that holds the route. */
export class RoutableItem {
  constructor(readonly data: RouteData) {}

  hasCustomUrl(): boolean {
    return Boolean(this.data.customUrl);
  }

  getPageRoute(): PageRoute | undefined {
    const { pageRouteId } = this.data;
    return pageRouteId ? getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).findOne(pageRouteId) : undefined;
  }

  belongsToSite(siteId: string): boolean {
    return Boolean(this.getPageRoute()?.siteIds.includes(siteId));
  }

  /** The path or address of the target, if the route has one. */
  getPath(): string | undefined {
    const { customUrl, entityId } = this.data;
    if (customUrl) return customUrl;
    const route = this.getPageRoute()?.route;
    const path = route && entityId ? pathOfEntity(route, entityId) : route;
    return path && path + this.#communityPath(path);
  }

  /** Super staff are led to one of the communities that they look after. */
  #communityPath(path: string): string {
    const { originalReference: holder } = this.data;
    const communityId = textOf(holder, "communityId");
    if (!memberOf(holder, "showOnlyForSuperStaff") || !communityId) return "";
    return `${path.endsWith("/") ? "" : "/"}${APP_SUB_PATHS.COMMUNITY}/${communityId}`;
  }

  /** Nothing for the home page. */
  getTargetPageId(): string | undefined {
    const pageRoute = this.getPageRoute();
    return pageRoute?.isHome() ? undefined : pageRoute?.pageId;
  }
}

/** A route without parameters has no place for an entity. */
function pathOfEntity(route: string, entityId: string): string | undefined {
  const parameter = firstParameterOf(route);
  return parameter && interpolateRoute(route, encodeSegment(entityId), parameter);
}

export const createRoutableItem = (data: RouteData): RoutableItem => new RoutableItem(data);
