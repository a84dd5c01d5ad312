/*
 * Tests the table parts by clicks and keys in a drawn page, and the composers around lists by what
 * they hand down. For a composer, a recording view stands in for the list: a test draws it, calls
 * a handler from the last props and reads the props that follow. The page is shared by the tests,
 * and some of them also change the timers, the address or the clock, which they set back
 * themselves.
 */
import { controlsOf } from "korvessa-ui/components/forms/testing";
import {
  destroyableTable,
  searchableTable,
  selectableTable,
  sortableTable,
  TableBody,
  TableHeader,
  TableHeaderColumn,
  TableRow,
  TableRowColumn,
} from "korvessa-ui/components/shared/tables";
import { followClock } from "korvessa-platform/reactivity/now";
import { currentTimeSkippable } from "korvessa-ui/components/shared/tables/current-time-skippable";
import { initialOf } from "korvessa-ui/components/shared/tables/grouped/table";
import quickSkippableTable from "korvessa-ui/components/shared/tables/quick-skippable/quick-skippable";
import { openPage, settle } from "korvessa-ui/testing";
import { expect, test, vi } from "vitest";

const { page, draw } = openPage();
const { click } = controlsOf(page);

test("cells and rows are known by their places or ids; the last head row selects all", () => {
  const [onCell, onRow, onHead] = [vi.fn(), vi.fn(), vi.fn()];
  draw(
    <>
      <TableHeader enableSelectAll>
        <TableRow>
          <TableHeaderColumn>Group</TableHeaderColumn>
        </TableRow>
        <TableRow onCellClick={onHead}>
          <TableHeaderColumn columnId="name" sortBy={[{ field: "name", order: -1 }]} className="name" />
        </TableRow>
      </TableHeader>
      <TableBody>
        {null}
        <TableRow rowId="ada" className="ada" onRowClick={onRow} onCellClick={onCell}>
          {false}
          <TableRowColumn className="first" />
          <TableRowColumn columnId="job" className="job" />
        </TableRow>
        <TableRow className="fixed" selectable={false} onRowClick={onRow} />
      </TableBody>
    </>,
  );
  const [first, last] = page.firstElementChild?.children ?? [];
  // Both head rows were given one cell; the second count is 2 because the box is put before the
  // last row only.
  expect([first?.childElementCount, last?.childElementCount]).toEqual([1, 2]);
  expect(page.querySelector(".name i")?.className).toContain("fa-sort-down");
  click(".first");
  click(".job");
  // The false before the first cell takes no number, so that cell is 0. The second has an id,
  // which counts more than its place 1. The slice leaves out the event.
  expect(onCell.mock.calls.map((call) => call.slice(0, 2))).toEqual([
    ["ada", 0],
    ["ada", "job"],
  ]);
  // Both clicks on cells bubbled to the row and turned its mark on and off again, so this third
  // click leaves it on.
  click(".ada");
  expect(page.querySelector(".ada")?.className).toBe("ada selected");
  click(".fixed");
  expect(page.querySelector(".fixed")?.className).toBe("fixed");
  // This row has no id and is known by its place, 1, as the null before the rows is not counted.
  // Being not selectable keeps the mark away, but not the call.
  expect(onRow.mock.lastCall?.[0]).toBe(1);
  click(".name");
  // The head numbers its rows too: the second one is 1, and it tells of clicks on cells although
  // it cannot be selected.
  expect(onHead.mock.lastCall?.slice(0, 2)).toEqual([1, "name"]);
});

test("a column sorts its table by keyboard too, and says how", () => {
  const sort = vi.fn();
  draw(
    <table>
      <thead>
        <tr>
          <TableHeaderColumn
            tagName="th"
            columnId="name"
            sortBy={[{ field: "name", order: 1 }]}
            onClick={sort}
          />
        </tr>
      </thead>
    </table>,
  );
  const head = page.querySelector("th");
  // React listens at its root, so the event has to bubble to reach the handler. The column has
  // that handler only as a th with both sortBy and onClick.
  head?.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true }));
  expect(sort.mock.lastCall?.[0]).toBe("name");
  expect([head?.tabIndex, head?.getAttribute("aria-sort")]).toEqual([0, "ascending"]);
});

/** What the list inside a composer was given last. */
function follow<Given extends object>() {
  const seen: Given[] = [];
  // The void matters: without it the view would return the new length of the list, and React would
  // draw that number.
  const View = (props: Given) => void seen.push(props);
  const last = (): Given => {
    const props = seen.at(-1);
    if (!props) throw new Error("The list was not drawn");
    return props;
  };
  return { View, last, seen };
}

test("the present order turns, another field comes before it, and clearing goes back to the beginning", () => {
  type Sorts = readonly Readonly<{ field: string; order?: unknown }>[];
  type List = Readonly<{ sortBy: Sorts; onSort: (sorts: Sorts) => void; onClearSort: () => void }>;
  const { View, last } = follow<List>();
  const usual = [{ field: "name", order: 1 }] as const;
  const List = sortableTable({ defaultSortBy: usual })(View);
  const onSort = vi.fn();
  draw(<List onSort={onSort} />);
  const sort = (...sorts: Sorts) => {
    settle(() => last().onSort(sorts));
    return last().sortBy.map(({ field, order }) => `${field} ${String(order)}`);
  };
  // No order is given, so the present 1 of the same field turns to -1.
  expect(sort({ field: "name" })).toEqual(["name -1"]);
  expect(sort({ field: "job" })).toEqual(["job -1", "name -1"]);
  // The given order is taken instead of turning the present one. The field moves to the front and
  // is not listed twice.
  expect(sort({ field: "name", order: "1" })).toEqual(["name 1", "job -1"]);
  settle(() => last().onClearSort());
  expect(last().sortBy).toEqual(usual);
  // The three sorts were told to the parent; clearing was not told through onSort.
  expect(onSort).toHaveBeenCalledTimes(3);
});

test("of a burst of searches the last one is asked for, without what was emptied", () => {
  vi.useFakeTimers();
  type List = Readonly<{
    onSearchByFields: (terms?: readonly Readonly<{ field: string; value?: unknown }>[]) => void;
  }>;
  const { View, last } = follow<List>();
  const List = searchableTable()(View);
  const onSearchByFields = vi.fn();
  const usual = [{ field: "name", value: "usual" }];
  draw(<List onSearchByFields={onSearchByFields} getDefaults={() => ({ searchBy: usual })} />);
  // Each search comes 200 ms after the one before and starts the wait anew. Nothing may be asked
  // for 200 ms after the last, but it must be by 300 ms; the later search without terms narrows
  // this to 250 ms.
  for (const value of ["a", "ad", "ada"]) {
    last().onSearchByFields([
      { field: "name", value },
      { field: "job", value: "" },
    ]);
    vi.advanceTimersByTime(200);
  }
  expect(onSearchByFields).not.toHaveBeenCalled();
  settle(() => vi.advanceTimersByTime(100));
  // The job has an empty value and is left out.
  expect(onSearchByFields).toHaveBeenCalledExactlyOnceWith([{ field: "name", value: "ada" }]);
  // Without terms the search goes back to what getDefaults gives.
  last().onSearchByFields();
  settle(() => vi.advanceTimersByTime(250));
  expect(onSearchByFields).toHaveBeenLastCalledWith(usual);
  vi.useRealTimers();
});

test("a removed row goes at once, earlier pages stay; selected rows are remembered", () => {
  type Row = Readonly<{ _id: string }>;
  type List = Readonly<{ data: readonly Row[]; onDestroyRows: (ids: readonly string[]) => void }>;
  const { View, last } = follow<List>();
  const List = destroyableTable()(View);
  const ids = () =>
    last()
      .data.map(({ _id }) => _id)
      .join("");
  draw(<List idField="_id" data={[{ _id: "a" }, { _id: "b" }]} />);
  draw(<List idField="_id" data={[{ _id: "c" }]} />);
  // The second drawing hands over only c, yet a and b stay, behind the new row.
  expect(ids()).toBe("cab");
  // The parent hands over no new data here, so the row is gone by the list's own doing.
  settle(() => last().onDestroyRows(["a"]));
  expect(ids()).toBe("cb");

  type Selecting = Readonly<{
    isRowSelected: (row: string) => boolean;
    onRowSelect: (rows: string[]) => void;
  }>;
  const selecting = follow<Selecting>();
  const Selectable = selectableTable()(selecting.View);
  draw(<Selectable selectedRows={["a"]} />);
  settle(() => selecting.last().onRowSelect(["b"]));
  // The new selection replaces the old one rather than adding to it, though the parent still says
  // a.
  expect(["a", "b"].map((row) => selecting.last().isRowSelected(row))).toEqual([false, true]);
});

test.each([true, false])(
  "a jump always ends with a skip, also to the same letter again (blocking: %s)",
  async (shouldBlock) => {
    const onSkip = vi.fn();
    const { View } = follow<object>();
    const List = quickSkippableTable({ shouldBlock })(View);
    const step = async (props: Readonly<{ beforeCount?: number; skipTo?: object }>) => {
      draw(<List filterCount={40} onSkip={onSkip} {...props} />);
      // Lets work that waits in a resolved promise run before the next drawing.
      await Promise.resolve();
    };
    // A new object for every jump with the same value, so that the same letter can be asked for
    // again.
    const letter = () => ({ value: "M" });
    await step({});
    // Each round draws the same jump and count twice, and must skip once. The last count equals
    // the filterCount of 40, and that jump ends at 0 instead of 40.
    for (const beforeCount of [12, 12, 40]) {
      const skipTo = letter();
      await step({ skipTo });
      await step({ skipTo, beforeCount });
      await step({ skipTo, beforeCount });
      await step({});
    }
    expect(onSkip.mock.calls).toEqual([[12], [12], [0]]);
  },
);

test("an agenda that goes on opens at the present time, unless its reader comes back to their place", () => {
  const day = (hours: number) => new Date(Date.now() + hours * 3_600_000);
  // Started five hours ago and ends in five, so the present lies within it; the other calendar
  // ended 40 hours ago.
  const running = { publicMeetingsDaysInTimeZone: [{ startsAt: day(-5), endsAt: day(5) }] };
  const over = { publicMeetingsDaysInTimeZone: [{ startsAt: day(-50), endsAt: day(-40) }] };
  const routing = (hash: string) => ({
    locationBeforeTransitions: {
      pathname: "/",
      search: "",
      hash,
      query: {},
      key: "",
      state: null,
      action: "POP",
    },
  });
  const open = (props: object) => {
    const onQuickSkip = vi.fn();
    const { View, seen } = follow<object>();
    const List = currentTimeSkippable()(View);
    draw(<List onQuickSkip={onQuickSkip} {...props} />);
    return { List, onQuickSkip, seen };
  };
  for (const props of [
    { calendar: over },
    { calendar: running, agendaView: "calendar" },
    { calendar: running, routing: routing("#/?scroll=x") },
  ]) {
    const { onQuickSkip, seen } = open(props);
    // No jump is made in these cases, and the list is drawn once, at once.
    expect([onQuickSkip.mock.calls.length, seen.length]).toEqual([0, 1]);
  }
  // Nobody has to hand over the page's own address.
  window.history.replaceState(null, "", "#/?scroll=x");
  expect(open({ calendar: running }).onQuickSkip).not.toHaveBeenCalled();
  // Takes the kept place out of the address, or the next list would not jump either.
  window.history.replaceState(null, "", "#/");
  const { List, onQuickSkip, seen } = open({ calendar: running, agendaView: "tiles" });
  expect(onQuickSkip).toHaveBeenCalledExactlyOnceWith({
    value: expect.any(Date),
    condition: "gte",
    field: "_endsAt",
  });
  draw(<List calendar={running} skipTo={{}} agendaView="tiles" />);
  // From the opening until a skip is known the list is not drawn at all, not even once.
  expect(seen).toHaveLength(0);
  // Before the first meeting has ended there is nothing to skip.
  draw(<List calendar={running} skip={0} agendaView="tiles" />);
  draw(<List calendar={running} skip={0} agendaView="calendar" />);
  draw(<List calendar={running} skip={0} agendaView="tiles" />);
  // The list is at the present after the jump. Changing the view to the calendar ends that, and
  // going back to the tiles does not restore it.
  expect(seen).toMatchObject([{ isAtPresent: true }, { isAtPresent: false }, { isAtPresent: false }]);
});

test("an agenda opens at the present time of the server, whatever this device's clock shows", () => {
  // Two hours behind this device. The meeting below ends an hour after the server's time, so by
  // the device's clock it has been over for an hour.
  const server = Date.now() - 2 * 3_600_000;
  followClock(server);
  const startsAt = new Date(server - 3_600_000);
  const calendar = { publicMeetingsDaysInTimeZone: [{ startsAt, endsAt: new Date(server + 3_600_000) }] };
  const onQuickSkip = vi.fn<(target: Readonly<{ value: Date }>) => void>();
  const List = currentTimeSkippable()(() => null);
  draw(<List calendar={calendar} onQuickSkip={onQuickSkip} />);
  followClock(Date.now());
  // A value taken from the device's clock would be about 7,200,000 ms too late and fail here.
  expect(Number(onQuickSkip.mock.lastCall?.[0].value) - server).toBeLessThan(60_000);
});

test("a list stands under its letters, accents and signs included", () => {
  // Spaces in front and accents are dropped and capitals made small; a digit comes under the sign,
  // while a letter of another alphabet keeps its own heading.
  expect(["Évrard", "de Boer", " Åse", "42", "Ωmega"].map(initialOf)).toEqual(["e", "d", "a", "#", "ω"]);
});
