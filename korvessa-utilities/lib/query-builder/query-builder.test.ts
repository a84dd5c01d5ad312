/*
 * Checks how terms become a selector and options. Builders made by giving return fixed fragments,
 * so merging, refusal and caching can be seen without a schema; other tests send real terms
 * through cleaning and validation. The last two cover lookups beside the builders: a query by its
 * filter type, and the search-all entry by its key.
 */
import { expect, test, vi } from "vitest";
import { MethodError } from "korvessa-platform/errors";
import { Integer, schema } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";
import {
  type ParamBuilder,
  combineParamBuilders,
  createParamBuilder,
  createQueryBuilder,
  paramBuilder,
} from "korvessa-utilities/lib/query-builder/query-builder";
import { queryFor } from "korvessa-utilities/lib/query-builder/query-set";
import { findSearchAllValue } from "korvessa-utilities/lib/query-builder/search-filter";

/**
 * Each call returns a new object, while false passes through as a refusal.
 */
const giving =
  (fragment: object | false): ParamBuilder =>
  () =>
    fragment && { ...fragment };

/**
 * One shared function, because toEqual compares functions by identity.
 */
const compare = () => 0;

// Lists are joined, so two $or with two and one alternatives become one with three. A later date
// replaces the earlier one, and an undefined value leaves type at 2.
test.each<[string, (object | false)[], object | false]>([
  ["nothing", [], {}],
  [
    "alternatives",
    [{ $or: [{ a: 1 }, { b: 1 }] }, { $or: [{ c: 1 }] }],
    { $or: [{ a: 1 }, { b: 1 }, { c: 1 }] },
  ],
  ["conditions", [{ $and: [{ a: 1 }] }, { $and: [{ b: 1 }] }], { $and: [{ a: 1 }, { b: 1 }] }],
  ["one field", [{ _id: { $in: ["a"] } }, { _id: { $nin: ["b"] } }], { _id: { $in: ["a"], $nin: ["b"] } }],
  ["a later value", [{ type: 1 }, { type: 2 }, { type: undefined }], { type: 2 }],
  [
    "a date and a function",
    [{ at: new Date(1) }, { at: new Date(2), sort: compare }],
    { at: new Date(2), sort: compare },
  ],
  ["a refusal", [{ a: 1 }, false], false],
])("merges %s", (_name, fragments, merged) => {
  expect(combineParamBuilders(...fragments.map(giving))({})).toEqual(merged);
});

test("names what is no builder, when its turn comes", () => {
  // Array.from fills the single place with undefined, which the type does not reveal.
  const holes: ParamBuilder[] = Array.from({ length: 1 });
  expect(() => combineParamBuilders(giving({}), ...holes)({})).toThrow("cannot be undefined");
  // The refusal returns before the hole is reached, so nothing is thrown.
  expect(combineParamBuilders(giving(false), ...holes)({})).toBe(false);
  expect(() => combineParamBuilders(...JSON.parse('["x"]'))({})).toThrow(MethodError);
});

test("a builder sees a cleaned copy of its own keys", () => {
  const read = paramBuilder(
    schema({ size: Integer, names: { type: Array, defaultValue: ["x"] }, "names.$": String }),
    (terms) => terms,
  );
  // Frozen, so that cleaning the caller's object instead of a copy would throw. In the copy "5"
  // becomes 5, " a " is trimmed and put in a list, and the two undeclared keys are gone.
  const terms = Object.freeze({ size: "5", names: " a ", other: 1, constructor: 1 });
  expect(read(terms)).toEqual({ size: 5, names: ["a"] });
  expect(read({ size: 1 })).toEqual({ size: 1, names: ["x"] });
  expect(read({ size: "five" })).toBe(false);
  const at = moment();
  expect(createParamBuilder()({ at, list: [{ at }] })).toEqual({
    at: at.toDate(),
    list: [{ at: at.toDate() }],
  });
});

test("developers hear why terms are refused", async () => {
  // The settings must stand before the import: resetModules makes the modules load again, and they
  // do so under these settings.
  globalThis.korvessaSettings = { public: { environment: "development" } };
  vi.resetModules();
  const core = await import("korvessa-utilities/lib/query-builder/query-builder");
  globalThis.korvessaSettings = undefined;
  const read = core.paramBuilder(schema({ size: Integer }), (terms) => terms);
  // The message spans several lines, which the s flag lets the dots cross.
  expect(() => read({ size: "big" })).toThrow(
    /^Query builder validation failed: .*"size".*Terms: {"size":"big"}/s,
  );
});

test("equal terms are answered once; what a caller adds stays with them", () => {
  const select = vi.fn(giving({ a: 1 }));
  const query = createQueryBuilder(select, giving({ skip: 0 }), { shouldCache: ({ now }) => !now });
  const first = query({ id: "a", at: new Date(5) });
  // The limit goes into the caller's copy of the options, so the second answer must still be just
  // skip 0.
  if (first) Object.assign(first[1], { limit: 1 });
  // Key order does not matter, and two dates of the same instant count as equal.
  expect(query({ at: new Date(5), id: "a" })).toEqual([{ a: 1 }, { skip: 0 }]);
  expect(select).toHaveBeenCalledTimes(1);
  query({ now: true });
  query({ now: true });
  // One call from before plus two with now, which are not kept: three.
  expect(select).toHaveBeenCalledTimes(3);
  // Equal terms in another query builder get that builder's own answer.
  expect(createQueryBuilder(giving({ b: 1 }))({ id: "a", at: new Date(5) })).toEqual([{ b: 1 }, {}]);
});

test("refused terms reach neither the options nor the cache", () => {
  const options = vi.fn(giving({}));
  const select = vi.fn(giving(false));
  const query = createQueryBuilder(select, options);
  expect([query({}), query({})]).toEqual([false, false]);
  // A refusal returns before anything is stored, so the same terms are worked out twice.
  expect(select).toHaveBeenCalledTimes(2);
  expect(options).not.toHaveBeenCalled();
});

test("a filter type names a query of the set, and nothing else", () => {
  const byPeopleIds = createQueryBuilder(giving({}));
  // The first letter is raised and "by" put before it: "peopleIds" finds byPeopleIds.
  expect(queryFor({ byPeopleIds }, "peopleIds")).toBe(byPeopleIds);
  expect(() => queryFor({ byPeopleIds }, "people")).toThrow('no query "people"');
});

test("the text that is searched for everywhere stands under its key, whatever its field", () => {
  const searchBy = [
    { fieldKey: "name", value: "a" },
    { field: "name", fieldKey: "searchAll", value: "b" },
  ];
  expect([findSearchAllValue(searchBy), findSearchAllValue([]), findSearchAllValue()]).toEqual([
    "b",
    undefined,
    undefined,
  ]);
});
