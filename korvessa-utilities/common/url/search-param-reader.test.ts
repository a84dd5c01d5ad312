/*
 * Sends terms through buildSearchQuery, places the query behind "#/?" as in an address, and reads
 * it back with stringToObject and readSearchQuery.
 */
import { stringToObject } from "korvessa-utilities/common/url/query-string-helper";
import buildSearchQuery from "korvessa-utilities/common/url/search-param-builder";
import { readSearchQuery } from "korvessa-utilities/common/url/search-param-reader";
import { expect, test } from "vitest";

test("a list opens as its address was written", () => {
  const terms = {
    searchBy: [
      { field: "labelsIds", fieldKey: "tags", value: ["a", "b"], comparator: "$all", disjunctive: false },
      { field: "isNew", fieldKey: "isNew", value: true, comparator: "$eq", type: "Boolean" },
      { field: "searchAll", fieldKey: "searchAll", value: "Ada & Grace" },
    ],
    sortBy: [{ field: "lastName", order: -1 }],
  } as const;
  // toEqual passes over keys that are undefined, such as the comparator and type that the reader
  // sets for the third term.
  expect(readSearchQuery(stringToObject(`#/?${buildSearchQuery(terms)}`))).toEqual(terms);
});

test("what is no field and no comparator is passed over", () => {
  // Two fields hold a "$" and one comparator is an operator outside the list, so only the last
  // term may come back.
  const searchBy = [
    { field: "$where", value: "1" },
    { field: "a.$b", value: "1" },
    { field: "name", value: "1", comparator: "$function" },
    { field: "name", value: "1", comparator: "$eq" },
  ];
  expect(readSearchQuery(stringToObject(`#/?${buildSearchQuery({ searchBy })}`)).searchBy).toHaveLength(1);
});
