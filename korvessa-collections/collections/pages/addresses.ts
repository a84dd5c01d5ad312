import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { configOf, createPageRoute } from "korvessa-collections/collections/pages/helpers";
import type Page from "korvessa-collections/models/page";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROUTE_TYPES } from "korvessa-utilities/constants/routes";
import { WIDGET_NAVIGATION_KIND } from "korvessa-utilities/constants/widgets";

/** A new page is reached under the path that its maker gives, else under that of its type. */
export function addAddress(page: Page, written: Fields): void {
  const pageRouteId = createPageRoute(page, { route: textOf(written, "route") ?? configOf(page)?.route });
  if (written["_addNavLinks"] === true) addToMenus(page, pageRouteId);
}

/** The menus of the layouts are there on every page. */
function addToMenus({ name, communityId }: Page, pageRouteId: string): void {
  const menus = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).table.find({
    selector: { communityId, widgetType: { $in: WIDGET_NAVIGATION_KIND }, pageId: null },
  });
  const route = { type: ROUTE_TYPES.ROUTE, pageRouteId };
  for (const { _id: widgetConfigId } of menus)
    getCollection(COLLECTIONS_NAMES.NAV_LINKS).insert({ name, communityId, widgetConfigId, route });
}

/** A written `route` takes the place of the one that the page had before, which `prevRoute` names if it has several. */
export function changeAddress(page: Page, { route, prevRoute }: Fields): void {
  if (typeof route !== "string") return;
  const { _id: pageId, communityId } = page;
  const pageRoutes = getCollection(COLLECTIONS_NAMES.PAGE_ROUTES);
  const present = pageRoutes.findOne({
    pageId,
    communityId,
    ...(prevRoute !== undefined && { route: prevRoute }),
  });
  if (!present) createPageRoute(page, { route });
  else if (present.route !== route) pageRoutes.update(present._id, { $set: { route } }, { communityId });
}
