/*
 * Checks the rules for search terms without rendering anything: how a new term joins the others,
 * how terms are marked as alternatives, which comparator an attribute gets, and whether a search
 * survives the way into an address and back. The expected arrays are ordered, so the order of
 * terms is tested along with their content.
 */
import { mapAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import {
  combineTerms,
  isCombinable,
  termFor,
  withTerm,
} from "korvessa-ui/components/shared/search-filter-sort/terms";
import { stringToObject } from "korvessa-utilities/common/url/query-string-helper";
import buildSearchQuery from "korvessa-utilities/common/url/search-param-builder";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { readSearchQuery } from "korvessa-utilities/common/url/search-param-reader";
import { expect, test } from "vitest";

/**
 * Sets no comparator, so one that turns up in a result was added by the code under test.
 */
const term = (fieldKey: string, value: unknown, field = fieldKey): SearchTerm => ({ fieldKey, field, value });
const keys = (terms: readonly SearchTerm[]) =>
  terms.map(({ fieldKey, value }) => `${fieldKey}=${String(value)}`);

// The cases turn on what counts as blank: "" and undefined end the earlier term of their key,
// while false replaces it.
test.each([
  ["a new one comes first", [term("a", "1")], term("b", "2"), ["b=2", "a=1"]],
  ["a changed one too", [term("a", "1"), term("b", "2")], term("b", "3"), ["b=3", "a=1"]],
  ["an emptied one goes", [term("a", "1"), term("b", "2")], term("a", ""), ["b=2"]],
  ["so does a list without choices", [term("a", ["1"])], term("a", undefined), []],
  ["a no is an answer", [term("a", true)], term("a", false), ["a=false"]],
])("of the terms of a list %s", (_title, terms, next, expected) => {
  expect(keys(withTerm(terms, next))).toEqual(expected);
});

test("of several filters any is enough, but the text and what is fixed hold in any case", () => {
  const terms = [term("searchAll", "ada"), term("day", "1"), term("tags", ["x", "y"], "labelsIds")];
  const combine = (areCombined: boolean, hasSeveral = true) =>
    combineTerms(areCombined, terms, ["day"], () => hasSeveral).map(
      ({ fieldKey, disjunctive, comparator }) => [fieldKey, disjunctive, comparator],
    );
  // The tags come first because the alternatives are marked before the rest is appended. The text
  // and the fixed day follow in their old order, not disjunctive.
  expect(combine(false)).toEqual([
    ["tags", true, "$in"],
    ["searchAll", false, undefined],
    ["day", false, undefined],
  ]);
  // Combined terms keep their order, so the tags are last. They ask for "$all" only if a record
  // can have several.
  expect(combine(true).at(-1)).toEqual(["tags", false, "$all"]);
  // Nothing has two tracks.
  expect(combine(true, false).at(-1)).toEqual(["tags", false, "$in"]);
  // The two tags count as two alternatives, enough to combine. The first two terms alone leave
  // none, as the text and the fixed day are not counted.
  expect([isCombinable(terms, ["day"]), isCombinable(terms.slice(0, 2), ["day"])]).toEqual([true, false]);
});

test.each([
  [{ name: "title", key: "title", field: "title" }, "$regex"],
  [{ name: "title", key: "title", field: "title", comparator: "$ne" }, "$ne"],
  [{ name: "isNew", key: "isNew", field: "isNew", filterType: "Boolean" }, "$eq"],
  [{ name: "startsAt", key: "startsAt", field: "startsAt", filterType: "Date" }, "$gte"],
])("%j is compared by %s", (attribute, comparator) => {
  // A comparator of the attribute's own wins over the one for its type, as the "$ne" case shows.
  expect(termFor(attribute, "x")).toMatchObject({ comparator, field: attribute.name, value: "x" });
});

test("people are asked whether a field of dates has one, as no text is found there", () => {
  const arrival = mapAttribute({ name: "arrival", type: "Date" }, []);
  expect(termFor(arrival, true)).toMatchObject({ field: "arrival", comparator: "$gte", type: "Date" });
  expect(mapAttribute({ name: "title", type: "String" }, []).filterType).toBeUndefined();
});

test("a search comes back from the address as the same text, by which a list knows it", () => {
  const tags = { name: "tags", key: "tags", field: "labelsIds", filterType: "String" };
  // The list of tags gets "$all", while the single text "z" keeps the "$regex" of its type: both
  // kinds of value must survive the way back.
  const searchBy = combineTerms(true, [termFor(tags, ["x", "y"]), termFor(tags, "z")], [], () => true);
  const read = readSearchQuery(stringToObject(`#/?${buildSearchQuery({ searchBy })}`));
  // Compared as JSON, so the order of properties matters too, which `toEqual` would overlook.
  expect(JSON.stringify(read)).toBe(JSON.stringify({ searchBy }));
});
