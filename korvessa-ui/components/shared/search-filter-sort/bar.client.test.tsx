/*
 * Works the whole search bar in an emulated page: each test draws it, uses its controls, and reads
 * the lines' texts or the latest call of onSearch. That mock is shared and is cleared after each
 * test. The label sets are imported for their effect alone, because the lines look collections up
 * in a registry.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/labels/label-sets";
import { controlsOf } from "korvessa-ui/components/forms/testing";
import { SearchFilterSort } from "korvessa-ui/components/shared/search-filter-sort/search-filter-sort";
import type { SearchFilterSortProps } from "korvessa-ui/components/shared/search-filter-sort/search-filter-sort";
import { openPage, settle } from "korvessa-ui/testing";
import { IntlProvider } from "korvessa-vendor/react-intl";
import { afterEach, expect, test, vi } from "vitest";

openCache();
const { page, draw } = openPage(store);
const { write, click, find, leave } = controlsOf(page);
const onSearch = vi.fn<SearchFilterSortProps["onSearch"]>();
afterEach(() => onSearch.mockClear());

const ATTRIBUTES = [
  { name: "title", label: "Job title", isFilterable: true, isSortable: true, type: "String" },
  {
    name: "isNew",
    label: "First time",
    isFilterable: true,
    filterType: "Boolean",
    options: { trueLabel: "New" },
  },
  {
    name: "diet",
    label: "Diet",
    isFilterable: true,
    filterType: "List",
    options: [
      { label: "Vegan", value: "v" },
      { label: "Halal", value: "h" },
    ],
  },
  { name: "secret", label: "Secret", isAdminFilterable: true },
] as const;

/**
 * A new key makes React mount a fresh bar at each opening, so no filter or sort is carried over
 * from an earlier one.
 */
let key = 0;
const open = (props: Partial<SearchFilterSortProps> = {}): void =>
  draw(
    <IntlProvider locale="en" onError={() => {}}>
      <SearchFilterSort key={key++} attributes={ATTRIBUTES} showToggle onSearch={onSearch} {...props} />
    </IntlProvider>,
  );
/**
 * The name and the words of the filter run together here: "Job title" filtered by "Engineer" reads
 * "Job titleEngineer".
 */
const lines = () => [...page.querySelectorAll(".sfs_list > li")].map((line) => line.textContent);
const last = () => onSearch.mock.lastCall?.[0];
/**
 * Counted from one, so line(3) is the diet.
 */
const line = (number: number): string => `.sfs_list > li:nth-child(${number})`;

test("a text is searched for as it is typed, whatever else is chosen, until the list is reset", () => {
  open({ filterCount: 12, totalCount: 340 });
  write("#global-search-input", "ada");
  expect(last()?.filters).toEqual([
    { fieldKey: "searchAll", field: "searchAll", comparator: "$regex", value: "ada", disjunctive: false },
  ]);
  expect(page.querySelector(".global-search_preview[role=status]")?.textContent).toBe("12 of 340");
  click(".search-filter-sort_reset");
  expect(last()?.filters).toEqual([]);
});

test("filters are entered by their kind and told in words; members see theirs alone", () => {
  open();
  // Four attributes are given, but the one that only administrators may filter is missing.
  expect(lines()).toEqual(["Job title", "First time", "Diet"]);
  click(`${line(1)} .sfs_filter`);
  write(".sfs_filter-search-input", "Engineer");
  // Unlike the search over everything, the input of a single attribute does not report while it is
  // typed in, but when it is left.
  expect(onSearch).not.toHaveBeenCalled();
  leave(".sfs_filter-search-input");
  expect(last()?.filters).toMatchObject([{ field: "title", value: "Engineer", comparator: "$regex" }]);
  click(`${line(3)} .sfs_filter`);
  click("#button-v");
  // Choosing a label closes the filter, so it has to be opened again for the second one.
  click(`${line(3)} .sfs_filter`);
  click("#button-h");
  expect(lines()).toEqual(["Job titleEngineer", "First time", "DietVegan, Halal"]);
  // The half of the switch that is not pressed is the way of combining not yet in force; after the
  // click both filters are disjunctive.
  click('.sfs_combine-switch[aria-pressed="false"]');
  expect(last()?.filters.map(({ disjunctive }) => disjunctive)).toEqual([true, true]);
  // Choosing a chosen label again removes it; with both gone, the diet drops out of the search
  // entirely.
  click(`${line(3)} .sfs_filter`);
  click("#button-v");
  click(`${line(3)} .sfs_filter`);
  click("#button-h");
  expect(last()?.filters.map(({ field }) => field)).toEqual(["title"]);
});

test("an address has answered with texts; a click on the order turns it", () => {
  open({
    searchBy: [{ field: "isNew", fieldKey: "isNew", value: "true" }],
    defaultSorts: [{ field: "lastName", order: 1 }],
  });
  // The address gave the text "true", yet the line shows the label meant for the boolean.
  expect(lines()).toContain("First timeNew");
  click(`${line(1)} .sfs_direction`);
  click(`${line(1)} .sfs_direction`);
  // Two clicks leave the title in front in descending order, and the default sort stays behind it.
  expect(last()?.sorts).toEqual([
    { field: "title", order: -1 },
    { field: "lastName", order: 1 },
  ]);
  expect(find(`${line(1)} .sfs_direction`).getAttribute("aria-pressed")).toBe("true");
});

test("the phone's header opens the search, and it closes with its results", () => {
  open();
  click(".global-search_opener");
  expect(document.documentElement.className).toBe("global-m-show-search");
  click(".global-search_show-results");
  expect(document.documentElement.className).toBe("");
  settle(() => draw(null));
});
