/*
 * Checks in a real browser that the table of a booth's visits grows when its reader reaches the
 * end. Leads are put straight into the collection, then a member signs in, opens the visits page
 * and scrolls.
 */
import { expect, test, vi } from "vitest";
import { signIn, visitExampleEvent } from "imports/startup/client/testing/example-event";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";
import { times } from "korvessa-vendor/lodash";

const { LEADS, ORGANIZATIONS_PROFILES } = COLLECTIONS_NAMES;

const { address, browser } = await visitExampleEvent();

test("whoever scrolls to the end of a booth's visits gets the next ones", async () => {
  const { communityId } = forcedScope;
  const booth = getCollection(ORGANIZATIONS_PROFILES).findOne({ communityId, name: "Rainwell" });
  // Thirty leads are more than the 20 rows the table starts with, so there is something left to
  // fetch.
  times(30, () =>
    getCollection(LEADS).table.insert({
      _id: randomId(),
      communityId,
      organizationId: booth?.organizationId,
      personId: randomId(),
      type: "PASSIVE",
      visitsCount: 1,
      interactions: [],
      createdAt: new Date(),
    }),
  );
  const page = await browser.newPage({ viewport: { width: 1100, height: 700 } });
  await signIn(page, address, "tomas@example.com");
  await page.goto(`${address}/visits`);
  const rows = page.locator("tbody tr");
  // The first rows have to be there before the scroll, or there would be no last row to go to.
  await vi.waitFor(async () => expect(await rows.count()).toBe(20));
  await rows.last().scrollIntoViewIfNeeded();
  await page.mouse.wheel(0, 500);
  // Passes from 31 rows on, at least eleven more than at the start.
  await vi.waitFor(async () => expect(await rows.count()).toBeGreaterThan(30));
});
