/*
 * Drives the list of people in a real browser, against an example event enlarged with 260 guests.
 * The guests are written straight into the collections before the page signs in, and their numbers
 * decide which letter and labels they get, so the expected counts can be worked out. All tests
 * share one page and one set of records, and what one of them changes stays for the next. `look`
 * reads the screen, `see` repeats that until it fits, and `rest` waits for scrolling and loading
 * to end.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { signIn, visitExampleEvent } from "imports/startup/client/testing/example-event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";
import { times } from "korvessa-vendor/lodash";

const { communityId } = forcedScope;
const { LABELS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;
/** More than three pages of the list. */
const GUESTS = 260;

const { address, browser } = await visitExampleEvent();
const page = await browser.newPage({ viewport: { width: 1200, height: 800 } });

/** The event's people bring guests: everybody's profile again, under names from A to Z. */
function inviteGuests(): void {
  // One visible profile without labels serves as the pattern; ids, names, labels and search texts
  // are replaced in each copy.
  const profiles = getCollection(PEOPLE_PROFILES);
  const [host] = profiles
    .find({ communityId, "membership.isVisible": true, labelsIds: { $size: 0 } })
    .documents();
  const tags = ["Water", "Streets"].map(
    (name) =>
      getCollection(LABELS).findOne({ communityId, name, collectionName: PEOPLE_PROFILES })?._id ?? "",
  );
  times(GUESTS, (number) => {
    // 260 guests over 26 letters make ten for each: numbers 10 to 19 get B, and 230 to 239 get X.
    const letter = String.fromCodePoint(65 + Math.floor((26 * number) / GUESTS));
    const [_id, lastName] = [`guest${String(number).padStart(12, "0")}`, `${letter}guest ${number}`];
    // Water goes to every second guest and Streets to every third; number 12 has both, number 11
    // neither.
    const labelsIds = tags.filter((_tag, place) => number % (place + 2) === 0);
    // Without its own entry a guest would be found by the host's name.
    const _searchCache = [{ _id: "name", ref: PEOPLE_PROFILES, value: lastName }];
    profiles.table.insert({
      ...host,
      _id,
      personId: _id,
      firstName: "Guest",
      lastName,
      labelsIds,
      _searchCache,
    });
  });
}

beforeAll(async () => {
  inviteGuests();
  await signIn(page, address, "maya@example.com");
  await page.goto(`${address}/people`);
});

/** Who stands first in the list's view, and how many are found. */
const look = () =>
  page.evaluate(() => {
    const top = document.querySelector(".listing-wrapper")?.getBoundingClientRect().top ?? 0;
    const cards = [...document.querySelectorAll(".flex-item")];
    // A card of which 60 pixels or less show below the list's top edge does not count as first.
    const first = cards.find((card) => card.getBoundingClientRect().bottom > top + 60);
    return {
      first: first?.querySelector("h3")?.textContent,
      count: document.querySelector(".global-search_preview[role=status]")?.textContent,
    };
  });
const see = (expected: object): Promise<void> =>
  vi.waitFor(async () => expect(await look()).toMatchObject(expected));

/** Waits until the list has stood still, and got nothing new, for as many frames. */
const rest = (frames = 30): Promise<void> =>
  page.evaluate(
    (wanted) =>
      new Promise<void>((resolve) => {
        // No reading equals the empty start, so the first one counts zero. Any change of position
        // or number of cards starts the count again.
        let [before, count] = ["", 0];
        const compare = (): void => {
          const list = document.querySelector(".listing-wrapper");
          const now = `${list?.scrollTop} ${list?.querySelectorAll(".flex-item").length}`;
          count = now === before ? count + 1 : 0;
          before = now;
          if (count >= wanted) resolve();
          else requestAnimationFrame(compare);
        };
        compare();
      }),
    frames,
  );

test("a letter that is not loaded is a click away, and the reader comes back to where they were", async () => {
  await page.goto(`${address}/people#/`);
  await page.getByRole("button", { name: "Go to X" }).click();
  await see({ first: expect.stringMatching(/ Xguest/) });
  await page.mouse.move(500, 500);
  // Scrolling up from X makes the list load what comes before it; each move waits for the list to
  // rest, so the next starts from a settled place.
  for (const distance of [-700, -700, 900]) {
    await page.mouse.wheel(0, distance);
    await rest();
  }
  // Noted only after the last move: this is the card that has to be first again after going back
  // and after a reload.
  const { first } = await look();
  // A click with the mouse may scroll the list first, and the reader would have left it elsewhere.
  await page.getByRole("heading", { name: first ?? "" }).dispatchEvent("click");
  await page.waitForURL(/people\/\w+$/);
  await page.goBack();
  await see({ first });
  await page.reload();
  await see({ first });
});

test("people are found by a text and by any or all of their labels, also after a reload", async () => {
  await page.goto(`${address}/people#/`);
  // Going to an address that differs only after the `#` does not load the page anew; the reload
  // does.
  await page.reload();
  await page.getByRole("searchbox").fill("bguest");
  await see({ count: expect.stringMatching(/^10 of \d+$/) });
  await page.getByRole("button", { name: "Filter and sort" }).click();
  for (const label of ["Water", "Streets"]) {
    await page.getByRole("button", { name: "Toggle Tags field filter options." }).click();
    await page.getByRole("button", { name: label }).click();
  }
  // Of the B guests 10 to 19, Water has 10, 12, 14, 16 and 18, Streets has 12, 15 and 18. Both
  // labels fit two of them, either one fits six.
  const [all, any] = [/^2 of /, /^6 of /];
  await see({ count: expect.stringMatching(all) });
  await page.getByRole("button", { name: "Match any" }).click();
  await see({ count: expect.stringMatching(any) });
  await page.reload();
  await see({ count: expect.stringMatching(any) });
  await page.getByRole("button", { name: "Reset" }).first().click();
  await see({ count: expect.not.stringContaining("of") });
});

test("the speakers are listed by their label, whatever name organisers have given it", async () => {
  const speaker = { communityId, name: "Speaker", collectionName: PEOPLE_PROFILES };
  // The new name stays in the records, so a test added below would no longer find a label called
  // Speaker.
  getCollection(LABELS).update(speaker, { $set: { name: "Vortragende" } });
  await page.goto(`${address}/speakers`);
  // The word boundary keeps 130 from passing as 13.
  await see({ count: expect.stringMatching(/^13\b/) });
});
