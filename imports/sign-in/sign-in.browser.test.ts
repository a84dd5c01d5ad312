import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { TestProvider } from "imports/sign-in/testing/provider";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { freePort, openBrowser, startSite } from "korvessa-platform/web/testing";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";

let browser: Browser;
let provider: TestProvider;

/** Whoever is signed in finds what is his own there. */
const ACCOUNT = "[data-cy=account-menu]";

beforeAll(async () => {
  [browser, provider] = await Promise.all([openBrowser(), TestProvider.start()]);
});

afterAll(async () => {
  await browser?.close();
  provider?.stop();
});

test("a member signs in at the event's provider, and hears why it fails", async () => {
  const dataFolder = testFolder();
  const site = await startSite({ port: await freePort(), dataFolder });
  testStore({ folder: dataFolder });
  const { clientId, clientSecret, address } = provider;
  const oAuthProvider = { clientId, clientSecret, authorizationUrl: `${address}/authorize` };
  getCollection("communities").table.update(
    { _id: forcedScope.communityId },
    { $set: { isSsoEnabled: true, ssoStrategy: "OIDC", signInLabel: "Enter the harbour", oAuthProvider } },
  );
  provider.member = { sub: "maya", email: "maya@example.com", email_verified: true };

  const page = await (await browser.newContext()).newPage();
  await page.goto(`${site.address}/login`);
  await page.getByRole("button", { name: "Enter the harbour" }).click();
  await page.locator(ACCOUNT).waitFor();
  expect(page.url()).toBe(`${site.address}/`);
  expect(provider.asked.get("scope")).toBe("openid email profile");

  provider.falsified = { nonce: "another" };
  await page.locator(ACCOUNT).click();
  await page.getByRole("link", { name: "Sign Out" }).click();
  await page.getByRole("button", { name: "Yes, log me out" }).click();
  await page.getByRole("button", { name: "Enter the harbour" }).click();
  await page.getByText("could not say who you are").waitFor();

  await site.stop();
});
