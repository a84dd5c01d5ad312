/*
 * Walks through a forgotten password in a real browser against a test site with its own data
 * folder. The link is read from the mail files that the site writes there, used once to set a
 * password, and tried again after signing in and out. The steps build on each other: the second
 * try only means something once the first has succeeded.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { testFolder } from "korvessa-platform/store/testing";
import { afterwards } from "korvessa-platform/testing/afterwards";
import { freePort, openBrowser } from "korvessa-platform/web/testing";
import { startTestSite } from "korvessa-platform/web/testing-site";
import { expect, test, vi } from "vitest";

test("somebody who has forgotten their password asks for a link, and signs in with a new one", async () => {
  const dataFolder = testFolder();
  const site = await startTestSite({ port: await freePort(), dataFolder });
  const browser = await openBrowser();
  // Registered before any page is opened, so the browser is closed even when a later step fails.
  afterwards(() => browser.close());
  const page = await browser.newPage({ viewport: { width: 420, height: 800 } });
  await page.goto(`${site.address}/login`);
  await page.click("text=Forgot Your Password?");
  // Sent with the field still empty, to see that the form asks for the address.
  await page.click("text=Send me the link");
  await page.waitForSelector("text=Required");
  await page.getByLabel("E-mail").fill("maya@example.com");
  await page.click("text=Send me the link");
  await page.getByText(/a link is on its way.* sign up for this one first/).waitFor();

  // The mail may come after the page has answered. Throwing makes waitFor try again, and so does a
  // folder that does not exist yet.
  const link = await vi.waitFor(() => {
    const folder = join(dataFolder, "mails");
    const mails = readdirSync(folder).map((name) => readFileSync(join(folder, name), "utf8"));
    // Takes the whole address around the token, up to a quote, a space or an angle bracket.
    const found = mails.join("").match(/[^"'\s>]*resetPasswordToken=[^"'\s<]*/)?.[0];
    if (!found) throw new Error("There is no mail yet");
    // In the HTML of a mail an ampersand is written as an entity, which has to be undone before
    // the address is parsed.
    return found.replaceAll("&amp;", "&");
  });
  // Only the path and the query are kept, so the page is opened on this site whatever host the
  // mail names.
  await page.goto(site.address + new URL(link).pathname + new URL(link).search);
  await page.waitForSelector("text=maya@example.com");
  // Without exact, the label would also match Confirm Password.
  await page.getByLabel("Password", { exact: true }).fill("new lights");
  await page.getByLabel("Confirm Password").fill("other lights");
  await page.click("[data-cy=change-password-button]");
  await page.waitForSelector("text=The passwords are not the same");
  await page.getByLabel("Confirm Password").fill("new lights");
  await page.click("[data-cy=change-password-button]");
  await page.waitForSelector("text=New password set successfully");

  await page.getByLabel("E-mail").fill("maya@example.com");
  await page.getByLabel("Password").fill("new lights");
  await page.click("[data-cy=sign-in-button]");
  await page.waitForURL((address) => address.pathname === "/");
  await page.goto(`${site.address}/logout`);
  await page.click("[data-cy=confirm-logout]");
  await page.waitForSelector("[data-cy=sign-in-button]");
  // The same link again: its token has been used and must be refused.
  await page.goto(site.address + new URL(link).pathname + new URL(link).search);
  await page.waitForSelector("text=Invalid reset token");
  expect(await page.getByRole("link", { name: "Return to sign in" }).count()).toBe(1);
});
