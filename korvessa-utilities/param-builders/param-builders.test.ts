/*
 * Checks the builders for searches, ranges, ready selectors and sorting by their effect. Filters
 * are built from terms and matched in memory against a single sample record, so the tests do not
 * depend on the shape of a selector. Sort orders are compared directly, and the browser's
 * comparison is tried on a small list.
 */
import { expect, test } from "vitest";
import { matches } from "korvessa-platform/documents/selector";
import type { ParamBuilder, Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByOptionalAccountIdBuilder } from "korvessa-utilities/param-builders/find-by-optional-account-id-builder";
import { findBySelectionBuilder } from "korvessa-utilities/param-builders/find-by-selection";
import { findByWithFilters } from "korvessa-utilities/param-builders/find-by-with-filters-builder";
import { findWithinRangeBuilder } from "korvessa-utilities/param-builders/find-within-range-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";
import { createClientSort, sortBuilder } from "korvessa-utilities/param-builders/sort-builder";
import moment from "korvessa-utilities/common/dates";

/**
 * Months count from 0 in `Date.UTC`, so `at(2)` is midnight UTC on 2 May 2031.
 */
const at = (day: number): Date => new Date(Date.UTC(2031, 4, day));

/**
 * The brackets, the number kept as text in `room` and the two e-mail entries serve particular rows
 * below; `isVegan` and `checkedInAt` are missing on purpose, to test absent fields.
 */
const ada = {
  name: "Ada (Countess)",
  labelsIds: ["press", "speaker"],
  points: 7,
  room: "12",
  isActive: true,
  firstSignedInAt: at(2),
  emails: [{ address: "old@x.org" }, { address: "ada@x.org", verified: true, kind: "work" }],
};

/**
 * Undefined means that the builder refused the terms and gave no selector; false means that a
 * selector was built but does not fit the record. The tables rely on this difference.
 */
const find = (builder: ParamBuilder, terms: Terms): boolean | undefined => {
  const selector = builder(terms);
  return selector ? matches(selector, ada) : undefined;
};

// Texts match whatever their case and accents unless `sensitive` is set, brackets are literal, and
// `interior: false` ties the match to the start. Several words may come in any order, but must all
// occur. Blank or null values set no condition. False fits a missing flag, and with a date
// comparison it asks for a missing date. Under `elemMatch` the value and its filters must fit the
// same element, so "old@" fails although another address is of kind "work".
test.each([
  [{ field: "name", value: "(CÒUNT", comparator: "$regex" }, true],
  [{ field: "name", value: "(COUNT", comparator: "$regex", sensitive: true }, false],
  [{ field: "name", value: "count", comparator: "$regex", interior: false }, false],
  [{ field: "name", value: "áda", comparator: "$regex", interior: false }, true],
  [{ field: "name", value: "  ", comparator: "$regex" }, true],
  [{ field: "labelsIds", value: "press", comparator: "$eq" }, true],
  [{ field: "labelsIds", value: ["press", "guest"], comparator: "$eq" }, true],
  [{ field: "labelsIds", value: ["press", "guest"], comparator: "$all" }, false],
  [{ field: "labelsIds", value: ["press"], comparator: "$ne" }, false],
  [{ field: "labelsIds", value: "guest", comparator: "$in" }, false],
  [{ field: "points", value: "7", type: "Number" }, true],
  // Forms without a type of their own ask with texts, whatever the field holds.
  [{ field: "points", value: "7", type: "String", comparator: "$eq" }, true],
  [{ field: "points", value: "7", type: "String", comparator: "$ne" }, false],
  [{ field: "points", value: " 7 ", type: "String", comparator: "$regex" }, true],
  [{ field: "points", value: "8", type: "String", comparator: "$regex" }, false],
  [{ field: "room", value: 12, type: "Number", comparator: "$eq" }, true],
  [{ field: "isActive", value: "false", type: "Boolean", comparator: "$eq" }, false],
  [{ field: "isVegan", value: "false", type: "Boolean", comparator: "$eq" }, true],
  [{ field: "isVegan", value: true, comparator: "$eq" }, false],
  [{ field: "name", value: "countess,  ada", comparator: "$regex" }, true],
  [{ field: "name", value: "ada king", comparator: "$regex" }, false],
  [{ field: "firstSignedInAt", value: at(1).toISOString(), type: "Date", comparator: "$gt" }, true],
  [{ field: "firstSignedInAt", value: false, comparator: "$gte" }, false],
  [{ field: "checkedInAt", value: false, comparator: "$gte" }, true],
  [{ field: "labelsIds", value: null, comparator: "$eq" }, true],
  [
    {
      field: "emails",
      value: "ada@",
      comparator: "$regex",
      elemMatch: { valueKey: "address", elemFilters: ["verified"] },
    },
    true,
  ],
  [
    {
      field: "emails",
      value: "old@",
      comparator: "$regex",
      elemMatch: { valueKey: "address", elemFilters: [{ kind: "work" }] },
    },
    false,
  ],
  [{ field: "name", value: "x", comparator: "$where" }, undefined],
])("a filter %j keeps the record: %s", (entry, isKept) => {
  expect(find(searchByFieldBuilder, { searchBy: [entry] })).toBe(isKept);
});

test("all plain entries and one of the alternatives must fit", () => {
  // Makes an equality entry that is a plain condition by default and an alternative when the last
  // argument is true.
  const entry = (field: string, value: unknown, disjunctive = false) => ({
    field,
    value,
    comparator: "$eq",
    disjunctive,
  });
  const finds = (...searchBy: object[]) => find(searchByFieldBuilder, { searchBy });
  // The points fit, the first alternative fails and the name fits, so the record stays.
  expect(finds(entry("points", 7), entry("isActive", false, true), entry("name", ada.name, true))).toBe(true);
  // A fitting alternative does not make up for a plain entry that fails.
  expect(finds(entry("points", 8), entry("isActive", true, true))).toBe(false);
  // The plain entry fits, but the sole alternative does not, so the record is dropped.
  expect(finds(entry("points", 7), entry("isActive", false, true))).toBe(false);
});

// A moment serves as a bound like a date. In the second row the empty `lt` is ignored and `gt` is
// strict, so the record's own instant fails. Of the two alternatives the points fit, as 7 is above
// 5. An operator in place of a bound makes the builder refuse the terms.
test.each([
  [[{ field: "firstSignedInAt", gte: moment(at(2)), lt: at(3) }], true],
  [[{ field: "firstSignedInAt", gt: at(2), lt: "" }], false],
  [[{ field: "firstSignedInAt" }], true],
  [
    [
      { field: "firstSignedInAt", lt: at(1), disjunctive: true },
      { field: "points", gt: 5, disjunctive: true },
    ],
    true,
  ],
  [[{ field: "points", gt: { $where: "1" } }], undefined],
])("ranges %j keep the record: %s", (findWithinRange, isKept) => {
  expect(find(findWithinRangeBuilder, { findWithinRange })).toBe(isKept);
});

// An ordinary selector may use `$or`. A pattern with nested repetition or an operator that runs
// code is refused as a whole, even deep inside `$and`.
test.each([
  [{ points: { $gt: 5 }, $or: [{ name: "x" }, { isActive: true }] }, true],
  [{ name: { $regex: "(a+)+$" } }, undefined],
  [{ $and: [{ $where: "while (true);" }] }, undefined],
  [{ points: { $function: {} } }, undefined],
])("a ready selector %j keeps the record: %s", (filters, isKept) => {
  expect(find(findByWithFilters, { filters })).toBe(isKept);
});

// A missing scope throws instead of giving false, so a caller cannot take it for an empty result.
test("searches without their scope are errors", () => {
  expect(() => findBySelectionBuilder()({ mode: "total" })).toThrow("Find by selection without scope.");
  expect(() => findByOptionalAccountIdBuilder({})).toThrow("The accountId is required");
});

const [name, startsAt] = [
  { field: "name", order: 1 },
  { field: "startsAt", order: -1 },
];

test("the first entry of a field decides the order", () => {
  const sort = (settings: Parameters<typeof sortBuilder>[0], terms: Terms) => sortBuilder(settings)(terms);
  // Without settings the latest update comes first.
  expect(sort(undefined, {})).toEqual({ sort: { updatedAt: -1 } });
  // The terms' own order replaces `defaults`, and its entry for `name` comes before the static
  // one, which is therefore ignored. The text "-1" becomes the number -1.
  expect(
    sort(
      { defaults: [{ field: "startsAt", order: 1 }], staticDefaults: [{ field: "name", order: 1 }] },
      { sortBy: [{ field: "name", order: "-1" }] },
    ),
  ).toEqual({ sort: { name: -1 } });
  // Empty settings switch off the default by `updatedAt`; with nothing left to sort by, the
  // builder answers false.
  expect(sort({}, {})).toBe(false);
  // Static entries come after the chosen ones and so settle ties among them.
  expect(sort({}, { sortBy: [name], staticSortBy: [startsAt] })).toEqual({ sort: { name: 1, startsAt: -1 } });
  // An operator is not accepted as a field name; the builder refuses and does not fall back to its
  // default.
  expect(sort(undefined, { sortBy: [{ field: "$where", order: 1 }] })).toBe(false);
});

test("the browser's comparison is one for equal orders, and names what it cannot sort by", () => {
  // `toBe` asks for the very same function, so an order split over two lists must share its
  // comparison with the joined one.
  expect(createClientSort([name], [startsAt])).toBe(createClientSort([name, startsAt]));
  const records = [{ name: "b" }, { name: "B", isPinned: true }, { name: "a" }];
  // The pinned record comes first because of the descending flag; the other two lack the flag, tie
  // on it and are ordered by name, "a" before "b".
  expect(records.toSorted(createClientSort([{ field: "isPinned", order: -1 }, name]))).toEqual([
    records[1],
    records[2],
    records[0],
  ]);
  // Unlike the query's builder, the browser's comparison throws on an entry that it cannot use,
  // already when it is created.
  expect(() => createClientSort([{ field: 5, order: 1 }])).toThrow("text fields only");
  expect(() => createClientSort([{ field: "name", order: "up" }])).toThrow("numeric order only");
});
