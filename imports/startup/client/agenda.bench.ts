/*
 * Measures how the first view of the agenda slows down as sessions grow in number. It builds the
 * application for production into a folder of its own, starts a site on it and fills the site's
 * data from this process through a second opening of the store. The same visit is timed with few
 * and with many sessions, and the result is the ratio of the two, which depends less on the
 * machine than plain times do.
 */
import { execFileSync } from "node:child_process";
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { join } from "node:path";
import type { Browser } from "playwright-core";
import { openEvent } from "imports/startup/client/testing/first-visit";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { openStore } from "korvessa-platform/store/store";
import { openBrowser } from "korvessa-platform/web/testing";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";
import { times } from "korvessa-vendor/lodash";

const { communityId } = forcedScope;
const [SMALL, LARGE] = [50, 1000];
/** A busy machine takes longer, never shorter: the best of a few visits counts. */
const VISITS = 7;
const MINUTE = 60_000;

/** Repeats one of the event's sessions until there are so many, over three days. */
function fillAgenda(size: number): void {
  const meetings = getCollection("meetings");
  const present = meetings.find({ communityId }).count();
  // The earliest session without a parent is the pattern for the copies.
  const [first] = meetings.find({ communityId, parentId: null }, { sort: { startsAt: 1 } }).documents();
  const begin = first?.["startsAt"] instanceof Date ? first["startsAt"].getTime() : Date.now();
  // With 12 present and a size of 50 this adds 38, numbered 12 to 49. If there are enough already,
  // nothing is added.
  times(size - present, (index) => {
    const number = present + index;
    // Spreads the starts over 4320 minutes: number 100 starts 3700 minutes after the first, number
    // 120 wraps around to 120. As 37 and 4320 share no factor, starts repeat only after 4320
    // numbers.
    const startsAt = new Date(begin + ((number * 37) % (3 * 24 * 60)) * MINUTE);
    meetings.table.insert({
      ...first,
      _id: `session${String(number).padStart(10, "0")}`,
      name: `Session ${number}`,
      startsAt,
      _endsAt: new Date(startsAt.getTime() + 45 * MINUTE),
    });
  });
}

/** Milliseconds until somebody who opens the agenda for the first time sees its first cards. */
async function untilCards(browser: Browser, address: string): Promise<number> {
  let least = Infinity;
  for (let count = 0; count < VISITS; count++) {
    // A new context has an empty cache, and without service workers nothing is kept between
    // visits, so each one is a first visit.
    const context = await browser.newContext({ serviceWorkers: "block" });
    const page = await context.newPage();
    const start = performance.now();
    // Returns as soon as the answer begins; the wait for a card then sets the time.
    await page.goto(`${address}/meetings`, { waitUntil: "commit" });
    await page.locator(".flex-item").first().waitFor();
    least = Math.min(least, performance.now() - start);
    await context.close();
  }
  return least;
}

export const benches = [
  {
    name: `time until an agenda of ${LARGE} sessions shows its first cards ÷ one of ${SMALL}`,
    goal: 1.5,
    atMost: true,
    async measure(): Promise<number> {
      mkdirSync("dist", { recursive: true });
      // `mkdtempSync` does not create the parent folder, hence the line before.
      const folder = mkdtempSync(join("dist", "agenda-"));
      const env = { ...process.env, NODE_ENV: "production" };
      execFileSync(process.execPath, ["scripts/build-halves.mjs", folder], { env, stdio: "ignore" });
      const data = join(folder, "data");
      mkdirSync(data);
      const [browser, site] = await Promise.all([openBrowser(), openEvent(data, folder)]);
      const store = openStore({ folder: data });
      keepDocumentsIn(store);
      try {
        // The small agenda has to come first, since filling only adds sessions.
        fillAgenda(SMALL);
        const small = await untilCards(browser, site.address);
        fillAgenda(LARGE);
        // 200 ms and then 260 ms give 1.3, which is within the goal of 1.5.
        return (await untilCards(browser, site.address)) / small;
      } finally {
        // All users of the folder end before it is removed, also when a visit fails.
        await browser.close();
        await site.stop();
        await store.close();
        rmSync(folder, { recursive: true });
      }
    },
  },
];
