/*
 * Opens pages of an example event in a browser the size of a phone, and measures whether their
 * parts stay where they are and whether a reader's place is found again. One sign-in at the top
 * gives the stored state that the signed-in contexts start from, while the test of the login page
 * goes without it. Positions are read in the browser and compared here, mostly by polling, as
 * pages go on loading after they have opened.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { signIn, visitExampleEvent } from "imports/startup/client/testing/example-event";
import { getCollection } from "korvessa-platform/collection/registry";

const PHONE = {
  reducedMotion: "no-preference",
  viewport: { width: 390, height: 800 },
  isMobile: true,
  hasTouch: true,
  userAgent: "Mozilla/5.0 (iPhone; CPU iPhone OS 17_2 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148",
} as const;

/** From here on people notice that a page jumps. */
const NOTICED = 0.1;

const { address, browser } = await visitExampleEvent();

declare global {
  /** How far the page's parts have moved since it was opened: the sum of its layout shifts. */
  var shifted: number;
  /** What the page was called since somebody began to look. */
  var titles: string[];
}

/**
 * An element without a box gives NaN, and a comparison with toBeLessThan then fails instead of
 * passing by accident.
 */
const topOf = async (page: Page, selector: string): Promise<number> =>
  Math.round((await page.locator(selector).boundingBox())?.y ?? NaN);

const wide = await browser.newContext();
await signIn(await wide.newPage(), address, "maya@example.com");
/**
 * Cookies and local storage are taken before the context closes, so later contexts are signed in
 * without filling in the form again.
 */
const storageState = await wide.storageState();
await wide.close();

test("on a phone a session stands still while its poll and its chat arrive", async () => {
  const page = await (await browser.newContext({ ...PHONE, storageState })).newPage();
  // An init script runs before the page's own scripts, so the sum exists from the start. It is
  // sent to the browser as text and cannot reach constants such as NOTICED, which is why the
  // comparison is made outside.
  await page.addInitScript(() => {
    globalThis.shifted = 0;
    const add = (list: PerformanceObserverEntryList): void => {
      for (const entry of list.getEntries()) globalThis.shifted += Number(Reflect.get(entry, "value"));
    };
    new PerformanceObserver(add).observe({ type: "layout-shift", buffered: true });
    // On a busy machine the parts may take as long as they need.
    const patience = new CSSStyleSheet();
    patience.replaceSync("[data-m=session] { animation-duration: 1000s !important }");
    document.adoptedStyleSheets = [patience];
  });
  const _id = getCollection("meetings").findOne({ name: /^Opening/ })?._id;
  await page.goto(`${address}/meetings/${_id}`);
  // The sum means something only once the late parts have arrived, so each of them is waited for
  // first.
  await page.getByRole("button", { name: "Ask question" }).waitFor();
  await page.getByText("Registered").waitFor();
  await page.getByRole("button", { name: "New discussion" }).waitFor();
  expect(await page.evaluate(() => globalThis.shifted)).toBeLessThan(NOTICED);
  await page.context().close();
});

test("on a phone the header keeps no room for actions when nobody is there for them", async () => {
  const page = await (await browser.newContext({ ...PHONE, storageState })).newPage();
  const height = async () => (await page.locator(".mobile-header").boundingBox())?.height;
  await page.goto(`${address}/people`);
  const usual = await height();
  for (const list of ["people", "organizations", "meetings"]) {
    // An id that no entry has, so that the page says so and its header has no actions to offer.
    await page.goto(`${address}/${list}/whoHasLeftAlready`);
    await page.getByText("is not there").waitFor();
    await expect.poll(height).toBe(usual);
  }
  await page.context().close();
});

test("before any script has run the form for signing in stands where it will stay", async () => {
  // Without scripts this page stays as the server sent it, and the second one shows where the
  // parts end up once scripts have run.
  const context = await browser.newContext({ ...PHONE, javaScriptEnabled: false });
  const first = await context.newPage();
  await first.goto(`${address}/login`);
  const page = await (await browser.newContext(PHONE)).newPage();
  await page.goto(`${address}/login`);
  await page.locator("#app").getByLabel("Password").waitFor();
  // Tops are rounded to whole pixels, so 200 and 203 pass, while 200 and 204 do not.
  for (const part of [".sign-in-form", ".sign-in-button"])
    expect(Math.abs((await topOf(first, part)) - (await topOf(page, `#app ${part}`)))).toBeLessThan(4);
  await Promise.all([context.close(), page.context().close()]);
});

test("an agenda opens at the present hour, but is found again where its reader has left it", async () => {
  const page = await (await browser.newContext({ ...PHONE, storageState })).newPage();
  // The clock has to be set before the page opens, or its scripts would begin with the real time.
  await page.clock.install({ time: getCollection("meetings").findOne({ name: /^Closing/ })?.startsAt });
  // The page goes by its own clock until it has heard of the server's.
  await page.routeWebSocket(/websocket/, (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((message) => {
      // Handling the page's messages here ends their automatic passing on, so each is sent by
      // hand, except the question for the server's time. Answers from the server still pass by
      // themselves.
      if (!String(message).includes("users.getCurrentTime")) server.send(message);
    });
  });
  const topOfCard = (name: string) => topOf(page, `.agenda-day a:has-text("${name}")`);
  await page.goto(`${address}/meetings`);
  await expect.poll(() => topOfCard("Closing")).toBeLessThan(PHONE.viewport.height);
  const lunch = page.locator(".agenda-day a", { hasText: "Lunch in the courtyard" });
  await lunch.scrollIntoViewIfNeeded();
  // The place is in the address from here on. Measuring or leaving sooner could come before it was
  // noted.
  await page.waitForURL(/scroll=/);
  const top = await topOfCard("Lunch in the courtyard");
  await lunch.click();
  await page.getByRole("heading", { name: "Lunch in the courtyard" }).first().waitFor();
  await page.goBack();
  await expect.poll(() => topOfCard("Lunch in the courtyard")).toBe(top);
  await page.context().close();
});

test("a page that grows while it loads is found again where its reader has left it", async () => {
  const page = await (await browser.newContext({ ...PHONE, storageState })).newPage();
  const place = () => page.evaluate(() => Math.round(window.scrollY));
  await page.goto(address);
  const session = page.locator("#app a[href^='/meetings/']").last();
  await session.scrollIntoViewIfNeeded();
  // Waits until the history entry holds the same place as the window. More than 100 pixels down,
  // it cannot be mistaken for a page that simply opened at its top.
  await page.waitForFunction(() => window.scrollY > 100 && history.state.top === window.scrollY);
  const top = await place();
  await page.reload();
  await expect.poll(place).toBe(top);
  await session.click();
  await page.waitForURL(/meetings/);
  await expect.poll(place).toBe(0);
  // Nothing of the page before is left.
  await page.reload();
  // The reload has emptied the page's memory, so the place must come from something that outlasts
  // it, such as the state of the history entry.
  await page.goBack();
  await expect.poll(place).toBe(top);
  await page.context().close();
});

test("whoever comes from a list finds a page called by its name from the beginning", async () => {
  const page = await (await browser.newContext({ ...PHONE, storageState })).newPage();
  await page.goto(`${address}/organizations`);
  const card = page.locator("a[href^='/organizations/']", { hasText: "Rainwell" });
  await card.waitFor();
  await page.evaluate(() => {
    globalThis.titles = [];
    const { title } = document;
    // Other parts of the head change too, also while the list is still there.
    const note = () => document.title === title || globalThis.titles.push(document.title);
    // A title can change by a new element, a new text node or new characters in the old one, and
    // these options catch all three. The list of titles survives only while the document is not
    // loaded anew.
    new MutationObserver(note).observe(document.head, {
      subtree: true,
      childList: true,
      characterData: true,
    });
  });
  await card.click();
  await page.getByRole("heading", { name: "Rainwell" }).nth(1).waitFor();
  // Repeats are merged, so exactly one new title may have appeared. A passing title without the
  // name would be a second entry and fail.
  const titles = await page.evaluate(() => [...new Set(globalThis.titles)]);
  expect(titles).toEqual([expect.stringMatching(/: Rainwell$/)]);
  await page.context().close();
});
