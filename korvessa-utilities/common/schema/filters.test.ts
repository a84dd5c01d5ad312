/*
 * Runs search terms and free selectors through the filter schema and the selector check, with
 * accepted and refused examples side by side. The first tests look at the exact error of a single
 * term, the later ones just at whether the whole input passes.
 */
import { expect, test } from "vitest";
import { isSafeSelector } from "korvessa-utilities/common/schema/conditions";
import { filtersCommonSchema } from "korvessa-utilities/common/schema/filters";

/**
 * Wraps one term in a list, so error names start with "searchBy.0".
 */
const errorsOf = (term: object, comparatorOptional = true): string[] =>
  filtersCommonSchema({ comparatorOptional })
    .errors({ searchBy: [term] })
    .map(({ name, type }) => `${name}: ${type}`);

// The last term has an empty comparator and no value: both may be missing.
test.each([
  [{ field: "membership.externalId", value: "a", comparator: "$eq" }],
  [{ field: "labelsIds", value: ["a", "b"], comparator: "$in" }],
  [{ field: "startsAt", value: new Date(), comparator: "$gte", disjunctive: true }],
  [
    {
      field: "emails",
      value: "a",
      elemMatch: { valueKey: "address", elemFilters: [{ verified: { $eq: true } }] },
    },
  ],
  [{ field: "name", comparator: "" }],
])("accepts %j", (term) => expect(errorsOf(term)).toEqual([]));

// Each term must give exactly one error. In "a.$or" the second segment is at fault, since a path
// is checked piece by piece. Searching everywhere excuses a missing comparator, but not an unknown
// one.
test.each([
  [{ field: "$where", value: "sleep(1)" }, "searchBy.0.field: invalid"],
  [{ field: "a.$or", value: "x" }, "searchBy.0.field: invalid"],
  [{ field: "name", comparator: "$where" }, "searchBy.0.comparator: invalid"],
  [{ field: "searchAll", comparator: "$where" }, "searchBy.0.comparator: invalid"],
  [
    { field: "a", elemMatch: { valueKey: "$where", elemFilters: [] } },
    "searchBy.0.elemMatch.valueKey: invalid",
  ],
  [
    { field: "a", elemMatch: { valueKey: "b", elemFilters: [{ c: { $function: 1 } }] } },
    "searchBy.0.elemMatch.elemFilters: invalid",
  ],
  [{ value: "a" }, "searchBy.0.field: required"],
])("refuses %j", (term, error) => expect(errorsOf(term)).toEqual([error]));

test("a saved filter names its comparators, except where it searches everywhere", () => {
  expect(errorsOf({ field: "name" }, false)).toEqual(["searchBy.0.comparator: required"]);
  expect(errorsOf({ field: "searchAll" }, false)).toEqual([]);
});

/**
 * `$regex` is not among the known operators, so this is refused wherever it stands.
 */
const pattern = { $regex: "(a+)+$" };
const inElement = (...elemFilters: unknown[]) => ({
  searchBy: [{ field: "emails", value: "a", elemMatch: { valueKey: "address", elemFilters } }],
});
/**
 * One more than `MOST_CONDITIONS`, which is 50.
 */
const many = (entry: object) => Array.from({ length: 51 }, () => entry);

// The long text exceeds the limit of 1000 characters, and the long path has 20,001 where 300 are
// allowed. `$in` with "work" fails because its operand must be a list.
test.each([
  ["a flag and conditions", inElement("verified", { kind: { $in: ["work"] }, at: null }), true],
  ["a pattern", inElement({ address: pattern }), false],
  ["a pattern among alternatives", inElement({ $or: [{ address: pattern }] }), false],
  ["an operand that does not fit", inElement({ kind: { $in: "work" } }), false],
  ["more conditions than a list has", { searchBy: many({ field: "name", value: "a" }) }, false],
  ["a text of a megabyte", { searchBy: [{ field: "name", value: "a".repeat(1_000_000) }] }, false],
  ["a path without end", { searchBy: [{ field: "a.".repeat(10_000) + "a", value: "a" }] }, false],
])("%s in search terms", (_name, terms, isAccepted) => {
  expect(filtersCommonSchema().accepts(terms)).toBe(isAccepted);
});

// In the last case `$and` holds a single part, yet the 51 conditions nested in its `$or` are added
// up and exceed the limit.
test.each([
  [{ $or: [{ name: "a" }, { "emails.address": { $ne: null } }] }, true],
  [{ $or: [{ name: pattern }] }, false],
  [{ $where: "1" }, false],
  [{ $and: [{ $or: many({ name: "a" }) }] }, false],
])("a free selector %j is safe: %j", (selector, isSafe) => {
  expect(isSafeSelector(selector)).toBe(isSafe);
});
