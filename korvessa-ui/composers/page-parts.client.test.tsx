/*
 * Draws composed views from documents put straight into the browser's collections, and compares
 * the text or markup that comes out. The tests share one store, one community and one page. What a
 * test puts into the collections or the store stays for those after it, and only the drawing is
 * emptied in between. So their order counts: the first test changes the community's fonts, and the
 * last one signs a user in.
 */
import { openCache } from "imports/startup/client/open-cache";
import { setScope } from "imports/ui/actions/auth";
import store from "imports/ui/store";
import "korvessa-collections/collections/first";
import "korvessa-collections/collections/organizations/profiles";
import "korvessa-collections/collections/widget-configs/widget-configs";
import type { Fields } from "korvessa-platform/ejson";
import { getCollection } from "korvessa-platform/collection/registry";

import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { initializeGoogleAnalytics } from "korvessa-ui/composers/initialize-google-analytics";
import { loadCustomFonts } from "korvessa-ui/composers/load-custom-fonts";
import { markup } from "korvessa-ui/composers/markup/markup";
import { withNavLinksData } from "korvessa-ui/composers/with-nav-links-data/with-nav-links-data";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { openPage, settle } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";
import { CRUD, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { setOnline } from "korvessa-utilities/lib/offline/offline";
import type { ReactNode } from "korvessa-vendor/react";
import { afterEach, expect, test, vi } from "vitest";

// Hoisted above the imports, so that the settings are there for a module that reads them while it
// loads. The cluster's name comes back as the third dimension of the measured visits.
vi.hoisted(() => (globalThis.korvessaSettings = { public: { isApp: true, clusterName: "eu1" } }));

/** A page without a server: the browser has its documents already. */
openCache();
setOnline(false);
const communityId = "community";
/**
 * The given fields are spread last, so they win over the shared community id.
 */
const put = (collection: string, _id: string, fields: Fields = {}) =>
  getCollection(collection).table.insert({ _id, communityId, ...fields });
put(C.COMMUNITIES, communityId, {
  name: "Fair",
  slug: "fair",
  gaWebPropertyId: "G-1",
  customFonts: [{ name: "Fair's", url: "/a.woff" }],
});
store.dispatch(setScope({ communityId }));

const { page, draw } = openPage(store);
// Drawing nothing takes the view off the page, so its effects clean up before the next test.
afterEach(() => draw(null));
const community = getCollection(C.COMMUNITIES).findOne(communityId);

test("the community's own fonts come, change and go with the page", () => {
  const Fonts = loadCustomFonts()(() => <p>Page</p>);
  const rules = () =>
    Array.from(document.querySelectorAll("style.custom-font"), (style) => style.textContent);
  draw(<Fonts />);
  // The apostrophe is 27 in hexadecimal, so it becomes a backslash, 27 and a space. The space ends
  // the escape: without it, a following letter from a to f would be read as one more digit.
  expect(rules()).toEqual(["@font-face { font-family: 'Fair\\27 s'; src: url('/a.woff'); }"]);
  // The first font has no name, so its family is its file's name up to the first dot:
  // "Big.Round.woff" gives "Big".
  const customFonts = [
    { filename: "Big.Round.woff", url: "/b.woff" },
    { name: "C", url: "/c.woff" },
  ];
  // The effect depends on the fonts as JSON text. A changed list first runs the cleanup, which
  // removes the old rules, and then adds the new ones; without the cleanup the old family would
  // still stand before "Big".
  settle(() => getCollection(C.COMMUNITIES).table.update({ _id: communityId }, { $set: { customFonts } }));
  settle();
  // The first quoted text of a rule is the family, the second its address.
  expect(rules().map((rule) => /'(.*?)'/.exec(rule)?.[1])).toEqual(["Big", "C"]);
  draw(null);
  expect(rules()).toEqual([]);
});

test("visits are measured from the first community on, without the page views that the head tells itself", () => {
  const gtag = vi.fn();
  vi.stubGlobal("gtag", gtag);
  const Measured = initializeGoogleAnalytics()(() => <p>Page</p>);
  draw(<Measured />);
  expect(page.textContent).toBe("Page");
  // The order of the calls is compared too: the dimensions are set before the property is
  // configured.
  expect(gtag.mock.calls).toEqual([
    ["set", "dimension1", communityId],
    ["set", "dimension2", "Fair"],
    ["set", "dimension3", "eu1"],
    ["config", "G-1", expect.objectContaining({ send_page_view: false }), undefined],
  ]);
  vi.unstubAllGlobals();
});

test("a widget shows those that it holds, in their order, and they show theirs", () => {
  vi.spyOn(console, "warn").mockReturnValue();
  put(C.WIDGET_CONFIGS, "text");
  put(C.WIDGET_CONFIGS, "phones", { onlyForDevice: "mobile" });
  put(C.WIDGET_CONFIGS, "inner", { childrenIds: ["text", "gone"] });
  // Of these five ids four are different. "gone" has no document but keeps its place among the
  // subscribed children as undefined, hence the title "4" below.
  const widgetConfig = { childrenIds: ["inner", "phones", "gone", "text", "text"] };
  const Group = markup()(
    ({
      subscribedChildren,
      children,
    }: Readonly<{ subscribedChildren: readonly unknown[]; children?: ReactNode }>) => (
      <section title={String(subscribedChildren.length)}>{children}</section>
    ),
  );
  const shape = () => page.innerHTML.replaceAll("div", "d");
  draw(<Group widgetConfigId="group" widgetConfig={widgetConfig} isMobile={false} />);
  // From the left: "inner" with its "text" inside, nothing for "phones" on a desktop or for
  // "gone", then "text" twice. The repeated one has the key "text 4", made with its index, because
  // React needs different keys among siblings.
  expect(shape()).toBe('<section title="4"><d><d></d></d><d></d><d></d></section>');
  // A widget without childrenIds counts as one that holds nothing: no children are drawn, and the
  // title is "0".
  draw(<Group widgetConfigId="group" widgetConfig={{}} isMobile />);
  expect(shape()).toBe('<section title="0"></section>');
});

const NOBODY = { isAdmin: undefined, isKorvessaAdmin: undefined, personId: undefined };

test("a menu shows each reader the links that are meant for them", () => {
  const role = (_id: string, name: string) => put(C.PERMISSIONS_ROLES, _id, { name });
  role("attendees", SOURCE_ROLES.ATTENDEE);
  role("visitors", SOURCE_ROLES.ANONYMOUS);
  role("pages", TARGET_ROLES.PAGE);
  role("everything", TARGET_ROLES.ALL);
  role("secret", "secret");
  // Attendees and visitors alike may read what has the role "pages". No rule names the role
  // "secret".
  put(C.PERMISSIONS, "rule", {
    can: [CRUD.READ],
    sourceIds: ["attendees", "visitors"],
    targetIds: ["pages"],
  });
  put(C.PAGES, "open page", { rolesIds: ["pages"] });
  put(C.PAGES, "secret page", { rolesIds: ["secret"] });
  // It has the same role as the secret page, yet its link is expected for a visitor who is signed
  // in.
  put(C.PAGES, "sign-out page", { rolesIds: ["secret"], systemPageType: "LOGOUT" });
  for (const [id, pageId, siteIds] of [
    ["open", "open page", ["site"]],
    ["closed", "secret page", ["site"]],
    ["elsewhere", "open page", ["other site"]],
    ["sign-out", "sign-out page", ["site"]],
  ] as const)
    put(C.PAGE_ROUTES, id, { pageId, siteIds: [...siteIds], route: `/${id}` });

  const to = (pageRouteId: string) => ({ route: { pageRouteId } });
  // "second" is put in before "first", so only the positions can bring them into order. The links
  // without a position are those that no reader here should see, such as one to a page of another
  // site or a group without links.
  const links: Record<string, Fields> = {
    second: { position: 2, ...to("open") },
    first: { position: 1, route: { customUrl: "https://example.org" } },
    closed: to("closed"),
    elsewhere: to("elsewhere"),
    lost: to("gone"),
    members: { position: 3, hiddenWhenLoggedOut: true },
    online: { position: 4, hiddenWhenOffline: true },
    exhibitors: { position: 5, showOnlyForOrganizationStaff: true },
    phones: { showOnDesktop: false },
    group: { position: 6, isParent: true },
    inside: { position: 7, parentId: "group" },
    "empty group": { isParent: true },
    "secret group": { isParent: true, showOnlyInCordova: true },
    "in secret group": { parentId: "secret group" },
    account: { position: 8, isParent: true, hiddenWhenLoggedOut: true },
    settings: { position: 9, parentId: "account" },
    "sign out": { position: 10, parentId: "account", ...to("sign-out") },
    other: { widgetConfigId: "other menu" },
  };
  // A link's own fields come last, so "other" can leave the menu and "phones" can hide from
  // desktops.
  for (const [name, fields] of Object.entries(links))
    put(C.NAV_LINKS, name, {
      name,
      widgetConfigId: "menu",
      showOnDesktop: true,
      showOnMobile: true,
      ...fields,
    });

  type MenuProps = Readonly<{ navLinks: readonly { name?: string | null | undefined }[] }>;
  const Menu = withNavLinksData({ showAdminNavLinks: true })(({ navLinks }: MenuProps) => (
    <p>{navLinks.map(({ name }) => name).join()}</p>
  ));
  // The connection reaches the menu through the context, so a reader can be connected here
  // although the browser was set offline above.
  const shown = (profile: CurrentProfile | undefined, isConnected = true, isAdmin = false) => {
    draw(
      <OfflineContext value={isConnected}>
        <Menu widgetConfigId="menu" siteId="site" {...{ community, profile, isAdmin }} />
      </OfflineContext>,
    );
    return page.textContent;
  };
  const visitor = getCollection(C.PEOPLE).findOrAnonymous({}).profileFor(communityId);
  expect(shown(visitor)).toBe("first,second,online,group,inside");
  // Whoever has been taken out of the event is still signed in.
  store.dispatch({ type: "AUTH_INIT", payload: { ...NOBODY, loggedIn: true, userId: "removed" } });
  // The profile is the same as before, and only the sign-in differs. The account group now appears
  // with its way out, while "members" and "settings" stay hidden.
  expect(shown(visitor)).toBe("first,second,online,group,inside,account,sign out");
  // The role opens the pages, and the organization is there for the "exhibitors" link.
  put(C.PEOPLE_PROFILES, "staff", { membership: {}, rolesIds: ["attendees"], staffOrganizationId: "booth" });
  const staff = getCollection(C.PEOPLE_PROFILES).findOne("staff");
  expect(shown(staff, false)).toBe("first,second,members,exhibitors,group,inside,account,settings");
  // Only the end is compared: the administrator's links follow the menu's own.
  expect(shown(staff, false, true)).toMatch(/settings,Admin,Dashboard,Edit Template$/);
});
