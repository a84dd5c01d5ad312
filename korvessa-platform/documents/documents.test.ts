/*
 * Runs the compiled selectors, sorts, modifiers and choices of fields against tables of cases. The
 * find and update tests chain them as a query would: a selector picks documents, a sort orders
 * them, and the positions a match reports go on to the modifier. Further tests pin down refusals,
 * the order of sort keys and matching without regard to case.
 */
import {
  documents,
  findCases,
  refusedModifiers,
  refusedSelectors,
  updateCases,
  upsertCases,
} from "korvessa-platform/documents/testing/cases";
import { chooseFields } from "korvessa-platform/documents/fields";
import { documentForUpsert, modify } from "korvessa-platform/documents/modifier";
import { compileSelector, matches } from "korvessa-platform/documents/selector";
import { compileSort, sortKey } from "korvessa-platform/documents/sort";
import type { FieldChoice } from "korvessa-platform/documents/types";
import { clone } from "korvessa-platform/ejson";
import { expect, test } from "vitest";

test.each(findCases)("find: %s", (_, { selector, sort, skip = 0, limit }, expected) => {
  const matches = compileSelector(selector);
  const found = documents.filter((document) => matches(document).matches);
  // The filter made a new array, so sorting in place leaves the shared `documents` in their order.
  if (sort) found.sort(typeof sort === "function" ? sort : compileSort(sort));
  // A limit of 0 counts as no limit. With skip 1 and limit 2 the page is slice(1, 3).
  const page = found.slice(skip, limit ? skip + limit : undefined);
  expect(page.map(({ _id }) => _id)).toEqual(expected);
});

test.each(updateCases)("update: $name", ({ before, selector = {}, modifier, options, after }) => {
  const document = { _id: "one", ...before };
  const original = clone(document);
  // The positions tell `modify` which element a "$" in the modifier's path stands for.
  const { matches, positions } = compileSelector(selector)(document);
  const changed = matches ? modify(document, modifier, { ...options, positions }) : document;
  expect(changed).toEqual({ _id: "one", ...after });
  expect(document).toEqual(original);
});

test("an upsert starts from what the selector says", () => {
  for (const [selector, modifier, inserted] of upsertCases) {
    // A new id is random, so it is taken off and checked by its shape alone.
    const { _id, ...fields } = documentForUpsert(selector, modifier);
    expect(fields).toEqual(inserted);
    expect(_id).toMatch(/^\w{17}$/);
  }
  expect(documentForUpsert({ _id: "one" }, {})).toEqual({ _id: "one" });
});

test("what is unknown, unsafe or contradictory is refused by name", () => {
  for (const [selector, named] of refusedSelectors) expect(() => compileSelector(selector)).toThrow(named);
  // These are applied rather than just compiled, since some refusals depend on what stands at the
  // path: here a list in `a` and a number in `b`.
  for (const [modifier, named] of refusedModifiers)
    expect(() => modify({ _id: "one", a: [1], b: 1 }, modifier)).toThrow(named);
});

// Named fields drop list elements without fields, so 5 goes and `{ g: 2 }` becomes `{}`; fields
// left out keep the 5. Naming both `b` and `b.c` keeps `b` whole.
test.each<[FieldChoice, object]>([
  [
    { a: 1, "b.c": 1, "d.e": 1, "x.y": 1 },
    { _id: "one", a: 1, b: { c: 2 }, d: [{ e: 1 }, {}] },
  ],
  [
    { a: 0, "b.c": false, "d.e": 0 },
    { _id: "one", b: { f: 3 }, d: [{ g: 1 }, { g: 2 }, 5] },
  ],
  [
    { b: 1, "b.c": 1 },
    { _id: "one", b: { c: 2, f: 3 } },
  ],
  [{ _id: 1 }, { _id: "one" }],
  [{}, { _id: "one", a: 1, b: { c: 2, f: 3 }, d: [{ e: 1, g: 1 }, { g: 2 }, 5] }],
])("the fields %j", (fields, chosen) => {
  const document = { _id: "one", a: 1, b: { c: 2, f: 3 }, d: [{ e: 1, g: 1 }, { g: 2 }, 5] };
  expect(chooseFields(document, fields)).toEqual(chosen);
});

test("texts sort the same by UTF-16 units and by code points", () => {
  const texts = [
    "a",
    "A",
    "ä",
    "Ab",
    "a b",
    "a\u0301b",
    "Z",
    "z\ud83d\ude00",
    "z\ufb01",
    "z\uff5a",
    "z\ud835\udc9b",
    "z\ud800",
    "",
    " ",
  ];
  // The default sort compares UTF-16 units, the bytes below follow code points. For raw texts they
  // differ: U+1F600 starts with the unit d83d, below fb01, though its code point is higher.
  const keys = texts.map(sortKey).toSorted();
  const byBytes = keys.toSorted((one, other) => Buffer.compare(Buffer.from(one), Buffer.from(other)));
  expect(keys).toEqual(byBytes);
  // Different texts need different keys, or they would tie.
  expect(new Set(keys).size).toBe(texts.length);
});

test("$elemMatch looks into lists of lists", () => {
  const matches = compileSelector({ rows: { $elemMatch: { $gt: 2 } } });
  expect(matches({ _id: "1", rows: [[1], [1, 3]] }).matches).toBe(true);
  expect(matches({ _id: "1", rows: [[1], [2]] }).matches).toBe(false);
});

test("a text is found in whatever case exactly as its pattern finds it", () => {
  // The pattern's own `test` gives the expected answer. The values include letters like the Kelvin
  // sign, whose lower case is "k" but which these patterns do not take for one.
  const patterns = ["kiss", "a.b", "a\\.b", "\\.B", "1/2", "i", "é"].map((source) => new RegExp(source, "i"));
  const values = ["KISS", "\u212aiss", "ki\u017f\u017f", "A.B", "axb", "1/2", "\u0130", "\u0131", "É", ""];
  for (const pattern of patterns)
    for (const value of values)
      expect([pattern, value, matches({ name: pattern }, { name: value })]).toEqual([
        pattern,
        value,
        pattern.test(value),
      ]);
});
