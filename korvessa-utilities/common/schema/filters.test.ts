import { expect, test } from "vitest";
import { filtersCommonSchema } from "korvessa-utilities/common/schema/filters";

const errorsOf = (term: object, comparatorOptional = true): string[] =>
  filtersCommonSchema({ comparatorOptional })
    .errors({ searchBy: [term] })
    .map(({ name, type }) => `${name}: ${type}`);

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
