/*
 * Checks the state kept in an address: reading and writing it, changing single parameters, and
 * removing one from a location. Expected texts are compared exactly, so stray separators count.
 */
import { expect, test } from "vitest";
import {
  normalizeValue,
  objectToString,
  removeFieldFromLocation,
  stringToObject,
  updateQuery,
} from "korvessa-utilities/common/url/query-string-helper";

test("reads back what it has written, from a hash or the router's state", () => {
  const values = { a: ["x", "y & z"], b: "1" };
  const hash = `#/?${objectToString(values)}`;
  expect(stringToObject(hash)).toEqual(values);
  // "c" is asked for but not in the hash, so it is absent from the result, not undefined.
  expect(stringToObject({ locationBeforeTransitions: { hash } }, ["b", "c"])).toEqual({ b: "1" });
  expect([stringToObject(undefined), stringToObject({}), stringToObject("")]).toEqual([{}, {}, {}]);
});

// An empty list removes the parameter because Number([]) is 0. With null, the first place stays
// empty before the bare name, hence "?&page". Names are compared whole, so "pages" and "mypage"
// are left alone.
test.each([
  ["#/?page=2", { page: 3 }, "#/?page=3"],
  ["#/?page=2", { page: 0 }, "#/?"],
  ["#/?page=2", { page: null }, "#/?&page"],
  ["#/?page=2", { page: undefined }, "#/?page=2"],
  ["#/?pages=2&mypage=1&page=5", { page: [] }, "#/?pages=2&mypage=1"],
  ["#/?homepage=1", { page: 3 }, "#/?homepage=1&page=3"],
  ["", { page: 3, labels: ["a", "b"] }, "?page=3&labels=a,b"],
  ["#/", { page: 3 }, "#/?page=3"],
])("%j with %j becomes %j", (hash, values, updated) => {
  expect(updateQuery(hash, values)).toBe(updated);
});

// Removing the first parameter leaves "&b=2&c=3", whose first "&" then becomes "?". The query
// behind the hash keeps its own "?", and "ab" is not taken for "a".
test.each([
  ["/people?a=1&b=2&c=3", "a", "/people?b=2&c=3"],
  ["/people?a=1&b=2&c=3", "b", "/people?a=1&c=3"],
  ["/people?a=1#/?page=2", "a", "/people#/?page=2"],
  ["/people?ab=1", "a", "/people?ab=1"],
])("%j without %j is %j", (location, field, rest) => {
  expect(removeFieldFromLocation(location, field)).toBe(rest);
});

// A comma parts a text only where the type says "array"; otherwise it belongs to the value.
test("texts of the address become values again", () => {
  expect([
    normalizeValue("true"),
    normalizeValue("false"),
    normalizeValue("a,b", "array"),
    normalizeValue("a,b"),
  ]).toEqual([true, false, ["a", "b"], "a,b"]);
});
