/*
 * Checks buildSearchQuery by parsing its text back with the same "index" array format, so the
 * expectations compare lists and not raw query text.
 */
import { expect, test } from "vitest";
import buildSearchQuery from "korvessa-utilities/common/url/search-param-builder";
import { parse } from "korvessa-vendor/query-string";

const read = (query: string): unknown => parse(query, { arrayFormat: "index" });

test("keeps the parts of each search term at the same place of every list", () => {
  const query = buildSearchQuery({
    searchBy: [
      { field: "labelsIds", fieldKey: "Tracks & more", value: ["a", "b"], comparator: "$in" },
      { field: "startsAt", value: new Date(0), comparator: "$gte", disjunctive: true, type: "Date" },
    ],
    sortBy: [{ field: "name", order: -1 }],
    limit: 20,
    skip: 0,
  });
  // The builder turns a skip of 0 into undefined, so no skip key comes back. The list of values
  // returns as the one text "a,b", which the "array" at the same place in searchByEncoding marks
  // as a list.
  expect(read(query)).toEqual({
    searchByComparators: ["$in", "$gte"],
    searchByDisjunctives: [null, "true"],
    searchByEncoding: ["array", null],
    searchByFieldKeys: ["Tracks & more", null],
    searchByFields: ["labelsIds", "startsAt"],
    searchBySpecial: [null, null],
    searchByValues: ["a,b", "1970-01-01T00:00:00.000Z"],
    searchByTypes: [null, "Date"],
    sortByFields: ["name"],
    sortByOrders: ["-1"],
    limit: "20",
  });
});

test("a search for nothing has no query", () => expect(buildSearchQuery({})).toBe(""));
