/*
 * Drives the application in a real browser through the loss and return of its server. Tests stop a
 * site and start it again on the same port and data folder, or cut the browser's own network. What
 * happened is read in three places: on the page, in the stores the page keeps on the device, and
 * through testStore in the server's data folder. One browser serves the whole run, but pages that
 * must not share storage get contexts of their own.
 */
import { readFileSync } from "node:fs";
import type { Browser, BrowserContextOptions, Locator, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { ACCOUNT_MENU, signIn } from "imports/startup/client/testing/example-event";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { afterwards } from "korvessa-platform/testing/afterwards";
import { freePort, openBrowser } from "korvessa-platform/web/testing";
import { startTestSite } from "korvessa-platform/web/testing-site";
import { memberOf, textOf } from "korvessa-utilities/common/operation";

let browser: Browser;
beforeAll(async () => {
  browser = await openBrowser();
});
// The browser is undefined if opening it has failed; the question mark keeps that first error from
// being followed by a second.
afterAll(() => browser?.close());

/** A page on a device of its own. */
async function openPage(options?: BrowserContextOptions): Promise<Page> {
  // Storage, caches and service workers belong to the context, not to the page. They outlive a
  // closed page until the context is closed after the test.
  const context = await browser.newContext(options);
  afterwards(() => context.close());
  return context.newPage();
}

/** The agenda opens at the present hour: a session that is still to come is in sight whenever the test runs. */
const SESSION = "Premiere: the floating garden";
/**
 * An outer list item that contains the card would match the text too. The last match in document
 * order is then the inner one.
 */
const card = (page: Page): Locator => page.getByRole("listitem").filter({ hasText: SESSION }).last();

const ANSWER = "Gladly, after the opening.";
const answer = (page: Page): Locator => page.getByText(ANSWER).last();

async function openConversation(page: Page): Promise<void> {
  await page.getByRole("link", { name: "Inbox", exact: true }).first().click();
  await page.getByRole("link", { name: /before lunch/ }).click();
}

/** The device has the event's documents and the code of all screens. */
async function untilKept(page: Page): Promise<void> {
  // This function is sent to the page and runs there, so it can use the page's globals but nothing
  // from this module.
  const isKept = async () => {
    // Finds the list also when it was cached under an address with a query.
    const list = await caches.match("/files.json", { ignoreSearch: true });
    const files: unknown = await list?.json();
    if (!Array.isArray(files) || (await globalThis.configStore?.getItem("hasInitialData")) !== true)
      return false;
    const kept = await Promise.all(files.map((file) => caches.match(`/${file}`)));
    // A file that is not in the cache gives undefined, so one missing file is enough to go on
    // waiting.
    return kept.every(Boolean);
  };
  await expect.poll(() => page.evaluate(isKept)).toBe(true);
}

/**
 * A page that has not opened its store yet counts as 0, so waiting for 1 also waits for the store.
 */
const queued = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    let count = 0;
    await globalThis.methodsStore?.iterate(() => {
      count++;
    });
    return count;
  });

/** Whether a call with this text waits on the device. */
const isQueued = (page: Page, text: string): Promise<boolean> =>
  page.evaluate(async (wanted) => {
    // The text comes in as an argument because the page cannot see the variables of the test.
    let isFound = false;
    await globalThis.methodsStore?.iterate((call) => {
      isFound ||= JSON.stringify(call).includes(wanted);
    });
    return isFound;
  }, text);

async function signOut(page: Page): Promise<void> {
  await page.locator(ACCOUNT_MENU).click();
  await page.getByRole("link", { name: "Sign Out" }).click();
  await page.getByRole("button", { name: "Yes, log me out" }).click();
  // The login form is the sign that the page has really let the user go.
  await page.getByLabel("E-mail").waitFor();
}

/**
 * The page is loaded anew while the server is gone, so both it and the picture have to come from
 * the device. The width stays 0 until the image has been loaded and decoded; an alt text alone
 * would not prove that.
 */
async function showOwnCode(page: Page): Promise<void> {
  await page.goto(new URL("/my-qr-code", page.url()).href);
  const code = page.getByAltText("My QR code");
  await expect.poll(() => code.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
}

/** A member joins a session after the server has gone. */
async function joinOffline() {
  // Returned to the test, which starts the site again with it: the same port keeps the page's
  // address valid, and the same folder keeps the event's data.
  const site = { port: await freePort(), dataFolder: testFolder() };
  const before = await startTestSite(site);
  const page = await openPage();
  await signIn(page, before.address, "maya@example.com");
  await page.getByRole("link", { name: "Agenda", exact: true }).first().click();
  await card(page).waitFor();
  // Has to come before the stop, since afterwards nothing more can be fetched.
  await untilKept(page);
  await before.stop();
  await page.getByRole("status").filter({ hasText: "You are offline" }).waitFor();
  await card(page).getByRole("button", { name: /^Join/ }).click();
  await card(page).getByText("Joined, not sent yet").waitFor();
  return { site, page };
}

test("what a member does without a connection outlives a reload, and is done once when it is back", async () => {
  const { site, page } = await joinOffline();
  await expect.poll(() => queued(page)).toBe(1);
  await showOwnCode(page);
  await page.goto(new URL("/account-settings", page.url()).href);
  const jobTitle = page.getByLabel("Job title");
  await jobTitle.fill("Gardener");
  await page.getByRole("button", { name: "Save" }).first().click();
  await page.getByText("Your changes have been stashed").waitFor();
  await page.reload();
  await expect.poll(() => jobTitle.inputValue()).toBe("Gardener");
  await openConversation(page);
  await page.getByLabel("Write a message").fill(ANSWER);
  await page.getByLabel("Write a message").press("Enter");
  await answer(page).waitFor();
  // The message on the screen does not prove that it is stored. Reloading before the call is in
  // the queue could lose it.
  await expect.poll(() => isQueued(page, ANSWER)).toBe(true);
  await page.reload();
  await answer(page).waitFor();
  await page.getByRole("link", { name: "Agenda", exact: true }).first().click();
  await card(page).getByText("Joined, not sent yet").waitFor();

  await startTestSite(site);
  // Only the server was away, not the browser's network, so the browser does not fire this event
  // by itself.
  await page.evaluate(() => dispatchEvent(new Event("online")));
  await expect.poll(() => queued(page)).toBe(0);
  await card(page).getByText("Joined").waitFor();

  // One seat is taken, not two; and the next user of this device finds nothing of the last one.
  testStore({ folder: site.dataFolder });
  const session = getCollection("meetings").findOne({ name: SESSION });
  // Twelve seats were taken before. A call that was carried out twice could show here as 14.
  expect(session?.membershipsCount).toBe(13);
  expect(getCollection("people-profiles").findOne({ firstName: "Maya" })?.["title"]).toBe("Gardener");
  const written = getCollection("messages").find({}).fetch();
  expect(written.filter(({ body }) => body?.includes(ANSWER))).toHaveLength(1);
  await signOut(page);
  // Clearing the device may still be under way when the login form appears, so the test waits for
  // the owner to go before it counts.
  await expect.poll(() => page.evaluate(() => globalThis.configStore?.getItem("owner"))).toBe(null);
  expect(await page.evaluate(() => globalThis.collectionStores?.["meetings-memberships"]?.length())).toBe(0);
});

test("whoever has lost the last seat to somebody faster reads it, also when the page was closed meanwhile", async () => {
  const { site, page } = await joinOffline();
  await expect.poll(() => queued(page)).toBe(1);
  const address = page.url();
  // Only the page closes. Its context stays, and with it the queued call that the next page has to
  // send.
  await page.close();
  testStore({ folder: site.dataFolder });
  // Twelve seats are already taken, so this capacity makes the session full before the server
  // returns and receives the call.
  const $set = { capacity: 12, enabledForWaitList: true };
  getCollection("meetings").table.update({ name: SESSION }, { $set });
  await startTestSite(site);
  const next = await page.context().newPage();
  await next.goto(address);
  const list = next.getByRole("listitem").filter({ hasText: `To join “${SESSION}”` });
  await list.getByText("You have been added to the wait list").waitFor();
  await next.getByText("You are on a wait list").waitFor();
});

test("who signs out without a connection is out at once, and what they have done is still theirs", async () => {
  const { site, page } = await joinOffline();
  await signOut(page);

  await startTestSite(site);
  // An empty queue could also mean that signing out threw the call away. Only the membership found
  // below shows that it arrived, and under Maya's name.
  await expect.poll(() => queued(page)).toBe(0);
  testStore({ folder: site.dataFolder });
  const maya = getCollection("people-profiles").findOne({ firstName: "Maya" });
  const session = getCollection("meetings").findOne({ name: SESSION });
  const membership = { meetingId: session?._id, personId: maya?.personId };
  expect(getCollection("meetings-memberships").find(membership).count()).toBe(1);
});

test("a device knows by itself that it has no network: the server's silence would tell it half a minute later", async () => {
  const site = await startTestSite({ port: await freePort(), dataFolder: testFolder() });
  const page = await openPage();
  // Installed before the first page loads, so that the page's timers run on this clock from the
  // start.
  await page.clock.install();
  await signIn(page, site.address, "maya@example.com");
  // The clock can only be paused at a time still ahead of it, hence the extra second.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000));
  await page.context().setOffline(true);
  // Five seconds of the page's time are far fewer than the half minute that the server's silence
  // would need, so the notice must have come from the network event.
  await page.clock.runFor(5000);
  await page.getByRole("status").filter({ hasText: "What you do now is kept" }).waitFor();
});

test("who loses the connection before an action's code is there is told so", async () => {
  const site = await startTestSite({ port: await freePort(), dataFolder: testFolder() });
  // A service worker could answer for the files from its cache, and the routes below would not see
  // those requests.
  const page = await openPage({ serviceWorkers: "block" });
  const manifest: unknown = JSON.parse(readFileSync("dist/client/.vite/manifest.json", "utf8"));
  // The manifest leads from a source path to the name of the built file. Aborting these requests
  // before signing in makes the code look as if the connection had gone before it came, while the
  // rest of the page works.
  for (const name of [
    "imports/ui/actions/meetings/memberships.ts",
    "korvessa-ui/notifications/screen-notices.tsx",
  ])
    await page.route(`**/${textOf(memberOf(manifest, name), "file")}`, (route) => route.abort());
  await signIn(page, site.address, "maya@example.com");
  await page.getByRole("link", { name: "Agenda", exact: true }).first().click();
  await card(page).getByRole("button", { name: /^Join/ }).click();
  await page.getByRole("alert").filter({ hasText: "This needs a connection" }).waitFor();
});
