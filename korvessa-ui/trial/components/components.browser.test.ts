/*
 * Checks shared components where only a real browser can tell: computed colours, focus, scrolling
 * and element widths. All tests use one page, which is loaded afresh before each of them, so they
 * run one after another and leave no chosen options or open menus behind. Uncaught errors of the
 * page gather in one list over the whole run, and the last test demands that it is empty.
 */
import { openBrowser } from "korvessa-platform/web/testing";
import { servePage } from "korvessa-ui/trial/serve-page";
import type { ServedPage } from "korvessa-ui/trial/serve-page";
import type { Browser, Locator, Page } from "playwright-core";
import { afterAll, beforeAll, beforeEach, expect, test, vi } from "vitest";

const problems: string[] = [];
let served: ServedPage;
let browser: Browser;
let page: Page;

beforeAll(async () => {
  vi.stubEnv("NODE_ENV", "production");
  served = await servePage("korvessa-ui/trial/components/page.tsx");
  browser = await openBrowser();
  page = await browser.newPage();
  // Listening starts before the first goto, so errors thrown while the page loads are caught as
  // well.
  page.on("pageerror", ({ message }) => problems.push(message));
});

beforeEach(async () => {
  // The last test shrinks the window to 250, and a reload alone would not undo that.
  await page.setViewportSize({ width: 800, height: 1100 });
  await page.goto(`${served.address}/?theme=BLUE_ROCK`);
  await page.waitForSelector("[role=tab]");
});

afterAll(async () => {
  await browser?.close();
  served?.close();
});

test("a box is filled as the widget's settings say, unless it is disabled", async () => {
  const boxes = page.locator(".ant-checkbox");
  const fills = () => boxes.evaluateAll((found) => found.map((box) => getComputedStyle(box).backgroundColor));
  // Two different colours among the boxes mean that the enabled and the disabled one have both
  // been drawn and styled.
  await vi.waitFor(async () => expect(new Set(await fills()).size).toBe(2));
  const [filled, disabled] = await fills();
  // The fill is compared with the box's own border and not with a fixed colour, so the test holds
  // for whatever the theme sets.
  expect(filled).toBe(await boxes.first().evaluate((box) => getComputedStyle(box).borderTopColor));
  expect(disabled).not.toBe(filled);
});

test("the arrow keys lead through a long list of options, which draws what is in view", async () => {
  await page.locator(".arp_input-wrap").focus();
  await page.keyboard.press("Enter");
  await page.waitForSelector(".arp_input:focus");
  // The first press lands on the first option, so twenty presses reach the twentieth: Rockets,
  // Satellites, Telescopes and then Topic 0 to Topic 16.
  for (let step = 0; step < 20; step++) await page.keyboard.press("ArrowDown");
  const focused = page.locator("[role=option].m-focused").filter({ hasText: /^Topic 16$/ });
  // A part that is not drawn gives NaN, with which no comparison holds, so the wait goes on
  // instead of passing early. The extra pixel below allows for rounding.
  const bottomOf = async (part: Locator): Promise<number> => {
    const box = await part.boundingBox();
    return box ? box.y + box.height : NaN;
  };
  await vi.waitFor(async () =>
    expect(await bottomOf(focused)).toBeLessThanOrEqual((await bottomOf(page.locator("[role=listbox]"))) + 1),
  );
  // There are 43 options in all, so fewer than 20 elements show that the rest is not in the
  // document.
  expect(await page.locator("[role=option]").count()).toBeLessThan(20);
  await page.keyboard.press("Enter");
  await page.keyboard.press("Escape");
  await page.waitForSelector(".arp_input-wrap:focus");
  expect(await page.locator(".arp_input-wrap").textContent()).toBe("RocketsSatellitesTopic 16");
});

test("a menu over the page keeps the keyboard until it is closed", async () => {
  await page.locator("[data-cy=modal-overlay-trigger]").press("Enter");
  await page.waitForSelector(".modalOverlayMenu:focus");
  const focused = () => page.evaluate(() => document.activeElement?.textContent);
  const seen: (string | null | undefined)[] = [];
  // The menu has three places to stop, so the fourth Tab has to come round to the first.
  for (let step = 0; step < 4; step++) {
    await page.keyboard.press("Tab");
    seen.push(await focused());
  }
  expect(seen).toEqual(["Report", "Copy", "Cancel", "Report"]);
  await page.keyboard.press("Escape");
  await page.waitForSelector("[data-cy=modal-overlay-trigger]:focus");
});

test("an element knows its own width, also after the window has changed", async () => {
  const weight = () => page.locator(".measured").evaluate((element) => getComputedStyle(element).fontWeight);
  // The weight stands in for the width: the page makes the text bold only from 300px on, which a
  // window of 800 allows and one of 250 cannot.
  await vi.waitFor(async () => expect(await weight()).toBe("700"));
  await page.setViewportSize({ width: 250, height: 600 });
  await vi.waitFor(async () => expect(await weight()).toBe("400"));
  // This covers the tests before it too, so it belongs in whichever test comes last.
  expect(problems).toEqual([]);
});
