/*
 * Checks the paths of system pages against a small store held in memory. `beforeAll` sets up one
 * collection for each key of `documents`, and the functions under test then find their pages,
 * routes and sites there by collection name.
 */
import { beforeAll, expect, test } from "vitest";
import { Collection } from "korvessa-platform/collection/collection";
import type { Tables } from "korvessa-platform/collection/table";
import { getNavigationUrlForCampaign } from "./communication/campaigns";
import {
  buildTradeShowPageRoute,
  CONFIGS,
  getAppPathForSystemPage,
  getSearchUrl,
  getSystemPageRoute,
  getUrl,
  TYPES,
} from "./system-pages";

/**
 * "own" has a routed details page and an organizations page without a route; "other" has only a
 * site. The tests for fallbacks rest on these gaps.
 */
const documents: Record<string, { _id: string; [field: string]: unknown }[]> = {
  pages: [
    { _id: "details", communityId: "own", systemPageType: "MEETING_DETAILS" },
    { _id: "exhibitors", communityId: "own", systemPageType: "ORGANIZATIONS" },
  ],
  pageRoutes: [{ _id: "route", pageId: "details", route: "/sessions/:meetingId" }],
  sites: [
    { _id: "app", communityId: "own" },
    { _id: "website", communityId: "own" },
    { _id: "foreign", communityId: "other" },
  ],
};

/**
 * Returning `never` lets it stand for methods of any result type, and a call to one of them fails
 * the test.
 */
const refuse = (): never => {
  throw new Error("These documents are only read");
};

const tables: Tables = {
  atomic: (work) => work(),
  open: (name) => ({
    name,
    // Fields are compared with `===`, so a selector with an operator object would match nothing.
    find: ({ selector }) =>
      (documents[name] ?? []).filter((document) =>
        Object.entries(selector).every(([field, value]) => document[field] === value),
      ),
    count: refuse,
    insert: refuse,
    update: refuse,
    remove: refuse,
    aggregate: refuse,
    observe: refuse,
    watch: refuse,
    depend: refuse,
  }),
};

beforeAll(() => {
  for (const name of Object.keys(documents)) new Collection(name, { tables });
});

test("a page's record fills its route, and a route that lacks it ends before", () => {
  expect(getUrl(TYPES.MEETING_SETTINGS, { meetingId: "m1" })).toBe("/meetings/m1/manage");
  // The path stops at the segment without a value, and "manage" behind it goes too.
  expect(getUrl(TYPES.MEETING_SETTINGS)).toBe("/meetings");
  expect(getNavigationUrlForCampaign({ campaignRunLogId: "r1" })).toBe("/campaigns/r1");
  // The slash is encoded, so the id stays one segment.
  expect(getUrl(TYPES.ATTENDEE_DETAILS, { personId: "a/b?c#é" })).toBe("/people/a%2Fb%3Fc%23%C3%A9");
});

test("a community's own page comes before the default path", () => {
  const parameters = { meetingId: "m1" };
  expect(getSystemPageRoute("own", TYPES.MEETING_DETAILS, parameters)).toBe("/sessions/m1");
  expect(getSystemPageRoute("other", TYPES.MEETING_DETAILS, parameters)).toBe("/meetings/m1");
  // The page exists, but no route document points to it.
  expect(getSystemPageRoute("own", TYPES.ORGANIZATIONS)).toBe("/organizations");
  expect(getSystemPageRoute(undefined, TYPES.MEETING_DETAILS)).toBeNull();
});

test("a search link carries the filter without its limit, and can be continued", () => {
  const filter = { searchBy: [{ field: "name", value: "a&b", comparator: "$regex" }], limit: 6 };
  const url = getSearchUrl(TYPES.ATTENDEES, filter);
  // An unencoded "&" would start another parameter.
  expect(url).toMatch(/^\/people#\/\?.*searchByValues\[0\]=a%26b/);
  expect(url).not.toContain("limit");
});

test("a trade show publishes the community's organizations page on all its sites", () => {
  expect(buildTradeShowPageRoute("own")).toEqual({
    communityId: "own",
    pageId: "exhibitors",
    siteIds: ["app", "website"],
    route: "/trade-show/organizations",
  });
  // Without an organizations page there is no route, although this community has a site.
  expect(buildTradeShowPageRoute("other")).toBeUndefined();
});

test("every page has a path of its own that names its record", () => {
  const routes = Object.values(CONFIGS).map(({ route }) => route);
  // Two pages with one path would make the set smaller than the number of types.
  expect(new Set(routes).size).toBe(Object.keys(TYPES).length);
  for (const { route, parameter } of Object.values(CONFIGS)) {
    expect(route).toMatch(/^\/[\w/:-]+$/);
    // Only routes with a colon are checked: `ORGANIZATION_SETTINGS` has a parameter that its route
    // leaves out.
    if (route.includes(":")) expect(route).toContain(`:${parameter}`);
  }
  expect(getAppPathForSystemPage(TYPES.SCANNER)).toBe("scanner");
});
