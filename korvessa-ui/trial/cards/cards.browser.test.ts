/*
 * Opens the served cards page in a real browser and checks a card's menu, its keyboard handling
 * and its seat count. One site and one browser are started up front and shared, while each test
 * opens a page of its own and closes it as its last step, so neither an open menu nor a window
 * size carries over.
 */
import { openBrowser } from "korvessa-platform/web/testing";
import { servePage } from "korvessa-ui/trial/serve-page";
import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

let site: Awaited<ReturnType<typeof servePage>>;
let browser: Browser;

beforeAll(async () => {
  vi.stubEnv("NODE_ENV", "production");
  site = await servePage("korvessa-ui/trial/cards/page.tsx");
  browser = await openBrowser();
});

afterAll(async () => {
  await browser?.close();
  site.close();
});

test.each([
  ["at a desk", 1000, ".popover-actions_list > li"],
  ["on a phone", 375, ".modalOverlayMenu_list > li"],
])(
  "%s the entries of a card's menu exist only while it is open, and none follows the card",
  async (_, width, entries) => {
    const page = await browser.newPage({ viewport: { width, height: 800 } });
    await page.goto(site.address);
    const trigger = page.locator(".flexcard_actions button").first();
    // Without this wait, the count of zero below would also hold for a page that has not drawn a
    // single card yet.
    await trigger.waitFor();
    expect(await page.locator(entries).count()).toBe(0);
    await trigger.click();
    await vi.waitFor(async () =>
      expect(await page.locator(entries).allTextContents()).toEqual([
        "View profile",
        "Add to want to meet",
        "Send message",
        "Schedule meeting",
      ]),
    );
    // Had the click on the trigger also followed the card's link, the path would no longer be the
    // root.
    expect(new URL(page.url()).pathname).toBe("/");
    await page.click("text=Schedule meeting");
    await page.waitForURL(({ pathname }) => pathname === "/meetings/private");
    await page.close();
  },
);

test("who opens a card's menu with the keyboard is led into it, the first time too, and back by Escape", async () => {
  const page = await browser.newPage({ viewport: { width: 1000, height: 800 } });
  await page.goto(site.address);
  const focused = () => page.evaluate(() => document.activeElement?.textContent?.trim());
  const trigger = page.locator(".flexcard_actions button").first();
  await trigger.press("Enter");
  await vi.waitFor(async () => expect(await focused()).toBe("View profile"));
  await page.keyboard.press("Escape");
  await vi.waitFor(async () =>
    expect(await trigger.evaluate((button) => button === document.activeElement)).toBe(true),
  );
  await page.close();
});

test("the card of a session with a limit says how many seats are left, and never fewer than none", async () => {
  const page = await browser.newPage({ viewport: { width: 1000, height: 800 } });
  await page.goto(site.address);
  // The text filter also matches "Full, with a wait list". Both meetings have 12 memberships for
  // 10 places, so whichever card comes first, 10 - 12 has to read as 0 and not as -2.
  const full = page.locator(".flexcard", { hasText: "Full" }).locator(".flexcard_place").first();
  await vi.waitFor(async () => expect(await full.textContent()).toContain("0/10 spots left"));
  await page.close();
});
