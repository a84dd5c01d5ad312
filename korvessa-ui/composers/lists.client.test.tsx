/*
 * Checks how lists keep their place, search and sorting in the store. The views here mostly record
 * the props they are given, and the tests call the handlers found in the latest props, as a
 * control on the page would. Old props may hold old handlers, so last and the map of selects are
 * read afresh for each step. The store is shared, which is why the tests use different list names
 * and check that closing a page removes what should go.
 */
import store from "imports/ui/store";
import { tableActions } from "korvessa-ui/composers/redux-table/actions";
import reduxTable from "korvessa-ui/composers/redux-table/redux-table";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import { withReduxSelectSearch } from "korvessa-ui/composers/redux-select-search/redux-select-search";
import { withSearchFilterSort } from "korvessa-ui/composers/search-filter-sort/search-filter-sort";
import { push } from "korvessa-ui/router/actions";
import { openPage, settle } from "korvessa-ui/testing";
import { notBeyondEnd } from "korvessa-ui/containers/widgets/shared/not-beyond-end";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { expect, test, vi } from "vitest";

type List = TableHandlers & Readonly<{ skip?: number; limit?: number; skipTo?: unknown; selected?: string }>;

const byName = [{ field: "name", order: 1 }] as const;
const forWord = [{ field: "name", value: "word" }];

/**
 * Draws nothing visible: the view only pushes its props to seen, so seen[0] is the first drawing
 * and last() the current one.
 */
function openList(options: Parameters<typeof reduxTable<{ selected?: string }>>[0]) {
  const seen: List[] = [];
  const Table = reduxTable<{ selected?: string }>(options)((list: List) => void seen.push(list));
  const opened = openPage(store);
  const last = (): List => {
    const list = seen.at(-1);
    // Fails with a clear message when a test asks before drawing.
    if (!list) throw new Error("The list was not drawn");
    return list;
  };
  return { Table, seen, last, ...opened };
}

test("a list begins where the address says, knows its page at once, and finds its state again", () => {
  settle(() => store.dispatch(push("/people#/?skip=120")));
  // The default limit is 0, yet the list is expected to come out with 60.
  const options = { name: "people", defaults: { limit: 0, sortBy: byName } };
  const first = openList(options);
  first.draw(<first.Table />);
  // Looks at the very first drawing, so a list that began at 0 and moved to 120 afterwards would
  // fail.
  expect(first.seen[0]).toMatchObject({ skip: 120, limit: 60, sortBy: byName });
  settle(() => first.last().onSkip(180));
  // Closed without destroyOnUnmount, so the entry stays in the store. The next list of that name
  // must find 180 there and not take the 120 of the address.
  first.close();
  // This time closing must remove the entry, as checked below.
  const again = openList({ ...options, destroyOnUnmount: true });
  again.draw(<again.Table />);
  expect(again.last()).toMatchObject({ skip: 180 });
  again.close();
  expect(store.getState().table.has("people")).toBe(false);
  // Puts the address back, so that later lists do not begin at 120.
  settle(() => store.dispatch(push("/")));
});

test("searching, sorting and another subject lead to the first page; a jump ends with the next one", () => {
  const { Table, last, draw, close } = openList({
    getName: () => "inbox",
    getDefaults: () => ({ limit: 20, searchBy: forWord }),
    // A change of selected stands for another subject, which the last of the five steps below
    // uses.
    shouldResetSkip: (props, next) => props.selected !== next.selected,
  });
  draw(<Table selected="a" />);
  // Moves to 40 before each change; from 0 a reset could not be told from no change at all.
  const skipsAfter = (change: () => unknown): number | undefined => {
    settle(() => last().onSkip(40));
    settle(change);
    return last().skip;
  };
  // Searching and sorting give 0, a scan without a skip keeps 40, a scan with one takes its 60,
  // and the new subject gives 0.
  expect([
    skipsAfter(() => last().onSearch([])),
    skipsAfter(() => last().onSort(byName)),
    skipsAfter(() => last().onScan({ direction: "top" })),
    skipsAfter(() => last().onScan({ direction: "bottom", skip: 60 })),
    skipsAfter(() => draw(<Table selected="b" />)),
  ]).toEqual([0, 0, 40, 60, 0]);

  settle(() => last().onQuickSkip({ value: "M" }));
  expect(last().skipTo).toEqual({ value: "M" });
  // An ordinary move must take the jump's target away entirely, not just set it to undefined.
  settle(() => last().onSkip(20));
  expect(last()).not.toHaveProperty("skipTo");

  // Called with nothing, it brings back the default search, which onSearch([]) had emptied above.
  settle(() => last().onSearchByFields());
  // The limit comes in as text and must be stored as a number.
  settle(() => last().onLimit("100"));
  expect(last()).toMatchObject({ searchBy: forWord, limit: 100 });
  // Initializing a list that exists already must not overwrite what was chosen: 100 stays, not 5.
  settle(() => store.dispatch(tableActions.tableInitialize({ name: "inbox", defaults: { limit: 5 } })));
  expect(last().limit).toBe(100);
  close();
});

type Select = Readonly<{
  onSelectSearch: (query: string) => void;
  onSelectAddIds: (ids: readonly string[]) => void;
  onFilterOption: (typed: string, option: unknown) => boolean;
}>;

test("each select keeps its own search; of a burst the first and the last are made", () => {
  // Lets the test pass the waiting time of the search by hand; real timers return at the end.
  vi.useFakeTimers();
  // Holds the latest props of each select under its name.
  const seen = new Map<string, Select>();
  const SelectSearch = withReduxSelectSearch((props: Select & Readonly<{ name: string }>) => {
    seen.set(props.name, props);
    return null;
  });
  const entry = (name: string) => store.getState().reduxSelectSearch.get(name)?.toObject();
  const { draw, close } = openPage(store);
  const drawBoth = (isConnected: boolean): void =>
    draw(
      <OfflineContext value={isConnected}>
        <SelectSearch name="speaker" />
        <SelectSearch name="room" />
      </OfflineContext>,
    );
  drawBoth(true);
  const untouched = entry("room");
  // Three quick searches: the first takes effect at once, the second never shows, and the third
  // waits for the timer.
  for (const typed of [" A", " An", " Ann "]) settle(() => seen.get("speaker")?.onSelectSearch(typed));
  expect(entry("speaker")).toMatchObject({ lastSearchQuery: " A" });
  settle(() => vi.advanceTimersByTime(300));
  // The query stays as typed, with its spaces, while the cached search uses the trimmed "Ann".
  expect(entry("speaker")).toMatchObject({
    lastSearchQuery: " Ann ",
    _searchCache: [{ value: "Ann", tags: "identity" }],
  });
  // Adding ids replaces the search, so its cache has to be gone afterwards.
  settle(() => seen.get("speaker")?.onSelectAddIds(["p1"]));
  settle(() => vi.advanceTimersByTime(0));
  expect(entry("speaker")).toMatchObject({ ids: ["p1"] });
  expect(entry("speaker")).not.toHaveProperty("_searchCache");
  // All that happened to the speaker select must have left the other entry as it was.
  expect(entry("room")).toEqual(untouched);

  // Offline the search becomes plain name, limit and skip values, with no cached search beside
  // them.
  drawBoth(false);
  settle(() => seen.get("room")?.onSelectSearch("Hall"));
  expect(entry("room")).toEqual({ lastSearchQuery: "Hall", name: "Hall", limit: 20, skip: 0 });
  const fits = seen.get("room")?.onFilterOption;
  // The match ignores outer spaces, case and accents, so " hall " finds "Main Häll". It reads text
  // and not label, hence the false.
  expect([fits?.(" hall ", { text: "Main Häll" }), fits?.("hall", { label: "Hall" })]).toEqual([true, false]);
  close();
  // Closing the page must remove both entries.
  expect(store.getState().reduxSelectSearch.size).toBe(0);
  vi.useRealTimers();
});

test("how a list is searched and sorted is kept while it is on the page", () => {
  const seen: unknown[] = [];
  const Bar = withSearchFilterSort({ name: "events", sortBy: byName })(({
    onSearchFilterSort,
    sortBy,
    searchBy,
  }: Sorted) => {
    seen.push({ sortBy, searchBy });
    return <button type="button" onClick={() => onSearchFilterSort({ searchBy: forWord })} />;
  });
  const { page, draw, close } = openPage(store);
  draw(<Bar />);
  settle(() => page.querySelector("button")?.click());
  // Compares the first drawing with the last: only the search changes, and the sorting is kept
  // though the button does not send it.
  expect([seen[0], seen.at(-1)]).toEqual([
    { sortBy: byName, searchBy: [] },
    { sortBy: byName, searchBy: forWord },
  ]);
  close();
  expect(store.getState().searchFilterSort.size).toBe(0);
});

type Sorted = Readonly<{
  sortBy?: unknown;
  searchBy?: unknown;
  onSearchFilterSort: (changed: Readonly<{ searchBy: typeof forWord }>) => void;
}>;

test("a list begins anew when its address names a place beyond its end, and only when its end is known", () => {
  const { Table, last, draw, close } = openList({ name: "exhibitors" });
  const Shown = notBeyondEnd(({ isLoading }: Readonly<{ isLoading: boolean }>) =>
    isLoading ? "…" : "There",
  );
  // Moves the list first, then draws the guarded view with the handler of that same list, so a
  // reset shows up in the skip returned.
  const show = (skip: number, listed: Readonly<{ filterCount: number; isLoading?: boolean }>) => {
    draw(<Table />);
    settle(() => last().onSkip(skip));
    const { onSkip } = last();
    draw(
      <>
        <Table />
        <Shown profiles={[]} skip={skip} onSkip={onSkip} {...listed} />
      </>,
    );
    return last().skip;
  };
  // While loading, a count of 0 or even 40 proves nothing, so the place is kept.
  expect(show(120, { filterCount: 0, isLoading: true })).toBe(120);
  expect(show(120, { filterCount: 40, isLoading: true })).toBe(120);
  expect(show(120, { filterCount: 200 })).toBe(120);
  // Places count from 0, so with 120 entries the last one is at 119 and a skip of 120 is already
  // beyond the end. With 200 entries it is not.
  expect(show(120, { filterCount: 120 })).toBe(0);
  close();
});
