import type { Browser, Page } from "playwright-core";
import "korvessa-collections/collections";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { afterwards } from "korvessa-platform/testing/afterwards";
import { freePort, openBrowser, startSite } from "korvessa-platform/web/testing";

/** Whoever is signed in finds what is their own there. */
export const ACCOUNT_MENU = "[data-cy=account-menu]";

type Visited = Readonly<{ address: string; browser: Browser }>;

/** The built app on the example event, and a browser. The test's collections hold the event's documents. */
export async function visitExampleEvent(): Promise<Visited> {
  const dataFolder = testFolder();
  const [site, browser] = await Promise.all([
    freePort().then((port) => startSite({ port, dataFolder })),
    openBrowser(),
  ]);
  testStore({ folder: dataFolder });
  afterwards(async () => {
    await browser.close();
    await site.stop();
  });
  return { address: site.address, browser };
}

/** Signs one of the example event's people in. */
export async function signIn(page: Page, address: string, email: string): Promise<void> {
  await page.goto(`${address}/login`);
  await page.getByLabel("E-mail").fill(email);
  await page.getByLabel("Password").fill("harbour lights");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.locator(ACCOUNT_MENU).waitFor();
}
