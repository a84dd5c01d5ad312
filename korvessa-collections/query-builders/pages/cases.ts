/*
 * Lists documents and expected results for routes, pages, sites, styles, links and widgets.
 * Expected names stand in the order of the answer, and false where no list is expected. The order
 * differs by query: pages and sites come oldest first and ignore a limit of 1, while widgets of a
 * type come with the latest change first. Sites asked for in two communities also bring appZ and
 * webZ, whereas a link id of the other community, blogZ, finds nothing when asked for from this
 * one.
 */
import * as links from "korvessa-collections/query-builders/links";
import * as navLinks from "korvessa-collections/query-builders/nav-links";
import * as pageRoutes from "korvessa-collections/query-builders/page-routes";
import * as pages from "korvessa-collections/query-builders/pages";
import { ELSEWHERE, HERE, type QueryCases, day, idOf } from "korvessa-collections/query-builders/query-cases";
import * as sites from "korvessa-collections/query-builders/sites";
import * as styleSettings from "korvessa-collections/query-builders/style-settings";
import * as widgetConfigs from "korvessa-collections/query-builders/widget-configs";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * App and web are sites, home and people are pages. A route matches by its text or its pattern:
 * "/people/ada/" fits the person pattern, with "ada" in the group and the last slash optional, but
 * only where app is among the sites asked for. The route "/(" is found by its text although its
 * pattern "(" is not a valid expression, so one such document must not make the search fail.
 * Asking by siteId finds only home, since person has siteIds but no siteId.
 */
const [app, web, home, people] = [idOf("app"), idOf("web"), idOf("home"), idOf("peopLe")];
/**
 * Box stands for a widget that holds others: it is the containerId of the menu widget and the
 * widgetConfigId of the first nav link. Style and badge belong to the name widget alone, and
 * badge, asked for without a community, also finds nameZ. Staff is a role of the early page, so
 * shutting it out leaves late. For the page home, pageId gives menu before title, while types
 * gives title first because it changed later.
 */
const [box, style, badge, staff] = [idOf("box"), idOf("styLe"), idOf("badge"), idOf("staff")];

/** What the pages of an event's sites are made of. */
export const pagesCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.PAGE_ROUTES,
    queries: pageRoutes,
    documents: {
      home: { pageId: home, siteIds: [app, web], siteId: app, route: "/", regexRoute: "^/?/?$" },
      person: {
        pageId: people,
        siteIds: [app],
        route: "/people/:id",
        regexRoute: "^/?people/([\\w.!%-]*)/?$",
      },
      broken: { pageId: people, siteIds: [web], route: "/(", regexRoute: "(" },
    },
    finds: [
      ["route", { siteIds: [app], route: "/" }, ["home"]],
      ["route", { siteIds: [app, web], route: "/people/ada/" }, ["person"]],
      ["route", { siteIds: [web], route: "/people/ada" }, []],
      ["route", { siteIds: [web], route: "/(" }, ["broken"]],
      ["route", { siteIds: [app], route: "/people/.*)(" }, []],
      ["route", { siteIds: [app] }, ["home", "person"]],
      ["route", { route: "/" }, false],
      ["page", { pageId: people }, ["person", "broken"]],
      ["site", { siteId: app }, ["home"]],
      ["sites", { siteIds: [web] }, ["home", "broken"]],
      ["community", { limit: 1 }, ["home"]],
      ["id", { id: home }, ["home"]],
      ["ids", { ids: [home] }, ["home"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.PAGES,
    queries: pages,
    documents: {
      late: { systemPageType: "LOGIN", createdAt: day(2), updatedAt: day(2) },
      early: { createdAt: day(1), updatedAt: day(3), rolesIds: [staff] },
    },
    finds: [
      ["community", { sortBy: [{ field: "createdAt", order: -1 }], limit: 1 }, ["early", "late"]],
      ["community", { afterUpdatedAt: day(2) }, ["early"]],
      ["community", { cannotRolesIds: [staff] }, ["late"]],
      ["systemPageType", { systemPageType: "LOGIN" }, ["late"]],
      ["systemPageType", { systemPageType: "NO_SUCH_PAGE" }, false],
      ["id", { id: idOf("late") }, ["late"]],
      ["ids", { ids: [idOf("late")] }, ["late"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.SITES,
    queries: sites,
    documents: { web: { type: "website", createdAt: day(2) }, app: { type: "event-app", createdAt: day(1) } },
    finds: [
      ["community", { limit: 1 }, ["app", "web"]],
      ["communities", { communityIds: [HERE] }, ["app", "web"]],
      ["communities", { communityIds: [HERE, ELSEWHERE] }, ["app", "appZ", "web", "webZ"]],
      ["communities", {}, false],
      ["type", { type: "website" }, ["web"]],
      ["id", { id: app }, ["app"]],
      ["ids", { ids: [app] }, ["app"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.STYLE_SETTINGS,
    queries: styleSettings,
    documents: { global: { type: "Global" }, menu: { type: "Menu" }, hero: { type: "Hero" } },
    finds: [
      ["type", { type: "Global" }, ["global"]],
      ["type", { types: ["Global", "Hero"] }, ["global", "hero"]],
      ["community", { limit: 1 }, ["global"]],
      ["id", { id: idOf("menu") }, ["menu"]],
      ["ids", { ids: [idOf("menu")] }, ["menu"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.NAV_LINKS,
    queries: navLinks,
    documents: { first: { widgetConfigId: box, updatedAt: day(1) }, last: { updatedAt: day(2) } },
    finds: [
      ["widgetConfig", { widgetConfigId: box }, ["first"]],
      ["community", {}, ["last", "first"]],
      ["id", { id: idOf("first") }, ["first"]],
      ["ids", { ids: [idOf("first")] }, ["first"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.LINKS,
    queries: links,
    documents: { blog: {}, shop: {} },
    finds: [
      ["id", { id: idOf("blog") }, ["blog"]],
      ["ids", { ids: [idOf("shop"), idOf("blogZ")] }, ["shop"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.WIDGET_CONFIGS,
    queries: widgetConfigs,
    documents: {
      menu: { widgetType: "MENU", pageId: home, containerId: box, updatedAt: day(1) },
      name: {
        widgetType: "ATTRIBUTE",
        pageId: people,
        attributeId: badge,
        styleSettingId: style,
        updatedAt: day(2),
      },
      title: { widgetType: "ATTRIBUTE", pageId: home, updatedAt: day(3) },
    },
    finds: [
      ["attributeIds", { communityId: undefined, attributeIds: [badge] }, ["name", "nameZ"]],
      ["container", { containerId: box }, ["menu"]],
      ["styleSettingId", { styleSettingId: style }, ["name"]],
      ["type", { widgetType: "ATTRIBUTE" }, ["title", "name"]],
      ["type", { widgetType: "ATTRIBUTE", pageId: people }, ["name"]],
      ["types", { widgetTypes: ["MENU", "ATTRIBUTE"], pageId: home }, ["title", "menu"]],
      ["types", {}, false],
      ["pageId", { pageId: home }, ["menu", "title"]],
      ["community", { limit: 1 }, ["title"]],
      ["id", { id: idOf("menu") }, ["menu"]],
      ["ids", { ids: [idOf("menu")] }, ["menu"]],
    ],
  },
];
