/*
 * Builds both halves of the trial app and drives them in a real browser, with an app server and an
 * admin server over one data folder. Three pages watch the same list of notes. The steps build on
 * each other: a slow note is caught half written while the app server stops, another is written
 * through the admin site meanwhile, and the two app tabs must catch up once their server is back.
 */
import { rmSync } from "node:fs";
import { join } from "node:path";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { testFolder } from "korvessa-platform/store/testing";
import { afterwards } from "korvessa-platform/testing/afterwards";
import { freePort, openBrowser } from "korvessa-platform/web/testing";
import { startTestSite } from "korvessa-platform/web/testing-site";
import { loadVite } from "korvessa-vendor/vite";
import { UNFINISHED } from "./notes";

/**
 * The process id keeps test runs that overlap out of each other's output.
 */
const build = `dist/trial-${process.pid}`;
let browser: Browser;

beforeAll(async () => {
  const { build: buildWithVite } = await loadVite();
  const inputs = { client: "client.tsx", server: { main: "server.ts" } };
  const inTrial = (path: string) => `imports/startup/trial/${path}`;
  // The builds can run side by side because each writes to a folder of its own below the common
  // one.
  await Promise.all([
    buildWithVite({
      logLevel: "error",
      build: { outDir: join(build, "client"), rollupOptions: { input: inTrial(inputs.client) } },
    }),
    buildWithVite({
      logLevel: "error",
      build: {
        ssr: true,
        outDir: join(build, "server"),
        rollupOptions: { input: { main: inTrial(inputs.server.main) } },
      },
    }),
  ]);
  browser = await openBrowser();
});

afterAll(async () => {
  // If a build failed, no browser was opened, and the folder must still be removed.
  await browser?.close();
  rmSync(build, { recursive: true, force: true });
});

const status = (page: Page, text: string) =>
  page.getByRole("status").filter({ hasText: text }).first().waitFor();
const item = (page: Page, text: string) => page.getByRole("listitem").filter({ hasText: text }).waitFor();

async function add(page: Page, text: string): Promise<void> {
  await page.locator("[name=text]").fill(text);
  await page.getByRole("button").click();
}

test("what one tab writes appears in the other, also after the server was away", async () => {
  const site = { build, port: await freePort(), dataFolder: testFolder() };
  const problems: string[] = [];
  const open = async (address: string): Promise<Page> => {
    const page = await browser.newPage();
    afterwards(() => page.close());
    // Errors of all three pages are gathered here and must have stayed absent by the end.
    page.on("pageerror", (error) => problems.push(error.message));
    await page.goto(address);
    await status(page, "Connected");
    return page;
  };
  const app = await startTestSite(site);
  const admin = await startTestSite({ ...site, role: "admin" });
  const one = await open(app.address);
  const other = await open(app.address);
  const administrator = await open(admin.address);

  await add(one, "first");
  await Promise.all([one, other, administrator].map((page) => item(page, "first")));

  // The server finishes a running call before it goes.
  await one.locator("[name=slowly]").check();
  await add(one, "begun before the stop");
  // The placeholder proves that the call has begun. Without this wait the stop could overtake it,
  // and nothing would be tested.
  await item(administrator, UNFINISHED);
  expect(await app.stop()).toBe(0);
  // The answer must still reach the tab that made the call, although its server was told to stop.
  await one.getByText("Saved").waitFor();
  await Promise.all([one, other].map((page) => status(page, "cannot be reached")));

  // The admin server has kept running, so this note enters the common data while both app tabs are
  // cut off.
  await add(administrator, "written meanwhile");
  await item(administrator, "begun before the stop");
  // The same port and folder are used again, so the open tabs find the server at the address they
  // know, without being loaded anew.
  await startTestSite(site);
  await Promise.all([one, other].map((page) => status(page, "Connected")));
  await Promise.all([one, other].map((page) => item(page, "written meanwhile")));
  // The order is that of the texts, not of the writing: "first" was added first but sorts after
  // "begun before the stop".
  expect(await one.getByRole("listitem").allInnerTexts()).toEqual([
    "begun before the stop",
    "first",
    "written meanwhile",
  ]);
  expect(problems).toEqual([]);
});
