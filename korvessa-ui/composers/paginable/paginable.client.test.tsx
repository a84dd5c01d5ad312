/*
 * Checks how a list of pages grows and shrinks, and how a drawn list holds back what cannot be
 * done yet. The paging tests work on plain data: they fold a row of opened pages into one state
 * and compare the skips and ids left in it. The other tests draw a small view through `paginable`,
 * take the manager out of its render, call it from outside and draw again with other properties. A
 * list is on its way as long as `isLoading` is passed, so the order of draws and calls is what
 * these tests are about.
 */
import type { CommonManager, Manager } from "korvessa-ui/composers/paginable/manager";
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import { nextSkip, type Paging, updatePaging } from "korvessa-ui/composers/paginable/paging";
import { openPage } from "korvessa-ui/testing";
import type { PropsWithChildren } from "korvessa-vendor/react";
import { range } from "korvessa-vendor/lodash";
import { expect, test, vi } from "vitest";

const id = (place: number) => `i${place}`;
const idsOf = (...skips: readonly number[]) => skips.flatMap((skip) => range(skip, skip + 10).map(id));
const limits = { maxActiveSkips: 3, maxActiveSpan: Infinity };

/** Opens pages of ten one after the other, each with all that is loaded by then. */
function open(steps: readonly (readonly [skip: number, ids: readonly string[], total?: number])[]): Paging {
  // The state after one page is the input of the next, and the first page starts from undefined. A
  // step without a total counts as one of 100 items.
  const paging = steps.reduce<Paging | undefined>(
    (last, [skip, ids, total = 100]) =>
      updatePaging(last, { ids, skip, limit: 10, total, isFinite: false }, limits),
    undefined,
  );
  if (!paging) throw new Error("No page was opened");
  return paging;
}

/**
 * Places that hold -1 instead of an id are left out, so that the rows below compare ids alone.
 */
const known = ({ activeIds }: Paging) => activeIds.filter((one) => one !== -1);

// A row holds its title, the steps, the skips that stay and the ids shown. With at most three
// pages, opening 0, 10, 20 and 30 leaves 10, 20 and 30. Pages at 0 and 5 share i5 to i9, so the
// row expects the 15 ids of `range(0, 15)`; `idsOf(0, 5)` would name those five twice.
test.each<[string, Parameters<typeof open>[0], number[], readonly string[]]>([
  [
    "a page below joins",
    [
      [0, idsOf(0)],
      [10, idsOf(0, 10)],
    ],
    [0, 10],
    idsOf(0, 10),
  ],
  [
    "the first page goes when there are too many below",
    [
      [0, idsOf(0)],
      [10, idsOf(0, 10)],
      [20, idsOf(0, 10, 20)],
      [30, idsOf(0, 10, 20, 30)],
    ],
    [10, 20, 30],
    idsOf(10, 20, 30),
  ],
  [
    "a jump shows its page alone",
    [
      [0, idsOf(0)],
      [55, [...idsOf(0), ...idsOf(55)]],
    ],
    [55],
    idsOf(55),
  ],
  [
    "a page above a jump joins",
    [
      [55, idsOf(55)],
      [45, idsOf(55)],
      [45, idsOf(45, 55)],
    ],
    [45, 55],
    idsOf(45, 55),
  ],
  [
    "the first page may overlap the second",
    [
      [5, idsOf(5)],
      [0, range(0, 15).map(id)],
    ],
    [0, 5],
    range(0, 15).map(id),
  ],
  [
    "a removed item leaves, those below move up",
    [
      [0, idsOf(0)],
      [0, [...idsOf(0).slice(1), id(10)], 99],
    ],
    [0],
    range(1, 11).map(id),
  ],
  ["items may arrive before their count", [[0, idsOf(0), 0]], [0], idsOf(0)],
])("%s", (_title, steps, activeSkips, shown) => {
  const paging = open(steps);
  expect([paging.activeSkips, known(paging)]).toEqual([activeSkips, shown]);
});

test("there is nothing above the first page, and little above one that is near it", () => {
  // From 40 the page above starts at 30. From 4 it starts at 0, not at -6, since four items still
  // stand before it. From 0 the answer is -10, and a negative skip is what keeps the list from
  // asking for more.
  const above = (first: number) => nextSkip({ activeSkips: [first, first + 10] }, "top", 10);
  expect([above(0), above(4), above(40)]).toEqual([-10, 0, 30]);
  expect(nextSkip({ activeSkips: [0, 10] }, "bottom", 10)).toBe(20);
});

test("a behaviour that cannot run yet runs after a later drawing, with its latest argument", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const done: unknown[] = [];
  const Rows = paginable({
    itemsPropName: "rows",
    totalPropName: "count",
    customComponentTypes: ["day-heading"],
    customBehaviors: {
      showDay(manager: CommonManager, { day }: { day: string }, { isLoading }: { isLoading?: boolean }) {
        // False means that it could not be done yet, so the call stays waiting.
        if (isLoading) return false;
        // Custom state reaches the view as properties, which is how `day` gets into the heading's
        // title.
        manager.setCustomState({ day });
        done.push(day);
        return true;
      },
    },
  })(({ PaginableManager: manager, day, rows }: ViewProps) => {
    last = manager;
    return (
      <manager.List component={Frame}>
        <manager.DayHeading component={Heading} name="monday" title={`${day} ${rows.length}`} />
      </manager.List>
    );
  });
  type ViewProps = Readonly<{
    PaginableManager: Manager<
      "day-heading",
      { showDay: (manager: never, given: { day: string }, props: never) => boolean }
    >;
    day?: string;
    rows: readonly Readonly<{ _id: string }>[];
  }>;
  let last: ViewProps["PaginableManager"] | undefined;
  const { page, draw, close } = openPage();
  const rows = [{ _id: "a" }];
  draw(<Rows rows={rows} count={1} limit={10} isLoading />);
  last?.showDay({ day: "monday" });
  last?.showDay({ day: "tuesday" });
  // Real time passes here, so a repeated try by timer would show up in `done` while the list is
  // still loading.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(done).toEqual([]);
  draw(<Rows rows={rows} count={1} limit={10} />);
  await vi.waitFor(() => expect(page.textContent).toBe("tuesday 1"));
  // The set leaves open how often the behaviour ran, but "monday" must not be among its arguments.
  expect(new Set(done)).toEqual(new Set(["tuesday"]));
  expect(last?.getDayHeadingRef({ name: "monday" })?.current).toBe(page.querySelector("h2"));
  close();
});

test("what is asked for while the list is on its way is done, though something else was done just before", () => {
  // The clock is faked along with the timers, as a debounce from lodash measures its wait by
  // `Date`.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] });
  const done: string[] = [];
  // `push` returns the new length, so the answer is true whenever the list is not loading.
  const show = (what: string) => (_manager: unknown, _given: unknown, props: { isLoading?: boolean }) =>
    !props.isLoading && done.push(what) > 0;
  type Show = ReturnType<typeof show>;
  let last: Manager<never, { showDay: Show; showHour: Show }> | undefined;
  const Rows = paginable({
    itemsPropName: "rows",
    totalPropName: "count",
    customBehaviors: { showDay: show("day"), showHour: show("hour") },
  })(({ PaginableManager }: Readonly<{ PaginableManager: NonNullable<typeof last>; rows: unknown[] }>) => {
    last = PaginableManager;
    return null;
  });
  const { draw, close } = openPage();
  const drawWhile = (isLoading: boolean): void => {
    draw(<Rows rows={[]} count={0} limit={10} isLoading={isLoading} />);
    // Runs the timers that are due at once and leaves later ones waiting.
    vi.advanceTimersByTime(0);
  };
  drawWhile(false);
  last?.showDay({});
  vi.advanceTimersByTime(0);
  // No timer is run between this call and the drawing that sets `isLoading`. The second that
  // follows passes with the list loading, when the behaviour would answer false.
  last?.showHour({});
  drawWhile(true);
  vi.advanceTimersByTime(1000);
  drawWhile(false);
  expect(done).toEqual(["day", "hour"]);
  close();
  // Fake timers would otherwise outlast this test.
  vi.useRealTimers();
});

test("who cannot hear yet which item is in view hears it when the list has been drawn", () => {
  const heard: unknown[] = [];
  const Rows = paginable({
    itemsPropName: "rows",
    totalPropName: "count",
    // It keeps nothing, but a list holds on to its reader's place only when both functions are
    // given.
    serializeScroll: () => {},
    deserializeScroll: () => ({ itemId: "a" }),
    onItemEnter: (_manager, { itemId }, { isLoading }: Readonly<{ isLoading: boolean }>) =>
      !isLoading && heard.push(itemId) > 0,
  })(({ PaginableManager: { List } }: Readonly<{ PaginableManager: Manager; rows: unknown[] }>) => (
    <List component={Frame} />
  ));
  const { draw, close } = openPage();
  // The first drawing is refused as the list is loading, the second is heard, and the third shows
  // that an item once heard is not told again.
  for (const isLoading of [true, false, false])
    draw(<Rows rows={[{ _id: "a" }]} count={1} limit={10} isLoading={isLoading} />);
  expect(heard).toEqual(["a"]);
  close();
});

test("a reader's place stays that of their page while another one is on its way", () => {
  const kept: unknown[] = [];
  let last: Manager | undefined;
  const Rows = paginable({
    itemsPropName: "rows",
    totalPropName: "count",
    serializeScroll: ({ itemId, skip }) => void kept.push([itemId, skip]),
    deserializeScroll: () => undefined,
  })(({ PaginableManager: manager, rows }: Readonly<{ PaginableManager: Manager; rows: Rows }>) => {
    last = manager;
    return (
      <manager.List component={Frame}>
        {rows.map((row) => (
          <manager.Item key={row._id} component={Heading} name={row._id} item={row} title={row._id} />
        ))}
      </manager.List>
    );
  });
  type Rows = readonly Readonly<{ _id: string }>[];
  const { draw, close } = openPage();
  const drawPage = (skip: number, ids: readonly string[], isLoading = false): void => {
    const rows = ids.map((_id) => ({ _id }));
    draw(<Rows rows={rows} count={100} limit={10} skip={skip} isLoading={isLoading} />);
    // Asks after each drawing for the same item, without a skip, so that the list has to find the
    // page itself.
    last?.serializeScroll({ itemId: id(52) });
  };
  drawPage(50, idsOf(50));
  // The skip is already 40 while the rows are still those from 50 on, and loading has not begun.
  // i52 lies in 50 to 59, so its page must stay 50.
  drawPage(40, idsOf(50));
  drawPage(40, idsOf(50), true);
  drawPage(40, idsOf(40, 50));
  expect(kept).toEqual(Array(4).fill([id(52), 50]));
  close();
});

/**
 * The ref has to reach a real element, or the list would find nothing to scroll or measure.
 */
const Frame = ({ children, paginableRef }: PropsWithChildren<Readonly<{ paginableRef: PaginableRef }>>) => (
  <div ref={paginableRef}>{children}</div>
);
const Heading = ({ title, paginableRef }: Readonly<{ title: string; paginableRef: PaginableRef }>) => (
  <h2 ref={paginableRef}>{title}</h2>
);
