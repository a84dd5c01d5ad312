/*
 * Covers what the jobs CREATE_TEMPLATE and ENABLE_TALK_NOW leave in the store: pages, widgets,
 * styles, links, layouts and permissions. openEvent inserts a community and carries out the
 * CREATE_TEMPLATE job that this leaves waiting; a test then changes the event, carries out the
 * next job and compares. Handlers are called directly, without a worker, so nothing happens until
 * carryOut is called. It marks jobs as completed, so a later call does just the new ones, unless
 * buildAgain has set the old ones back to waiting.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Job } from "korvessa-platform/jobs/job";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import "korvessa-collections/jobs";
import type WidgetConfig from "korvessa-collections/models/widget-config";
import { getContentFactoryByTheme } from "korvessa-collections/templates/defaults/pages/get-content-factory-by-theme";
import { changesBy } from "korvessa-collections/testing/changes";
import "korvessa-communication/server/setup/communication";
import { systemPageReset } from "korvessa-utilities/common/enable-talk-now";
import type { JobType } from "korvessa-utilities/constants/jobs/types";
import { CONFIGS } from "korvessa-utilities/constants/system-pages";
import { beforeEach, expect, test, vi } from "vitest";

const communities = getCollection("communities");
const pages = getCollection("pages");
const widgets = getCollection("widgetConfigs");
const styles = getCollection("styleSettings");

beforeEach(() => {
  // The collections above are fetched once for all tests, while the store is set up anew before
  // each of them.
  testStore();
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue(undefined);
});

/** Does the waiting jobs of a type. */
async function carryOut(type: JobType): Promise<void> {
  const jobs = getCollection("jobs");
  // The list is fetched before the first job runs, so jobs that a handler asks for on the way wait
  // for the next carryOut.
  for (const document of jobs.find({ type, status: "waiting" }).fetch()) {
    await jobHandlers.get(type)?.(new Job(jobs, document));
    // Reached if the handler succeeds; when it throws, the test fails and the job stays waiting.
    jobs.update(document._id, { $set: { status: "completed" } });
  }
}

/**
 * The given fields are spread last, so they can replace the account and the name as well as add to
 * them.
 */
async function openEvent(fields: object = {}): Promise<string> {
  const accountId = getCollection("accounts").insert({ companyName: "Acme" });
  const communityId = communities.insert(
    { accountId, name: "Spring Fair", ...fields },
    { sampleData: false },
  );
  await carryOut("CREATE_TEMPLATE");
  return communityId;
}

const contentOf = (communityId: string, type: object): WidgetConfig =>
  pages.findOne({ communityId, ...type })?.contentWidgetConfig() ?? expect.fail();

const stylesOf = ({ styleSettingId }: WidgetConfig): unknown =>
  styles.table.find({ selector: { _id: styleSettingId ?? "" } })[0]?.["styles"];

/** What a widget shows, with the styles that it has of its own. */
function shownIn(widget: WidgetConfig): unknown {
  // The result is nested: first the name, then an object if the widget has styles of its own, then
  // one array for each child. A group around a padded list reads ["Group", ["MessagesList", {
  // paddingTop: "20px" }]].
  const own = stylesOf(widget);
  const name = widget.hasCustomWidgetName ? widget.widgetName : widget.widgetType;
  const children = widget.getChildren().map(shownIn);
  return [name, ...(own ? [own] : []), ...children];
}

/** No widget shows them, or another page serves for them. */
const WITHOUT_WIDGETS = [
  "/people/:personId/subscription",
  "/notification-settings",
  "/trade-show/organizations",
];

const addressesIn = (communityId: string): unknown[] =>
  getCollection("pageRoutes")
    .find({ communityId })
    .map(({ route }) => route);

/**
 * Puts the jobs already done back to waiting with their old data, so the same work meets a store
 * in which its results exist.
 */
async function buildAgain(): Promise<void> {
  const jobs = getCollection("jobs");
  jobs.update({ type: "CREATE_TEMPLATE" }, { $set: { status: "waiting" } });
  await carryOut("CREATE_TEMPLATE");
}

test("a new event gets all its pages, once", async () => {
  const communityId = await openEvent({ theme: "BLUE_ROCK" });
  expect(communities.findOne(communityId)).toMatchObject({ isCreatingTemplate: false });
  const expected = Object.values(CONFIGS).map(({ route }) => route);
  const missing = expected.filter((route) => !addressesIn(communityId).includes(route));
  // The filter keeps the order of CONFIGS, so WITHOUT_WIDGETS has to list its routes in that order
  // too.
  expect(missing).toEqual(WITHOUT_WIDGETS);
  expect(await changesBy(buildAgain)).toEqual({});

  const forums = ["MESSAGES_PRIVATE", "MESSAGES_PUBLIC"].map((systemPageType) => {
    const { _id: pageId } = pages.findOne({ communityId, systemPageType }) ?? expect.fail();
    return widgets.table.find({ selector: { pageId, widgetType: "MessagesList" } })[0];
  });
  const inbox = getCollection("messages-forums").findOne({ communityId, type: "inbox" });
  expect(forums).toMatchObject([
    { forumId: inbox?._id, forumMode: "linked" },
    { forumMode: "unlinked", sortBy: [{ field: "lastActivityAt", order: -1 }] },
  ]);
  // toMatchObject overlooks extra fields, so the absence of a forum on the public page needs a
  // check of its own.
  expect(forums[1]).not.toHaveProperty("forumId");
});

test("pages stand in the layout of their kind, whose headers lead to all pages and to one's account", async () => {
  const communityId = await openEvent({ features: ["MEETINGS"] });
  const site = getCollection("sites").findDefault(communityId) ?? expect.fail();
  const layouts = ["MEETINGS", "LOGIN", "SIGN_UP", "REGISTRATION"].map((systemPageType) => {
    const pageId = pages.findOne({ communityId, systemPageType })?._id ?? "";
    // The site names a layout widget for each page; the kind of layout is the type of that
    // widget's first child.
    return widgets.findOne(site.getPageLayoutId(pageId))?.getChildren()[0];
  });
  expect(layouts.map((layout) => layout?.widgetType)).toEqual([
    "PageLayout",
    "ListLayout",
    "ListLayout",
    "ContentOnlyLayout",
  ]);
  // Login and sign-up share one layout document, not merely two of the same type.
  expect(layouts[1]?._id).toBe(layouts[2]?._id);

  const linksOf = (widgetConfigId: string | undefined) =>
    getCollection("navLinks")
      .find({ widgetConfigId }, { sort: { position: 1 } })
      .map((link) => link.getPath());
  const [header, phone] = ["DesktopHeader", "MobileHeader"].map(
    (widgetType) => widgets.table.find({ selector: { communityId, widgetType } })[0],
  );
  const links = ["/meetings", "/speakers", "/people", "/maps", "/discussions", "/inbox"];
  const account = ["/account-settings", "/my-qr-code", "/notification-settings", "/edit-my-organization"];
  expect(linksOf(header?._id)).toEqual(links);
  // The desktop header keeps the account links in a separate widget, which it refers to by id. The
  // phone's header, checked next, has both groups and the logout in one menu.
  expect(linksOf(String(header?.["accountWidgetConfigId"]))).toEqual(expect.arrayContaining(account));
  expect(linksOf(phone?._id)).toEqual(expect.arrayContaining([...links, ...account, "/logout"]));
  expect([header, phone].map((menu) => menu?.["onlyForDevice"])).toEqual(["laptop", "mobile"]);
});

test.each([
  ["PRIVATE", []],
  ["SEMI_PRIVATE", ["Agenda", "Speakers"]],
  ["PUBLIC", ["Agenda", "Attendees", "Speakers"]],
])(
  "members of a %s event read all pages but those of exhibitors' staff, visitors of its menu %j",
  async (permissionsMode, openToAll) => {
    const communityId = await openEvent({ permissionsMode });
    const { accountId } = communities.findOne(communityId) ?? expect.fail();
    const { personId } = getCollection("users").findOrCreatePersonProfile(
      { accountId, communityId, email: "maya@example.com" },
      { firstName: "Maya", lastName: "Lind" },
    );
    const member = getCollection("people-profiles").findOne({ communityId, personId });
    // Lists the names of the pages that the source may read, or may not read when isAllowed is
    // false. A source of undefined stands for a visitor without a profile.
    const readBy = (source: typeof member, isAllowed: boolean) =>
      pages
        .find({ communityId })
        .fetch()
        .filter(
          (target) =>
            isAllowed === getCollection("permissions").can({ communityId, source, action: "read", target }),
        )
        .map(({ name }) => name)
        .toSorted();
    const forVisitors = ["Login", "Recover Password", "Sign Up"];
    const forStaff = ["Edit my organization", "Leads"];
    // Names come back sorted, and the two lists joined are in sorted order as they stand: Edit,
    // Leads, Login, Recover, Sign Up. A name added to either must keep to that.
    expect(readBy(member, false)).toEqual([...forStaff, ...forVisitors]);
    const open = readBy(undefined, true);
    expect(open).toEqual(expect.arrayContaining(forVisitors));
    // Visitors can read further pages too, so the list is narrowed to four names before it is
    // compared. Inbox is among them to show that no mode opens it.
    expect(open.filter((name) => ["Agenda", "Attendees", "Inbox", "Speakers"].includes(name))).toEqual(
      openToAll,
    );
  },
);

test("an event with calls to booths is ready for them with its pages, or when they are switched on", async () => {
  const staff = (communityId: string, isTalkNowStaff?: boolean) =>
    getCollection("people-profiles").table.insert({
      _id: `${communityId}${isTalkNowStaff}`,
      communityId,
      staffOrganizationId: "booth",
      membership: { isTalkNowStaff },
    });
  const answering = (communityId: string) =>
    getCollection("people-profiles").find({ communityId, "membership.isTalkNowStaff": true }).count();
  const headers = (communityId: string) =>
    widgets.find({ communityId, widgetType: "DesktopHeader" }).map(({ _id }) => _id);

  const communityId = await openEvent({ features: ["ORGANIZATIONS", "TALK_NOW"] });
  const [header] = headers(communityId);
  staff(communityId);
  staff(communityId, false);
  // openEvent did the CREATE_TEMPLATE job alone, so this one is still waiting and finds the staff
  // added since.
  await carryOut("ENABLE_TALK_NOW");
  // Of the two staff, the one without a flag now answers calls, while the one set to false is left
  // out, which gives 1. The unchanged header id shows that the pages' header was neither replaced
  // nor doubled.
  expect([answering(communityId), headers(communityId)]).toEqual([1, [header]]);

  const later = await openEvent({ features: ["ORGANIZATIONS"] });
  staff(later);
  communities.update(later, { $set: { features: ["ORGANIZATIONS", "TALK_NOW"] } });
  // The first event's job is completed by now, so this carries out the one for the later event.
  await carryOut("ENABLE_TALK_NOW");
  expect(answering(later)).toBe(1);
});

test("a home page that is built anew keeps the links of its buttons", async () => {
  const communityId = await openEvent();
  const home = { presetPageType: "Home App" };
  const shown = ["GroupContent", ["Group", ["Mobile Home Screen Buttons"], ["UpcomingMeetings"]]];
  expect(shownIn(contentOf(communityId, home))).toEqual(shown);
  const { _id: buttonsId } =
    widgets.findOne({ communityId, widgetType: "ButtonsNavigation" }) ?? expect.fail();
  // The page alone is removed, through the table; the checks below expect the same buttons widget
  // to be taken up again, with no second one beside it.
  pages.table.remove({ communityId, ...home });
  await buildAgain();
  expect(shownIn(contentOf(communityId, home))).toEqual(shown);
  expect(widgets.find({ communityId, widgetType: "ButtonsNavigation" }).map(({ _id }) => _id)).toEqual([
    buttonsId,
  ]);
  expect(
    getCollection("navLinks")
      .find({ widgetConfigId: buttonsId, isParent: { $ne: true } })
      .count(),
  ).toBe(8);

  const container = await openEvent({ type: "ACCOUNT_CONTAINER" });
  expect(shownIn(contentOf(container, home))).toEqual(["GroupContent", ["Group", ["EventPicker"]]]);
});

test("pages follow a change of the theme, except in what people have set themselves", async () => {
  const communityId = await openEvent({ theme: "BIG_BUSINESS" });
  const profile = { systemPageType: "ACCOUNT_SETTINGS" };
  // A function rather than a value, because the widget and its style setting are read afresh after
  // each change of theme.
  const middle = (): WidgetConfig => {
    const pageId = pages.findOne({ communityId, ...profile })?._id;
    return widgets.findOne({ communityId, pageId, widgetName: "MiddleGroup" }) ?? expect.fail();
  };
  expect(stylesOf(middle())).toEqual({ contentMaxWidth: "90%" });
  // The dotted path sets one style and leaves contentMaxWidth, which came with the theme, as it
  // is. This stands for a change made by hand.
  styles.update(middle().styleSettingId ?? "", { $set: { "styles.marginTop": "3px" } });
  communities.update(communityId, { $set: { theme: "GREENCON" } });
  await carryOut("CREATE_TEMPLATE");
  expect(stylesOf(middle())).toEqual({ contentMaxWidth: "100%", widgetWidth: "100%", marginTop: "3px" });
  const discussions = { systemPageType: "MESSAGES_PUBLIC" };
  const padding = { paddingTop: "20px", paddingBottom: "20px", paddingLeft: "20px", paddingRight: "20px" };
  expect(shownIn(contentOf(communityId, discussions))).toEqual([
    "GroupContent",
    ["Group", ["MessagesList", padding]],
  ]);
  communities.update(communityId, { $set: { theme: "BIG_BUSINESS" } });
  await carryOut("CREATE_TEMPLATE");
  // Back in the first theme, the width returns to 90% and widgetWidth, which the other theme
  // brought, is gone; marginTop has outlasted both changes.
  expect(stylesOf(middle())).toEqual({ contentMaxWidth: "90%", marginTop: "3px" });
});

test("a website shows the app's pages at an address of its own, also when it is opened later", async () => {
  const communityId = await openEvent();
  const sites = getCollection("sites");
  expect(sites.findOneByHost("spring-fair-website.localhost", communityId)).toBeUndefined();
  communities.update(communityId, { $set: { websiteEnabled: true } });
  await carryOut("CREATE_TEMPLATE");
  const website = sites.findOneByHost("spring-fair-website.localhost", communityId) ?? expect.fail();
  const app = sites.findDefault(communityId) ?? expect.fail();
  // A route can belong to several sites, and the selector matches when the given id is among its
  // siteIds.
  const routesOf = (siteIds: string) => getCollection("pageRoutes").find({ communityId, siteIds }).count();
  expect(routesOf(website._id)).toBe(routesOf(app._id));
  expect(website.pageLayouts?.map(({ pageId }) => pageId)).toEqual(
    app.pageLayouts?.map(({ pageId }) => pageId),
  );
  expect(widgets.find({ communityId, siteId: website._id, widgetType: "DesktopHeader" }).count()).toBe(1);
});

test("to force the theme that an event has brings back its missing system pages", async () => {
  const communityId = await openEvent();
  const agenda = { communityId, systemPageType: "MEETINGS" };
  pages.remove(agenda);
  communities.update(communityId, { $set: { theme: "GREENCON" } }, { forceTheme: true });
  // The page can come back because createTemplate calls createPages when the old and new theme are
  // equal. For two different themes it goes through the existing pages instead.
  await carryOut("CREATE_TEMPLATE");
  expect(pages.find(agenda).count()).toBe(1);
});

test("a system page can go back to its first form", async () => {
  const communityId = await openEvent();
  const details = { systemPageType: "ORGANIZATION_DETAILS" };
  const { _id: pageId } = pages.findOne({ communityId, ...details }) ?? expect.fail();
  const before = shownIn(contentOf(communityId, details));
  widgets.remove({ communityId, pageId, widgetType: "OrganizationDetail" });
  // Makes sure that the removal shows; otherwise the comparison after the reset would prove
  // nothing.
  expect(shownIn(contentOf(communityId, details))).not.toEqual(before);
  const count = widgets.find({ pageId }).count();
  // The reset works at once, without a job to carry out.
  systemPageReset.get()(pageId, communityId);
  expect(shownIn(contentOf(communityId, details))).toEqual(before);
  // The count was taken after the removal, so one more means that the lost widget is back and the
  // others were not doubled.
  expect(widgets.find({ pageId }).count()).toBe(count + 1);
});

test.each([
  ["greencon", 'The theme "greencon" is not defined in the THEMES constant'],
  [undefined, 'The theme "undefined" is not defined in the THEMES constant'],
  ["BLUE_ROCK", 'There is no content factory for theme "BLUE_ROCK".'],
])("a page has no content in theme %s", (theme, message) => {
  // Theme names are case-sensitive, and a missing one is reported as "undefined". BLUE_ROCK gets
  // past the check for known themes and fails at the next step, for want of a factory.
  expect(() => getContentFactoryByTheme({}, theme)).toThrow(message);
});
