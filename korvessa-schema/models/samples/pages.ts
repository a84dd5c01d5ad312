/*
 * Provides example documents and updates for pages, page routes, sites and navigation links.
 * Unlike tables built with the sample helper, these are plain object literals, so the compiler
 * does not compare a document with its schema here. The entries refer to one another through ids
 * made up at load time.
 */
import navLinkSchema from "korvessa-schema/models/nav-links/nav-link";
import pageSchema from "korvessa-schema/models/page";
import pageRouteSchema from "korvessa-schema/models/page-route";
import siteSchema from "korvessa-schema/models/sites/site";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Pads each name with "a" to 17 characters, so "pages" gets twelve and "widgets" ten, giving ids
 * that differ yet remain readable. The destructured names match the list by position, so
 * reordering one side alone would swap the ids silently.
 */
const [communityId, pageId, siteId, widgetId] = ["event", "pages", "sites", "widgets"].map((name) =>
  name.padEnd(17, "a"),
);

/** A typical document of each collection, and a typical change to it. */
export const pagesSamples = {
  [COLLECTIONS_NAMES.PAGES]: {
    schema: pageSchema,
    document: { name: "Agenda", systemPageType: "MEETINGS", siteId, contentId: widgetId, communityId },
    modifier: { $set: { name: "Programme", _mode: "private" } },
  },
  [COLLECTIONS_NAMES.PAGE_ROUTES]: {
    schema: pageRouteSchema,
    document: { pageId, route: "/people/:personId", siteIds: [siteId], communityId },
    modifier: { $set: { route: "/speakers/:personId" } },
  },
  [COLLECTIONS_NAMES.SITES]: {
    schema: siteSchema,
    document: {
      type: "EVENT_APP",
      mainLayoutId: widgetId,
      pageLayouts: [{ pageId, layoutId: widgetId }],
      communityId,
    },
    modifier: { $push: { pageLayouts: { pageId, layoutId: widgetId } } },
  },
  [COLLECTIONS_NAMES.NAV_LINKS]: {
    schema: navLinkSchema,
    document: {
      name: "Agenda",
      icon: "far fa-calendar",
      route: { type: "ROUTE", pageRouteId: pageId },
      widgetConfigId: widgetId,
      position: 0,
      communityId,
    },
    modifier: { $set: { name: "Programme", "route.pageRouteId": pageId } },
  },
};
