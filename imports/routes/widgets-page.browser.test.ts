import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import "korvessa-collections/collections";
import { Page as PageFactory } from "korvessa-collections/obj-factories/pages/samples/pages";
import * as widgets from "korvessa-collections/obj-factories/widget-configs/defaults";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { freePort, openBrowser, startSite, type Site } from "korvessa-platform/web/testing";
import { defineFactory } from "korvessa-utilities/common/factories";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import { THEMES } from "korvessa-utilities/constants/themes";
import WIDGETS, { type WidgetType } from "korvessa-utilities/constants/widgets";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";
import type { Factory } from "korvessa-vendor/factory";

const { communityId, siteId } = forcedScope;
const { Content, Footer, Group, GroupColumns, Header, Layouts, MeetingsList, PageLayout, Tabs } = widgets;

const text = (value: string): Factory => defineFactory(widgets.Text).attr("value", value);
const holding = (holder: Factory, ...children: readonly Factory[]): Factory =>
  defineFactory(holder).option("children", children);
const column = (...children: readonly Factory[]): Factory =>
  holding(Group, ...children).attr("styleSetting", {
    type: "GroupWidget",
    communityId,
    styles: { widgetWidth: "50%" },
  });
const tab = (widgetName: string, child: Factory): Factory =>
  holding(Group, child).attr("widgetName", widgetName).attr("hasCustomWidgetName", true);

function storePage(
  fields: Readonly<{ name: string; route?: string; systemPageType?: SystemPageType }>,
  ...children: readonly Factory[]
): void {
  const content = holding(Content, holding(Group, ...children));
  const scope = { communityId, theme: THEMES.BLUE_ROCK };
  const page = defineFactory(PageFactory).option("content", content).build(fields, { scope });
  getCollection("pages").insert({ ...page, siteId });
}

/** Puts widgets into a page that the event has already. */
function storeContent(which: Selector, widgetType: WidgetType, value?: string): void {
  const configs = getCollection("widgetConfigs");
  const { contentId } = getCollection("pages").findOne({ ...which, communityId }) ?? {};
  const widgetGroup = configs.findOne({ parentId: contentId });
  if (widgetGroup) configs.addToGroup({ widgetGroup, widgetConfig: { widgetType, value } });
}

let site: Site;
let browser: Browser;
let page: Page;
const problems: string[] = [];

beforeAll(async () => {
  const dataFolder = testFolder();
  [site, browser] = await Promise.all([
    freePort().then((port) => startSite({ port, dataFolder })),
    openBrowser(),
  ]);
  testStore({ folder: dataFolder });
  const layout = defineFactory(PageLayout)
    .option("header", holding(Header, holding(Group, text('<p><a href="/meetings">Agenda</a></p>'))))
    .option("footer", holding(Footer, holding(Group, text("<p>See you at the harbour</p>"))));
  const scope = { communityId, siteId, theme: THEMES.BLUE_ROCK };
  const mainLayoutId = getCollection("widgetConfigs").insert(holding(Layouts, layout).build({}, { scope }));
  getCollection("sites").update(siteId ?? "", { $set: { mainLayoutId } });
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
  page = await browser.newPage({ viewport: { width: 1200, height: 900 } });
  page.on("pageerror", ({ message }) => problems.push(message));
});

afterAll(async () => {
  await browser?.close();
  await site?.stop();
});

const look = (selector: string, property: string): Promise<string> =>
  page
    .locator(selector)
    .first()
    .evaluate((element, name) => getComputedStyle(element).getPropertyValue(name), property);
const topOf = async (text: string): Promise<number | undefined> =>
  (await page.getByText(text).boundingBox())?.y;

test("a page of widgets stands in columns and tabs, whatever it holds that is not known", async () => {
  await page.goto(`${site.address}/travel`);
  await page.getByText("The Anchor keeps rooms").waitFor();
  expect(await topOf("By train")).toBe(await topOf("By ferry"));
  await page.getByRole("tab", { name: "Parking" }).click();
  await page.getByText("Leave the car").waitFor();
  expect(await page.getByText("The Anchor keeps rooms").isVisible()).toBe(false);
  await page.getByText("See you at the harbour").waitFor();

  await page.setViewportSize({ width: 400, height: 800 });
  await vi.waitFor(async () =>
    expect(await topOf("By ferry")).toBeGreaterThan((await topOf("By train")) ?? 0),
  );
  await page.setViewportSize({ width: 1200, height: 900 });
});

test("the theme of the community is that of its page, also when it changes", async () => {
  const ground = () => look(".group-layout", "background-color");
  expect(await ground()).toBe("rgb(246, 244, 239)");
  getCollection("styleSettings").update({ communityId, type: "Global" }, { $set: { theme: {} } });
  await vi.waitFor(async () => expect(await ground()).toBe("rgb(29, 40, 72)"), 5000);
  getCollection("communities").table.update({ _id: communityId }, { $set: { theme: THEMES.GREENCON } });
  await vi.waitFor(async () => expect(await ground()).toBe("rgb(255, 255, 255)"), 5000);
});

test("a plain screen stays until all widgets of its page are known", async () => {
  await page.getByRole("link", { name: "Agenda" }).click();
  await page.getByRole("group", { name: "Day" }).waitFor();
  storeContent({ systemPageType: "MEETINGS" }, WIDGETS.MEETINGS_LIST);
  await page.goto(`${site.address}/meetings`);
  await page.getByRole("group", { name: "Day" }).waitFor();
  storeContent({ name: "Home" }, WIDGETS.TEXT, "<p>Welcome ashore</p>");
  await page.getByRole("link", { name: "Harbour City Forum" }).click();
  await page.getByText("Welcome ashore").waitFor();
  expect(await page.getByRole("link", { name: "Sign in" }).count()).toBe(0);
  expect(problems).toEqual([]);
});
