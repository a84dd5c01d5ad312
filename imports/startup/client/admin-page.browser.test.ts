/*
 * Tests the admin site in a real browser. One site and one browser serve both tests, and the site
 * writes its mails into the data folder, where they are read back as files. The first test checks
 * which command comes first for a given path, the second goes from the mailed link to being signed
 * in and out again.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { testFolder } from "korvessa-platform/store/testing";
import { freePort, openBrowser, type Site, startSite } from "korvessa-platform/web/testing";
import { decode } from "korvessa-vendor/html-entities";
import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";

const dataFolder = testFolder();
let site: Site;
let browser: Browser;
beforeAll(async () => {
  const port = await freePort();
  [site, browser] = await Promise.all([startSite({ role: "admin", port, dataFolder }), openBrowser()]);
});
afterAll(async () => {
  // Either one is undefined if starting failed, and the other must still be closed.
  await browser?.close();
  await site?.stop();
});

/** The link to the admin site in the newest mail to somebody. */
function findLink(address: string): string | undefined {
  // Takes the file that comes last by name as the newest.
  const folder = join(dataFolder, "mails");
  const mails = readdirSync(folder).map((name) => readFileSync(join(folder, name), "utf8"));
  const mail = mails
    .toReversed()
    .find((text) => text.includes(`To: ${address}`) && text.includes("authToken"));
  // Inside the HTML an ampersand stands as "&amp;", so the link must be decoded before it can be
  // opened. Without a matching mail the answer is undefined, which lets a caller go on polling.
  return mail && decode(/href="([^"]*authToken[^"]*)"/.exec(mail)?.[1] ?? "");
}

test("an administrator comes to change something, and the site says how", async () => {
  const page = await (await browser.newContext()).newPage();
  // A locator is looked up anew at each use, so this one serves both pages.
  const first = page.locator("dd").first();
  await page.goto(`${site.address}/meetings/some-session`);
  await first.getByText("npm run manage -- import harbour FILE --as agenda").waitFor();
  // No subject has this path, so the general command comes first.
  await page.goto(`${site.address}/content/pages/some-page`);
  await first.getByText("npm run manage -- update-event harbour --help").waitFor();
});

test("an administrator follows the link of her mail, and the site says who she is", async () => {
  const page = await (await browser.newContext()).newPage();
  await page.goto(site.address);
  await page.getByText("Back to the event").waitFor();

  const visitor = await PlainClient.open(site.address);
  const asked = await visitor.call("communication/sendAdminSigninLink", { email: "grace@example.com" });
  expect(asked).not.toHaveProperty("error");
  visitor.close();
  // The mail may be written after the call is answered.
  await expect.poll(() => findLink("grace@example.com")).toBeDefined();
  await page.goto(findLink("grace@example.com") ?? "");
  await page.getByText("Signed in as Grace").waitFor();
  // The token must be gone from the address once it has been used.
  expect(page.url()).not.toContain("authToken");

  await page.getByRole("button", { name: "Sign out" }).click();
  await page.getByText("Signed in as Grace").waitFor({ state: "detached" });
});
