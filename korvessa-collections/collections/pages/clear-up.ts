/*
 * Clears away what still points to a removed page. `PagesCollection.afterRemove` calls it with the
 * removed document, of which it needs only the id and the community.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** With a page go its widgets, its addresses, the links that lead there, and its place in the sites. */
export function clearUpAfterPage({ _id: pageId, communityId }: Document): void {
  const ofPage = { communityId, pageId };
  getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).remove(ofPage, { inverseAssoc: "page" });

  const pageRoutes = getCollection(COLLECTIONS_NAMES.PAGE_ROUTES);
  // Links name a route by its id and not the page, so the ids are read before the routes go;
  // afterwards nothing would tell which links to remove.
  const routeIds = pageRoutes.table.find({ selector: ofPage, fields: { _id: 1 } }).map(({ _id }) => _id);
  getCollection(COLLECTIONS_NAMES.NAV_LINKS).remove({
    communityId,
    isParent: { $ne: true },
    "route.pageRouteId": { $in: routeIds },
  });
  pageRoutes.remove(ofPage);

  getCollection(COLLECTIONS_NAMES.SITES).update(
    { communityId, "pageLayouts.pageId": pageId },
    { $pull: { pageLayouts: { pageId } } },
    { multi: true },
  );
}
