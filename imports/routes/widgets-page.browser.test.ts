/*
 * Opens a running example event in a real browser and checks what its readers see. Tests write
 * straight into the event's collections, then wait for the open page to follow, often without
 * loading it again. The server, the browser and the stored records are shared by all tests, so a
 * test that changes rules or messages puts them back, while each test gets a browser page of its
 * own. Errors thrown in any page gather in one list, which the last test expects to be empty.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { ACCOUNT_MENU, signIn, visitExampleEvent } from "imports/startup/client/testing/example-event";
import { Page as PageFactory } from "korvessa-collections/obj-factories/pages/samples/pages";
import * as widgets from "korvessa-collections/obj-factories/widget-configs/defaults";
import { getCollection } from "korvessa-platform/collection/registry";
import { defineFactory } from "korvessa-utilities/common/factories";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import { THEMES } from "korvessa-utilities/constants/themes";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";
import type { Factory } from "korvessa-vendor/factory";

const { communityId, siteId } = forcedScope;
const { Content, Group, GroupColumns, MeetingsList, Tabs } = widgets;

const text = (value: string): Factory => defineFactory(widgets.Text).attr("value", value);
/**
 * Nests widgets: the children become an option of the holder's factory and are built along with
 * it.
 */
const holding = (holder: Factory, ...children: readonly Factory[]): Factory =>
  defineFactory(holder).option("children", children);
/**
 * Each column takes half of the width, so two of them fill one row on a wide screen.
 */
const column = (...children: readonly Factory[]): Factory =>
  holding(Group, ...children).attr("styleSetting", {
    type: "GroupWidget",
    communityId,
    styles: { widgetWidth: "50%" },
  });
/**
 * The widget's name serves as the tab's label, and the flag marks it as a name of the tab's own.
 */
const tab = (widgetName: string, child: Factory): Factory =>
  holding(Group, child).attr("widgetName", widgetName).attr("hasCustomWidgetName", true);

/**
 * Builds a page with its widgets from factories and inserts it for the example site. The children
 * always lie two levels down, in a group within the content widget.
 */
function storePage(
  fields: Readonly<{
    name: string;
    route?: string;
    systemPageType?: SystemPageType;
    useStaticPage?: boolean;
    html?: string;
  }>,
  ...children: readonly Factory[]
): void {
  const content = holding(Content, holding(Group, ...children));
  const scope = { communityId, theme: THEMES.BLUE_ROCK };
  const page = defineFactory(PageFactory).option("content", content).build(fields, { scope });
  // The site's id is added after the build, since the fields handed to the factory do not include
  // it.
  getCollection("pages").insert({ ...page, siteId });
}

/**
 * Awaited at the top of the module, so the event is up before any hook or test is registered.
 */
const { address, browser } = await visitExampleEvent();
/**
 * Never emptied between tests: an error from an early test shows up in the last one's check.
 */
const problems: string[] = [];
let page: Page;
beforeAll(() => {
  // Several tests below rely on this page, by its address, its heading or its agenda widget, so a
  // change here reaches them too.
  storePage(
    { name: "Travel", route: "/travel" },
    text("<h1>How to get here</h1>"),
    holding(
      GroupColumns,
      column(text("<h2>By train</h2><p>Every half hour to the old boatyard.</p>")),
      column(text("<h2>By ferry</h2><p>From the north pier, with bicycles.</p>")),
    ),
    MeetingsList,
    holding(
      Tabs,
      tab("Hotels", text("<p>The <b>Anchor</b> keeps rooms until May.</p>")),
      tab("Parking", text("<p>Leave the car outside the city.</p>")),
    ),
  );
});

beforeEach(async () => {
  // A page opened directly from the browser has its own context, so no sign-in carries over from
  // the test before. The width of 1200 is what lets columns stand side by side.
  page = await browser.newPage({ viewport: { width: 1200, height: 900 } });
  page.on("pageerror", ({ message }) => problems.push(message));
});
afterEach(() => page.close());

/**
 * The callback runs inside the browser and cannot see this scope, so the property's name is passed
 * along as an argument. Of several matches the first counts.
 */
const look = (selector: string, property: string): Promise<string> =>
  page
    .locator(selector)
    .first()
    .evaluate((element, name) => getComputedStyle(element).getPropertyValue(name), property);
/**
 * Gives the distance from the top of the viewport, or undefined while the text has no box on the
 * page. Equal values mean that two texts stand in one row.
 */
const topOf = async (text: string): Promise<number | undefined> =>
  (await page.getByText(text).boundingBox())?.y;

test("a page of widgets stands in columns and tabs, whatever it holds that is not known", async () => {
  await page.goto(`${address}/travel`);
  await page.getByText("The Anchor keeps rooms").waitFor();
  // Polled, because the layout may still shift after the text has arrived.
  await vi.waitFor(async () => expect(await topOf("By train")).toBe(await topOf("By ferry")));
  await page.getByRole("tab", { name: "Parking" }).click();
  await page.getByText("Leave the car").waitFor();
  await page.getByText("The Anchor keeps rooms").waitFor({ state: "hidden" });
  // At a width of 400 the two halves no longer share a row: the ferry's column has to end up below
  // the train's.
  await page.setViewportSize({ width: 400, height: 800 });
  await vi.waitFor(async () =>
    expect(await topOf("By ferry")).toBeGreaterThan((await topOf("By train")) ?? 0),
  );
});

test("an agenda offers another view of itself as long as its administrators want that", async () => {
  // The page's id is looked up within the test, as the page exists only once the hook above has
  // run.
  const agenda = {
    widgetType: "MeetingsList",
    pageId: getCollection("pages").findOne({ name: "Travel" })?._id,
  };
  const offer = (showSwitch: boolean) =>
    getCollection("widgetConfigs").update(agenda, { $set: { showSwitch } }, { communityId });
  const toCalendar = page.getByRole("button", { name: "Change to calendar view" });
  await page.goto(`${address}/travel`);
  await toCalendar.waitFor();
  // Nothing is loaded again from here on: the button has to go and return in the open page, just
  // because the widget's setting changed.
  offer(false);
  await toCalendar.waitFor({ state: "hidden" });
  offer(true);
  await toCalendar.click();
  await page.getByRole("button", { name: "Tile View" }).waitFor();
});

test("a page that is written out shows its markup instead of its widgets, and runs nothing of it", async () => {
  // The image's address is meant to fail, so that its handler would run if it were kept. The check
  // below looks for the attribute itself, which also holds if the image has not yet failed.
  const html = `<h1>By boat</h1><img src="/none.png" onerror="document.title = 'run'"><a href="/travel">Other ways</a>`;
  // The page gets a widget as well, so its absence shows that the markup took the place of the
  // widgets.
  storePage({ name: "Boats", route: "/boats", useStaticPage: true, html }, text("<p>A widget</p>"));
  await page.goto(`${address}/boats`);
  await page.getByRole("heading", { name: "By boat" }).waitFor();
  expect(await page.getByText("A widget").count()).toBe(0);
  expect(await page.locator("[onerror]").count()).toBe(0);
  await page.getByRole("link", { name: "Other ways" }).click();
  await page.getByRole("heading", { name: "How to get here" }).waitFor();
});

test("an organiser's own scripts run each time that their page is opened, one after the other", async () => {
  // The library defines a global function that the inline script calls. The tide's text can
  // therefore only appear if the library has finished before the inline script starts.
  const library = "data:text/javascript,window.say = (name) => 'High water at ' + name";
  // The paragraph starts out with an ellipsis. Only a run of both scripts turns it into "High
  // water at the quay" or its counterpart.
  const scripted = (name: string) =>
    defineFactory(widgets.Text)
      .attr("widgetType", "CustomHtml")
      .attr("containsScriptEmbed", true)
      .attr(
        "markup",
        `<p id="tide">…</p><script src="${library}"></script><script>const tide = document.getElementById("tide"); tide.textContent = say("${name}")</script>`,
      );
  storePage({ name: "Quay", route: "/quay" }, scripted("the quay"), text('<a href="/pier">To the pier</a>'));
  storePage({ name: "Pier", route: "/pier" }, scripted("the pier"), text('<a href="/quay">To the quay</a>'));
  await page.goto(`${address}/quay`);
  // The quay comes up twice. On the second visit its library has been loaded before, and the
  // sentence still has to appear, so scripts must run again for a page that was already open once.
  for (const [here, next] of [
    ["quay", "pier"],
    ["pier", "quay"],
    ["quay", "pier"],
  ]) {
    await page.getByText(`High water at the ${here}`).waitFor();
    await page.getByRole("link", { name: `To the ${next}` }).click();
  }
});

test("a page has the colours of the event, else those of its theme, also when these change", async () => {
  // Reads the painted colour anew at each poll, since changes to the records reach the page with a
  // delay.
  const ground = () => look(".group-layout", "background-color");
  const setTheme = (theme: string) =>
    getCollection("communities").table.update({ _id: communityId }, { $set: { theme } });
  const setColors = (theme: object) =>
    getCollection("styleSettings").update({ communityId, type: "Global" }, { $set: { theme } });
  await page.goto(`${address}/travel`);
  // The event's own colour wins over the theme: f6, f4 and ef in hexadecimal are 246, 244 and 239.
  setColors({ colors: { backgroundColor: "#f6f4ef" } });
  await vi.waitFor(async () => expect(await ground()).toBe("rgb(246, 244, 239)"));
  // The theme is set while the event's own colour still covers it. Once that colour is taken away,
  // the theme's background shows through.
  setTheme(THEMES.BLUE_ROCK);
  setColors({});
  await vi.waitFor(async () => expect(await ground()).toBe("rgb(29, 40, 72)"));
  // With no colours of the event's own left, a change of theme alone is enough to repaint the
  // page.
  setTheme(THEMES.GREENCON);
  await vi.waitFor(async () => expect(await ground()).toBe("rgb(255, 255, 255)"));
});

test("a visitor signs in where they have no access, and comes back; a member is told", async () => {
  // As the mail about an answer to a discussion leads there.
  const discussion = getCollection("messages").findOne({ body: /share a taxi/ });
  // The message's id stands behind the hash, so the way back after signing in has to keep the
  // fragment as well as the path. The comparison of the whole address below depends on it.
  const link = `${address}/discussions#/?messageId=${discussion?._id}`;
  await page.goto(link);
  await page.getByLabel("E-mail").fill("maya@example.com");
  await page.getByLabel("Password").fill("harbour lights");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.getByText("Meet me at the clock.").waitFor();
  expect(page.url()).toBe(link);
  // The same browser page is now signed in, so the answer is a message in place and not the
  // sign-in form.
  await page.goto(`${address}/edit-my-organization`);
  await page.getByText("you do not have permission").waitFor();
  await page.goto(`${address}/nowhere`);
  await page.getByText("Page not found").waitFor();
  const titles = () => page.locator("head > title").allTextContents();
  // Comparing the whole list also proves that the head holds exactly one title, with none left
  // over from the pages before.
  await vi.waitFor(async () => expect(await titles()).toEqual([expect.stringMatching(/: Page not found$/)]));
  // The navigation has to go on working from an address that leads nowhere, and has to mark the
  // page that it arrives at.
  await page.getByRole("link", { name: "Organizations" }).click();
  await page.getByRole("heading", { name: "Organizations" }).waitFor();
  await page.locator("a[aria-current=page]").filter({ hasText: "Organizations" }).waitFor();
});

test("a phone's header offers nothing for a session whose page the event's rules refuse", async () => {
  await signIn(page, address, "maya@example.com");
  await page.setViewportSize({ width: 390, height: 800 });
  const session = getCollection("meetings").findOne({ communityId, name: "Ten squares without cars" });
  await page.goto(`${address}/meetings/${session?._id}`);
  const notes = page.locator(".mobile-header").getByText("Notes");
  await notes.waitFor();
  // Rules refer to roles by id, and a name may belong to several roles of the event, so all of
  // their ids are collected.
  const idsOf = (name: string) =>
    getCollection("permissions-roles")
      .find({ communityId, name })
      .map(({ _id }) => _id);
  // The rule arrives while the session is open: attendees lose the right to read meetings of the
  // public list, and the page has to react without being loaded again.
  const ruleId = getCollection("permissions").insert({
    communityId,
    group: GROUPS.MEETINGS,
    cannot: [CRUD.READ],
    sourceIds: idsOf(SOURCE_ROLES.ATTENDEE),
    targetIds: idsOf(TARGET_ROLES.MEETINGS_PUBLIC_LIST),
  });
  await page.getByText("you do not have permission").waitFor();
  // Detached is stricter than hidden: the entry must be gone from the document. Taking the rule
  // away brings it back and also leaves the event as later tests expect it.
  await notes.waitFor({ state: "detached" });
  getCollection("permissions").table.remove({ _id: ruleId });
  await notes.waitFor();
});

test("a visitor reads what the event says to those who have to sign in, signs in and comes back", async () => {
  const tell = (signInRequiredMessage: string) =>
    getCollection("communities").table.update({ _id: communityId }, { $set: { signInRequiredMessage } });
  // With a message set, Refusal remembers the address but does not send the visitor on to the
  // sign-in page. The visitor stays, reads, and follows the link by hand.
  tell("The harbour is for members.");
  await page.goto(`${address}/discussions`);
  await page.getByText("The harbour is for members.").waitFor();
  await page.getByRole("link", { name: "Log In" }).click();
  await page.getByLabel("E-mail").fill("maya@example.com");
  await page.getByLabel("Password").fill("harbour lights");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.waitForURL(/\/discussions/);
  // Signing in ends the message, because Refusal addresses it only to readers who are not logged
  // in.
  await page.getByText("The harbour is for members.").waitFor({ state: "hidden" });
  // The community is shared with the tests that follow, so the message is withdrawn.
  tell("");
});

test("the account's menu opens by keyboard and gives the focus back; whoever signs out can sign in again", async () => {
  await signIn(page, address, "maya@example.com");
  // Asks the browser which element holds the focus and identifies it by its text.
  const focused = () => page.evaluate(() => document.activeElement?.textContent);
  await page.locator(ACCOUNT_MENU).focus();
  await page.keyboard.press("ArrowDown");
  await vi.waitFor(async () => expect(await focused()).toBe("My Profile"));
  // From the first entry the arrow goes round to the other end of the menu.
  await page.keyboard.press("ArrowUp");
  await vi.waitFor(async () => expect(await focused()).toBe("Sign Out"));
  await page.keyboard.press("Escape");
  // The button that opened the menu carries the member's name, so finding that name shows that the
  // focus went back to it.
  await vi.waitFor(async () => expect(await focused()).toContain("Maya Lindqvist"));
  await page.getByRole("link", { name: "Sign Out" }).waitFor({ state: "hidden" });

  await page.locator(ACCOUNT_MENU).click();
  await page.getByRole("link", { name: "Sign Out" }).click();
  await page.getByRole("button", { name: "Yes, log me out" }).click();
  // Another member signs in, so the name awaited below cannot be left over from the first session.
  await page.getByLabel("E-mail").fill("tomas@example.com");
  await page.getByLabel("Password").fill("harbour lights");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.getByText("Tomás Herrera").first().waitFor();
  // Refusal does not store the sign-out address as a place to return to. Without a stored address
  // the way leads to "/", and nobody is signed out again.
  await page.waitForURL(`${address}/`);
  // Covers the pages of all tests that ran before in this file, not only this one.
  expect(problems).toEqual([]);
});
