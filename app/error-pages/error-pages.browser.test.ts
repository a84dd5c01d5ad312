/*
 * Shows rendered error pages in a real browser and checks what a reader sees, while a small HTTP
 * server plays the status page. `told` decides what that server answers and `requests` lists what
 * it was asked; a test that depends on one of them sets or empties it before it shows a page. The
 * pages carry the script from `dist/client`, which has to be built before the tests run.
 */
import { readFileSync } from "node:fs";
import { once } from "node:events";
import { createServer, type Server } from "node:http";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { ErrorPageType } from "app/error-pages/error-page";
import { type Addresses, renderErrorPage } from "app/error-pages/render";
import { openBrowser } from "korvessa-platform/web/testing";

let browser: Browser;
let page: Page;
let server: Server;
let address: string;

/** What the status page answers, by its paths. */
let told: Readonly<Record<string, unknown>> = {};
const requests: string[] = [];

beforeAll(async () => {
  server = createServer(({ url = "" }, response) => {
    requests.push(url);
    // The page is set as content and not loaded from here, so its script may read the answer only
    // with this header. A path missing from `told` gets 500, which leads the page to its failure
    // text.
    response.writeHead(url in told ? 200 : 500, { "Access-Control-Allow-Origin": "*" });
    response.end(JSON.stringify(told[url]));
  }).listen(0);
  await once(server, "listening");
  const bound = server.address();
  address = `http://localhost:${typeof bound === "object" ? bound?.port : ""}`;
  browser = await openBrowser();
  // The page tells times by the browser's clock, so the zone is fixed: in early March Oslo is one
  // hour ahead of UTC, and 22:30Z on the 5th reads 23:30.
  page = await (await browser.newContext({ timezoneId: "Europe/Oslo" })).newPage();
});

afterAll(async () => {
  await browser?.close();
  server.closeAllConnections();
  server.close();
});

const MAINTENANCES = "/api/v2/scheduled-maintenances/active.json";
/**
 * Good for days 1 to 8, as the zero is fixed: 5 gives 2026-03-05 until 2026-03-06.
 */
const maintenance = (day: number) => ({
  scheduled_for: `2026-03-0${day}T22:30:00Z`,
  scheduled_until: `2026-03-0${day + 1}T01:00:00Z`,
});

const ADDRESSES = { home: "https://event.example", supportMail: "help@event.example" };

const show = (type: ErrorPageType, addresses: Addresses = { ...ADDRESSES, statusPage: address }) =>
  page.setContent(
    renderErrorPage(type, addresses, readFileSync("dist/client/error-pages/error-page.js", "utf8")),
  );

test.each<[ErrorPageType, Readonly<Record<string, unknown>>, string]>([
  [
    "503",
    { "/api/v2/status.json": { status: { description: "<b>Partial</b> Outage" } } },
    "a status of <b>Partial</b> Outage.",
  ],
  ["503", { "/api/v2/status.json": {} }, "(enter a valid Statuspage url)"],
  ["503", {}, "(enter a valid Statuspage url)"],
  [
    "maintenance",
    { [MAINTENANCES]: { scheduled_maintenances: [maintenance(5), maintenance(7)] } },
    "Mar 05, 2026 23:30 - Mar 06, 2026 02:00.",
  ],
  [
    "maintenance",
    { [MAINTENANCES]: { scheduled_maintenances: [] } },
    "(there are no active scheduled maintenances)",
  ],
])("the %s page tells what the status page says: %o", async (type, answers, expected) => {
  told = answers;
  await show(type);
  await page.getByText(expected).waitFor();
});

test("the page for what does not exist asks nobody, and slides in to the middle of any window", async () => {
  requests.length = 0;
  await page.setViewportSize({ width: 375, height: 700 });
  await show("404");
  await page.locator(".content-container.in").waitFor();
  const middle = async (): Promise<number> => {
    const box = await page.getByRole("main").boundingBox();
    return box ? Math.round(box.y + box.height / 2) : 0;
  };
  expect(await middle()).toBe(350);
  await page.setViewportSize({ width: 1000, height: 900 });
  // The script moves the content only when the resize event has come, so this asks repeatedly:
  // half of 900 is 450.
  await expect.poll(middle).toBe(450);
  expect(await page.getByRole("link", { name: "Report a problem" }).getAttribute("href")).toBe(
    "mailto:help@event.example",
  );
  expect(requests).toEqual([]);
});

test.each([
  ["503", /status/i],
  ["404", /homepage|problem/i],
] as const)("the %s page does not speak of what an installation has not got", async (type, missing) => {
  await show(type, {});
  expect(await page.getByRole("main").innerText()).not.toMatch(missing);
  expect(await page.getByRole("link").count()).toBe(0);
});
