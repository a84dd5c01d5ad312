/*
 * Draws lists of profiles and compares their text with what is expected. The tests share one
 * event, one page and one store and build on each other: one renames C to Z and takes D out of the
 * search, so later ones expect GZ and a list that ends in Z. From the test that disconnects on,
 * nothing connects again, and the last one removes most records.
 */
import store from "imports/ui/store";
import LabelSets from "korvessa-collections/collections/labels/label-sets";
import { getCollection } from "korvessa-platform/collection/registry";
import { defaultConnection } from "korvessa-platform/client/default";
import { SEARCH_LOADING_SCOPE } from "korvessa-ui/actions/loading-bar";
import type { SearchAdded } from "korvessa-ui/containers/helpers/search-options";
import { placesOf } from "korvessa-ui/containers/helpers/search-results";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import profilesBySearch from "korvessa-ui/containers/helpers/profiles/by-search-data";
import { visitEvent } from "korvessa-ui/containers/testing/event-site";
import { openPage } from "korvessa-ui/testing";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { setOnline } from "korvessa-utilities/lib/offline/offline";
import { afterAll, expect, test, vi } from "vitest";

const { PEOPLE_PROFILES } = COLLECTIONS_NAMES;
const { id, change, leave } = await visitEvent();
const communityId = id("communityId");
const { draw, page, close } = openPage(store);
afterAll(() => {
  close();
  leave();
});

type List = SearchAdded<"people-profiles", "profiles"> &
  Readonly<{ filterCount: number; totalCount: number }>;

const View = ({ profiles = [], isLoading, filterCount, totalCount }: List) => (
  <p aria-busy={isLoading}>
    {`${profiles.map(({ lastName }) => lastName).join("")} ${filterCount}/${totalCount}`}
  </p>
);
/** What a list has shown, drawing by drawing. */
const drawn = new Set<string>();
/**
 * A set keeps each text once, in the order of first appearance. Repeated drawings of one list do
 * not matter, while an empty list in between would leave an entry of its own.
 */
const Watched = ({ profiles = [] }: SearchAdded<"people-profiles", "profiles">) => {
  drawn.add(profiles.map(({ lastName }) => lastName).join(""));
  return null;
};
const counts = countsBySearchData({ collection: PEOPLE_PROFILES });
const People = compose(counts, profilesBySearch()())(View);
const OnePage = compose(counts, profilesBySearch({ onlyOpenPage: true })())(View);

const byName = [{ field: "lastName", order: 1 }];
const pilots = [{ field: "searchAll", fieldKey: "searchAll", value: "pilot" }];
/**
 * Matches only a list that is no longer busy. Before that the text is undefined, the comparison
 * fails and waitFor tries again.
 */
const shown = (text: string) =>
  vi.waitFor(() => expect(page.querySelector("[aria-busy=false]")?.textContent).toBe(text));

test("a list that is sorted anew stays as it is until the server has answered", async () => {
  const Sorted = profilesBySearch()({ unsubscribeOnChangeFilter: true })(Watched);
  const sortedBy = async (order: number, first: string) => {
    draw(<Sorted communityId={communityId} sortBy={[{ field: "lastName", order }]} limit={3} />);
    await vi.waitFor(() => expect([...drawn].at(-1)).toBe(first));
  };
  await sortedBy(1, "ABC");
  // Emptied so that ABC has to be drawn once more while the reversed order is loading, with
  // nothing blank before JIH.
  drawn.clear();
  await sortedBy(-1, "JIH");
  expect([...drawn]).toEqual(["ABC", "JIH"]);
});

test("a visitor sees what the server has found for them, page by page, in its order and up to date", async () => {
  draw(<People communityId={communityId} sortBy={byName} limit={3} />);
  await shown("ABC 10/10");
  await vi.waitFor(() => expect(store.getState().loadingBar[SEARCH_LOADING_SCOPE]).toBe(0));
  // Places 3 to 5 were not opened, so the list is the first page joined with places 6 to 8.
  draw(<People communityId={communityId} sortBy={byName} limit={3} skip={6} />);
  await shown("ABCGHI 10/10");
  draw(<OnePage communityId={communityId} sortBy={byName} limit={3} skip={3} />);
  await shown("DEF 10/10");
  draw(<People communityId={communityId} sortBy={byName} searchBy={pilots} limit={2} />);
  await shown("CD 3/10");
  // C, D and G match the search. With C renamed to Z their order is D, G, Z, and a limit of 2
  // shows DG.
  await change(PEOPLE_PROFILES, id("C"), "lastName", "Z");
  await shown("DG 3/10");
  await change(PEOPLE_PROFILES, id("D"), "_searchCache", []);
  await shown("GZ 2/10");
});

test("a list that goes on with other terms keeps the pages that were open", async () => {
  const GoesOn = compose(counts, profilesBySearch({ termsOfSameList: ["searchBy"] })())(View);
  draw(<GoesOn communityId={communityId} sortBy={byName} limit={1} />);
  await shown("A 10/10");
  draw(<GoesOn communityId={communityId} sortBy={byName} limit={1} skip={1} />);
  await shown("AB 10/10");
  // The properties name only skip 1, yet the page at skip 0 is asked for with the new terms too: G
  // comes from there and Z from skip 1.
  draw(<GoesOn communityId={communityId} sortBy={byName} searchBy={pilots} limit={1} skip={1} />);
  await shown("GZ 2/10");
});

test("a list in whose middle the connection is lost stays as long as it was", async () => {
  const middle = { communityId, sortBy: byName, limit: 3, skip: 6 };
  draw(<People key="online" {...middle} />);
  await shown("HIJ 10/10");
  // Only the flag changes here; the connection itself stays open until the next test. The other
  // key makes a new container, which has no opened pages yet.
  setOnline(false);
  draw(<People key="offline" {...middle} />);
  await shown("HIJ 10/10");
  setOnline(true);
});

test("without a connection the list shows and counts what the browser has", async () => {
  defaultConnection().disconnect();
  setOnline(false);
  draw(<People communityId={communityId} sortBy={[{ field: "lastName", order: -1 }]} limit={10} />);
  // Also of the lists that were there a moment ago.
  await shown("ZJIHGFEDBA 10/10");
  draw(<People key="middle" communityId={communityId} sortBy={byName} limit={3} skip={6} />);
  await shown("HIJ 10/10");
  // Where only a part of the list was kept, the open page may lie beyond its end.
  draw(<People key="part" communityId={communityId} sortBy={byName} limit={3} skip={12} />);
  // Up to 15 records are asked for and ten are there. Places 12 to 14 are empty, so the last three
  // are shown.
  await shown("IJZ 10/10");
});

test("a list sorted by the labels of a set, which records keep elsewhere, still shows everybody", async () => {
  LabelSets.table.insert({ _id: "labelSet000000001", communityId, key: "ribbons" });
  draw(<People communityId={communityId} sortBy={[{ field: "ribbons", order: 1 }]} limit={10} />);
  await vi.waitFor(() =>
    expect(page.querySelector("[aria-busy=false]")?.textContent).toMatch(/^\w{10} 10\/10$/),
  );
});

test("a list of which the browser has only a part does not go on to pages without records", async () => {
  // Every place has to lose them, because a list that finds nothing in one collection goes on to
  // the next.
  for (const name of placesOf(PEOPLE_PROFILES))
    getCollection(name).table.remove({ lastName: { $in: ["E", "F", "G", "H", "I", "J", "Z"] } });
  draw(<People key="beginning" communityId={communityId} sortBy={byName} limit={3} />);
  await shown("ABD 3/3");
  draw(<People key="beyond" communityId={communityId} sortBy={byName} limit={3} skip={3} />);
  // No record is left at place 3 or later, so the last three are shown. The count reaches to the
  // end of the open page, min(3 + 3, 10) = 6, not just to the 3 records at hand.
  await shown("ABD 6/10");
});
