/*
 * Runs pages through their collection and checks what follows in the others: routes, menu links,
 * widgets, site layouts and roles. The tests work on a store set up anew before each of them, with
 * two sites in one community. Most go through the `insert` helper, so the hooks of the pages
 * collection do the work that is looked at. The last test starts from a layout with a menu and
 * turns it into a desktop header.
 */
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { NavLinks } from "korvessa-collections/collections/nav-links/nav-links";
import PageRoutes from "korvessa-collections/collections/page-routes";
import Pages from "korvessa-collections/collections/pages";
import { getCustomRoleNames } from "korvessa-collections/collections/pages/helpers";
import { Sites } from "korvessa-collections/collections/sites/sites";
import Widgets from "korvessa-collections/collections/widget-configs/widget-configs";
import type Page from "korvessa-collections/models/page";
import { enableDesktopHeader } from "korvessa-utilities/common/enable-talk-now";
import { PRESET_PAGES_TYPES } from "korvessa-utilities/constants/preset-pages";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { beforeEach, expect, test, vi } from "vitest";

/**
 * These two ids stay the same for the whole run, whereas the ids of the sites are new for each
 * test.
 */
const communityId = randomId();
const layoutId = randomId();
let app: string;
let website: string;

beforeEach(() => {
  // Has to come before the sites are inserted, as they belong in the new store.
  testStore();
  [app = "", website = ""] = ["EVENT_APP", "WEBSITE"].map((type) =>
    Sites.insert({ type, communityId, mainLayoutId: layoutId }),
  );
});

/**
 * Fields given by a test come last and so win over the default name. `expect.fail` throws, which
 * is why the result is a `Page` and never undefined.
 */
const insert = (page: object): Page =>
  Pages.findOne(Pages.insert({ name: "Our News!", communityId, ...page })) ?? expect.fail();
/**
 * Reads the page again by its id, so a test may pass a record that it fetched before an update.
 */
const roleNames = (page: Page): unknown[] =>
  (Pages.findOne(page._id)?.getRoles() ?? []).map((role) => role.nameOrLabel());

test("a new page is reached on its sites, and its links and widgets go with it", () => {
  // The menu gets no `pageId`, as `addToMenus` looks for menus with `pageId: null`. For the same
  // reason it outlives the page at the end of this test.
  const menu = Widgets.insert({ widgetType: WIDGETS.NAVIGATION, communityId });
  const page = insert({ _addNavLinks: true });
  const route = page.pageRoute() ?? expect.fail();
  // The page names no site, so its route gets both sites of the community. "Our News!" becomes the
  // slug `our-news`.
  expect(route).toMatchObject({ route: "/our-news", siteIds: [app, website] });
  expect([route.isForWebsite(), page.isHomePage(), page._type]).toEqual([true, false, "user"]);
  const link = NavLinks.findOne({ widgetConfigId: menu });
  expect([link?.name, link?.getPath(), link?.getTargetPageId()]).toEqual([
    "Our News!",
    "/our-news",
    page._id,
  ]);

  Pages.update(page._id, { $set: { route: "/latest", prevRoute: "/our-news" } });
  // `link` was fetched before the update and still gives the new path, since it holds the id of
  // the route and not its text. A count of 1 shows that the route was changed in place and not
  // added to.
  expect([link?.getPath(), PageRoutes.find({}).count()]).toEqual(["/latest", 1]);

  const ownLayoutId = randomId();
  Sites.update(app, { $push: { pageLayouts: { pageId: page._id, layoutId: ownLayoutId } } });
  const layouts = () => [page._id, randomId()].map((id) => Sites.findOne(app)?.getPageLayoutId(id));
  // The page has a layout of its own on this site; an id without an entry in `pageLayouts` falls
  // back to the main layout.
  expect(layouts()).toEqual([ownLayoutId, layoutId]);

  Pages.remove(page._id);
  expect(layouts()).toEqual([layoutId, layoutId]);
  expect([NavLinks, PageRoutes].map((collection) => collection.find({}).count())).toEqual([0, 0]);
  // The page's content widget is gone as well, though the test never made one: `beforeInsert`
  // added it.
  expect(Widgets.find({}).map(({ _id }) => _id)).toEqual([menu]);
});

// The rows go through the choice of a path: the slug of the name if nothing else is given,
// percent-encoded where needed, then a route that the maker writes, then the route laid down for a
// type.
test.each([
  [{}, "/our-news"],
  [{ name: "会議" }, "/%E4%BC%9A%E8%AD%B0"],
  [{ route: "/x" }, "/x"],
  [{ systemPageType: TYPES.ATTENDEE_DETAILS }, "/people/:personId"],
  [{ presetPageType: PRESET_PAGES_TYPES.HOME_WEBSITE }, "/"],
])("a page %j is found at %s", (page, route) => {
  expect(insert(page).pageRoute()?.route).toBe(route);
});

test("who may see a page follows from its type and its mode; only custom roles are chosen", () => {
  const page = insert({ systemPageType: TYPES.MEETINGS });
  expect(roleNames(page)).toEqual(["meetings-public-list"]);
  const news = insert({});
  expect(roleNames(news)).toEqual(["page"]);
  // The old role ids are written along with the new mode, yet the expected names follow the mode.
  Pages.update(news._id, { $set: { _mode: "private", rolesIds: news.rolesIds } });
  expect(roleNames(news)).toEqual(["page", "page-private"]);
  const label = { name: "Press", collectionName: "people-profiles", communityId };
  getCollection("labels").insert({ ...label, _id: randomId() }, { noHooks: true });
  // No label is called "Nobody", so that name yields no role and only "Press" is left.
  Pages.update(news._id, { $set: { _mode: "custom", _roleNames: ["Press", { labelName: "Nobody" }] } });
  expect(roleNames(news)).toEqual(["Press"]);
  // A change of name touches neither mode nor type, so the chosen roles have to stay.
  Pages.update(news._id, { $set: { name: "Other" } });
  expect(roleNames(news)).toEqual(["Press"]);
  // Called without chosen names, the function adds "page" to the roles of the type. The collection
  // passes the type's roles as chosen, which is why "page" was missing for the first page above.
  expect(getCustomRoleNames({ systemPageType: TYPES.MEETINGS, _mode: "private" })).toEqual([
    "meetings-public-list",
    "page",
    "page-private",
  ]);
});

test("a link leads to an address, or to a page with its record", () => {
  const entityId = randomId();
  const person = insert({ route: "/people/:personId" }).pageRoute()?._id;
  const home = insert({ route: "/" }).pageRoute()?._id;
  const widgetConfigId = randomId();
  const path = (link: object) => {
    const id = NavLinks.insert({ communityId, widgetConfigId, ...link });
    return NavLinks.findOne(id)?.getPath();
  };
  // With this flag the expected paths end in the community: `/` turns into `/community/<id>`.
  const isForStaff = { showOnlyForSuperStaff: true };
  // The last two have no path: `/` has no parameter to take the entity, and the final link has no
  // route at all.
  expect([
    path({ route: { type: "CUSTOM_URL", customUrl: "https://a.example" } }),
    path({ route: { pageRouteId: person, entityId } }),
    path({ route: { pageRouteId: person, entityId }, ...isForStaff }),
    path({ route: { pageRouteId: home }, ...isForStaff }),
    path({ route: { pageRouteId: home, entityId } }),
    path({}),
  ]).toEqual([
    "https://a.example",
    `/people/${entityId}`,
    `/people/${entityId}/community/${communityId}`,
    `/community/${communityId}`,
    undefined,
    undefined,
  ]);
  // The six links share one widget and are numbered from 0 in the order of their insertion.
  expect(NavLinks.find({}, { sort: { position: 1 } }).map(({ position }) => position)).toEqual([
    0, 1, 2, 3, 4, 5,
  ]);
  expect(PageRoutes.findOne(person)?.interpolatedRoute({ personId: "x" })).toBe("/people/x");
});

test("a desktop header takes the place of the menu and gets an account menu", () => {
  getCollection("communities").insert(
    { _id: communityId, accountId: randomId(), name: "Fair" },
    { noHooks: true },
  );
  insert({ systemPageType: TYPES.ACCOUNT_SETTINGS });
  // The menu sits three levels down, in a row within a group within the layout, so it has to be
  // found in depth.
  const row = { widgetType: WIDGETS.GROUP_COLUMNS, children: [{ widgetType: WIDGETS.NAVIGATION }] };
  const children = [{ widgetType: WIDGETS.GROUP, children: [row] }];
  Widgets.insert({ widgetType: WIDGETS.LAYOUTS, communityId, children });
  const menu = Widgets.findOne({ widgetType: WIDGETS.NAVIGATION });
  NavLinks.insert({ name: "Agenda", communityId, widgetConfigId: menu?._id });
  // Keeps the expected message off the console and records it. Only a page for account settings
  // exists, so the one for logging out is missing.
  const missing = vi.spyOn(console, "error").mockReturnValue();
  const headerId = enableDesktopHeader(communityId);
  expect(missing).toHaveBeenCalledWith(
    expect.stringContaining("No page for page type LOGOUT"),
    expect.anything(),
  );
  missing.mockRestore();

  const header = Widgets.table.find({ selector: { _id: headerId } })[0];
  const group = NavLinks.findOne(String(header?.["accountGroupNavLinkId"]));
  expect(group).toMatchObject({ name: "Account", widgetConfigId: header?.["accountWidgetConfigId"] });
  expect(group?.navLinks().map(({ name }) => name)).toEqual(["My Profile", "Notification Settings"]);
  // The link "Agenda" has moved from the old menu to the header, and the menu itself is gone.
  expect(NavLinks.find({ widgetConfigId: headerId }).map(({ name }) => name)).toEqual(["Agenda"]);
  expect(Widgets.find({ widgetType: WIDGETS.NAVIGATION }).count()).toBe(0);
});
