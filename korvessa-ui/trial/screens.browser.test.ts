/*
 * Walks through the trial application in a single browser page that all the tests share. They
 * depend on their order: the window's size and the bytes counted so far carry over, and a test
 * that leaves the start page goes back to it at its end. Errors thrown in the page are gathered in
 * one list from the first load on, and the last test looks at them.
 */
import { servePage } from "korvessa-ui/trial/serve-page";
import { openBrowser } from "korvessa-platform/web/testing";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

const problems: string[] = [];
let site: Awaited<ReturnType<typeof servePage>>;
let browser: Browser;
let page: Page;

beforeAll(async () => {
  vi.stubEnv("NODE_ENV", "production");
  site = await servePage("korvessa-ui/trial/page.tsx");
  browser = await openBrowser();
  page = await browser.newPage();
  page.on("pageerror", (error) => problems.push(error.message));
  await page.goto(site.address);
  await page.waitForSelector("h1");
});

afterAll(async () => {
  await browser?.close();
  site.close();
});

const notices = () => page.locator(".notice").allTextContents();

test("the first page is small, and speaks the community's words in its window's form", async () => {
  // Counts the compressed scripts since the server started, so this has to come before any test
  // that loads more.
  expect(site.loaded() / 1024).toBeLessThan(300);
  expect(await page.textContent("h1")).toBe("Guests at a desk");
  await page.setViewportSize({ width: 700, height: 900 });
  await vi.waitFor(async () => expect(await page.textContent("h1")).toBe("Guests on a phone"));
});

test("an address opens its page, whose code comes with the first visit; back and forth work", async () => {
  const before = site.loaded();
  await page.evaluate(() => scrollTo(0, 500));
  await page.click("#person");
  await page.waitForSelector("#layout >> text=Ada Lovelace");
  // More bytes than before the click show that the page's code was not among the first scripts.
  expect(site.loaded()).toBeGreaterThan(before);
  expect(new URL(page.url()).pathname).toBe("/people/triedPerson234567");
  await page.goBack();
  await page.waitForSelector("#person");
  await page.goForward();
  await page.waitForSelector("text=Ada Lovelace");
  // This is a full load, and the server answers any such address with the same shell. It is the
  // application that finds the address unknown.
  await page.goto(`${site.address}/no/such/page`);
  await page.waitForSelector("#layout >> text=Unknown");
  await page.goto(site.address);
});

test("the code of a collection comes when a container first asks for it", async () => {
  const before = site.loaded();
  await page.click("#meeting");
  await page.waitForSelector("text=Opening");
  // At least 15 kilobytes, compressed, must have stayed out of the first load.
  expect(site.loaded() - before).toBeGreaterThan(15 * 1024);
  await page.goto(site.address);
});

test("flashes of one id share a notice", async () => {
  await page.click("#save");
  await vi.waitFor(async () => expect(await notices()).toEqual(["Saved"]), 5000);
  await page.click("#fail");
  // The list has a single entry again: the failure took the place of "Saved" instead of standing
  // beside it. The texts of its parts are joined without a space.
  await vi.waitFor(async () => expect(await notices()).toEqual(["AlertAn error has occurred."]), 5000);
  await page.click("#close");
  await vi.waitFor(async () => expect(await notices()).toEqual([]), 5000);
});

test("a target scrolls into view, and a card knows its own width", async () => {
  const color = () =>
    page.evaluate(() => getComputedStyle(document.querySelector(".card") ?? document.body).color);
  // The window is still 700 wide from the first test. Narrowing it to 250 below must take this
  // colour away again.
  await vi.waitFor(async () => expect(await color()).toBe("rgb(1, 2, 3)"));
  await page.setViewportSize({ width: 250, height: 600 });
  await vi.waitFor(async () => expect(await color()).toBe("rgb(0, 0, 0)"));
  await page.click("#scroll");
  await vi.waitFor(async () => expect(await page.evaluate(() => scrollY)).toBeGreaterThan(1000));
  // Covers the tests before this one too, as the list is never emptied.
  expect(problems).toEqual([]);
});
