/*
 * Turns the wheel over the paging page in a real browser and compares where rows stand with where
 * they should stand. The page is built and served once, while each test opens a browser page of
 * its own, whose session storage starts empty. The tests measure through the first row in view: it
 * must move by the wheel's distance, be found again after a reload, and stay put while a page is
 * added above it.
 */
import { openBrowser } from "korvessa-platform/web/testing";
import { servePage } from "korvessa-ui/trial/serve-page";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

let site: Awaited<ReturnType<typeof servePage>>;
let browser: Browser;

beforeAll(async () => {
  vi.stubEnv("NODE_ENV", "production");
  site = await servePage("korvessa-ui/trial/paging/page.tsx");
  browser = await openBrowser();
});
afterAll(async () => {
  await browser?.close();
  site.close();
});

async function open(query: string): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 500, height: 700 } });
  await page.goto(`${site.address}/${query}`);
  await page.waitForSelector(".row");
  // The wheel turns what is under the pointer, so the pointer has to rest on the list first.
  await page.mouse.move(200, 300);
  return page;
}

/** The first row that is in view, and where it stands. */
const firstInView = (page: Page) =>
  page.evaluate(() => {
    const rows = [...document.querySelectorAll(".row")];
    // A row counts as soon as its lower edge is below the top of the window, so a half hidden one
    // has a negative top. Without any row the answer is an empty id and 0.
    const row = rows.find((one) => one.getBoundingClientRect().bottom > 0);
    return { id: row?.id ?? "", top: Math.round(row?.getBoundingClientRect().top ?? 0), count: rows.length };
  });

/** So often is looked whether the list has moved as it should. */
const PATIENCE = 250;

/** Turns the wheel. Answers by how many pixels the rows have moved otherwise than the reader wanted, at most. */
async function turn(page: Page, distance: number, times: number): Promise<number> {
  let worst = 0;
  for (let count = 0; count < times; count++) {
    const before = await firstInView(page);
    // A row at 20 has to be at -280 after a turn by 300.
    const wanted = before.top - distance;
    const measure = async (): Promise<number> => {
      const row = page.locator(`[id="${before.id}"]`);
      return Math.abs((await row.evaluate((one) => Math.round(one.getBoundingClientRect().top))) - wanted);
    };
    await page.mouse.wheel(0, distance);
    // A busy browser turns the list later.
    let off = await measure();
    // One pixel is left to rounding. The waits add up to 5 seconds at most, 250 times 20
    // milliseconds, and a list that is still off then counts with its last distance.
    for (let tries = 0; off > 1 && tries < PATIENCE; tries++) {
      await page.waitForTimeout(20);
      off = await measure();
    }
    worst = Math.max(worst, off);
  }
  return worst;
}

const number = (id: string): number => Number(id.replace("row-", ""));

test.each([
  ["a list with its own scrolling", ""],
  ["a list that scrolls with the page", "?window"],
  ["a browser that keeps nothing in its place", "?bare"],
])("%s moves as far as its reader scrolls, while pages come and go", async (_title, query) => {
  const page = await open(query);
  // Fifty rows are 2725 pixels high, so 18000 pixels lead past some 330 rows, and the 15000 back
  // past some 275. The bound of 250 rows is five pages: those far away must have left the
  // document.
  expect(await turn(page, 300, 60)).toBeLessThanOrEqual(1);
  const far = await firstInView(page);
  expect(number(far.id)).toBeGreaterThan(300);
  expect(far.count).toBeLessThanOrEqual(250);
  expect(await turn(page, -300, 50)).toBeLessThanOrEqual(1);
  expect(number((await firstInView(page)).id)).toBeLessThan(number(far.id) - 200);
  await page.close();
});

test("a reader comes back to their place, and goes on in both directions", async () => {
  const page = await open("");
  await turn(page, 290, 40);
  // The place has to be stored before the reload, or an older one would be restored.
  await vi.waitFor(async () => {
    const place = await page.evaluate(() => sessionStorage.getItem("place"));
    expect(place).toContain((await firstInView(page)).id);
  });
  const { id, top } = await firstInView(page);
  await page.reload();
  await page.waitForSelector(".row");
  await vi.waitFor(async () => expect(await firstInView(page)).toMatchObject({ id, top }));
  expect(await turn(page, -200, 20)).toBeLessThanOrEqual(1);
  expect(await turn(page, 200, 40)).toBeLessThanOrEqual(1);

  await page.evaluate(() => dispatchEvent(new CustomEvent("open", { detail: 2500 })));
  // The page above comes by itself, and stays out of view.
  await vi.waitFor(async () => {
    // Up to two rows of the page above may peep in. More than 50 rows mean that this page has
    // really come.
    const { id: first, count } = await firstInView(page);
    expect([number(first) >= 2498, count > 50]).toEqual([true, true]);
  });
  expect(await turn(page, -200, 20)).toBeLessThanOrEqual(1);
  await page.close();
});

test("a gallery shows one page in the place of the other", async () => {
  const page = await open("?finite");
  const shown = () => page.locator(".row").evaluateAll((rows) => [rows[0]?.id, rows.at(-1)?.id]);
  // Scrolls 2000 of the 2725 pixels of the page, which in this mode must not bring another one.
  await turn(page, 400, 5);
  expect(await shown()).toEqual(["row-0", "row-49"]);
  expect(await page.locator("#loader-top-root").count()).toBe(0);
  await page.click("#loader-bottom-root");
  await vi.waitFor(async () => expect(await shown()).toEqual(["row-50", "row-99"]));
  await page.click("#loader-top-root");
  await vi.waitFor(async () => expect(await shown()).toEqual(["row-0", "row-49"]));
  await page.close();
});
