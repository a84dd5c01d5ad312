import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { measureScripts, openEvent } from "imports/startup/client/testing/first-visit";
import { testFolder } from "korvessa-platform/store/testing";
import { openBrowser, type Site } from "korvessa-platform/web/testing";

let browser: Browser;
let site: Site;
beforeAll(async () => {
  [browser, site] = await Promise.all([openBrowser(), openEvent(testFolder())]);
});
afterAll(() => Promise.all([browser?.close(), site?.stop()]));

// The agenda opens at the present hour: the premiere is always still to come.
// Visitors see the speakers in the same list as members see the attendees.
test.each([
  { path: "/", brings: "communities", shows: "Organizations", most: 300 },
  { path: "/meetings", brings: "meetings-calendars", shows: "Premiere: the floating garden", most: 380 },
  { path: "/speakers", brings: "communities", shows: "Priya Raman", most: 380 },
])("$path: at most $most KB of scripts before live data", async ({ most, ...page }) => {
  const size = await measureScripts(browser, site.address, page);
  const figures = `${page.path} takes ${size.toFixed(1)} KB`;
  expect(size, figures).toBeGreaterThan(100);
  expect(size, figures).toBeLessThanOrEqual(most);
});
