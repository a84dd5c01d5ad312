/*
 * Draws the credit list in a page with the app's store, then checks the text of its cells and what
 * a click on a column head reports.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import CeuCreditModel from "korvessa-collections/models/meetings/ceu-credit";
import { CeuCreditList } from "korvessa-ui/components/ceu/list";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import { openPage, settle } from "korvessa-ui/testing";
import { expect, test, vi } from "vitest";

openCache();
const { page, draw } = openPage(store);

test("credits stand in rows, and a head sorts them by its column", () => {
  const onSort = vi.fn<TableHandlers["onSort"]>();
  const data = [
    { _id: "a", credits: 1.5, note: "Rain gardens" },
    { _id: "b", credits: 2, note: "Benches" },
  ].map((credit) => new CeuCreditModel(credit, { _name: "ceu-credits" }));
  draw(<CeuCreditList data={data} sortBy={[{ field: "credits", order: 1 }]} onSort={onSort} />);
  const rows = [...page.querySelectorAll("tr")].map(({ cells }) =>
    [...cells].map((cell) => cell.textContent.trim()),
  );
  // Neither credit has a createdAt, so the last cell is empty. The trim above has taken the
  // no-break space off the heads.
  expect(rows).toEqual([
    ["Credits", "Earned for", "On"],
    ["1.5", "Rain gardens", ""],
    ["2", "Benches", ""],
  ]);
  settle(() => page.querySelectorAll("th")[1]?.click());
  // The clicked column comes first, and the sort by credits that was there stays behind it.
  expect(onSort.mock.lastCall?.[0]).toMatchObject([{ field: "note" }, { field: "credits" }]);
});
