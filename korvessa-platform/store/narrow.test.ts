/*
 * Holds the store's answers against a plain scan: random documents go both into a table and into
 * an array, and every random selector is answered by the table and by `matches` over the array.
 * Both must name the same ids in the same order. Since writes are made on both sides between
 * queries, the two have to stay in step. A fixed case before that asks for selectors far larger
 * than one SQL statement takes.
 */
import { expect, test } from "vitest";
import type { Indexes } from "korvessa-platform/collection/table";
import { seeded } from "korvessa-platform/testing/seeded";
import { matches } from "korvessa-platform/documents/selector";
import { compileSort } from "korvessa-platform/documents/sort";
import type { Document, Selector, SortDirection } from "korvessa-platform/documents/types";
import { testStore } from "korvessa-platform/store/testing";

/**
 * All draws come from this one generator, so an added or dropped draw changes every later document
 * and selector.
 */
const { below, pick, chance } = seeded(7);

const SINGLE: readonly unknown[] = [
  0,
  -1,
  2.5,
  1e21,
  Infinity,
  -Infinity,
  Number.NaN,
  "O’Neill",
  "",
  "a",
  "A",
  "á",
  "b",
  "anna",
  "Johanna",
  'say "hi"\n',
  "ß",
  "straße",
  "😀",
  "\uff01",
  "\ud800",
  "a\u0001a",
  "nul\0l",
  true,
  false,
  new Date(0),
  new Date(-5),
  new Date(1_700_000_000_000),
  new Date(Number.NaN),
  new Uint8Array([1, 2]),
];

/**
 * "f.0" may mean a place in a list or a field name, so `byKeys` never calls a list index exact for
 * it.
 */
const PATHS = ["a", "b", "c", "c.d", "c.e", "f", "f.0", "c.d.e"];

/** Most documents are as people make them, so that both the exact and the careful ways are taken. */
function value(depth: number, oddity: number): unknown {
  if (chance(0.1)) return null;
  // Each level takes one from the depth, so nesting ends. The choices are functions, so only the
  // picked one draws. The last is a plain field spelled like a stored date.
  if (depth > 0 && chance(oddity))
    return pick([
      () => [],
      () => Array.from({ length: 1 + below(3) }, () => value(depth - 1, oddity)),
      () => ({ d: value(depth - 1, oddity), e: value(depth - 1, oddity) }),
      () => ({ d: { $date: 5 } }),
    ])();
  return pick(SINGLE);
}

function makeDocument(number: number, oddity: number): Document {
  const document: Document = { _id: `id${number}` };
  for (const name of ["a", "b", "f"]) if (chance(0.8)) document[name] = value(2, oddity);
  // Mostly an object, so that "c.d" and "c.e" lead somewhere; without oddity it is one whenever it
  // is there.
  if (chance(0.8))
    document["c"] = chance(oddity) ? value(2, oddity) : { d: value(1, oddity), e: value(1, 0) };
  return document;
}

const PATTERNS: readonly RegExp[] = [
  /ann/i,
  /O’Neill/i,
  /ANN/,
  /^jo.*na$/i,
  /a|b/,
  /ss/i,
  /STRASSE/i,
  /"hi"/,
  /straß/iu,
  /\u0061nna/,
];

const TYPED = ["ÀNN", "oneill", "Strasse", "ß", "joh", 'hi"\n', "😀", "nul\0l", ""];

function condition(depth: number): unknown {
  const operand = () => (chance(0.05) ? undefined : chance(0.8) ? pick([...SINGLE, null]) : value(2, 0.5));
  // From none to eleven, so both the empty list and more than the four texts that `byText` looks
  // for occur.
  const operands = () => Array.from({ length: below(12) }, operand);
  const ways: readonly (() => unknown)[] = [
    operand,
    operand,
    () => ({ $eq: operand() }),
    () => ({ $ne: operand() }),
    () => ({ $in: operands() }),
    () => ({ $nin: operands() }),
    () => ({ $gt: operand() }),
    () => ({ $gte: operand(), $lt: operand() }),
    () => ({ $lte: operand() }),
    () => ({ $exists: chance(0.5) }),
    () => ({ $size: below(3) }),
    () => ({ $all: [operand(), operand()] }),
    () => pick(PATTERNS),
    () => ({ $regex: pick(["ann", "^a", "b$", ""]), $options: pick(["i", ""]) }),
    () => ({ [pick(["$contains", "$startsWith"])]: pick(TYPED) }),
    () => ({ $elemMatch: { d: operand() } }),
    () => ({ $elemMatch: { d: { $contains: pick(TYPED) } } }),
    () => ({ $elemMatch: { d: { $regex: pick(["ann", "b$", ""]), $options: "i" } } }),
    () => ({ $not: depth > 0 ? { $in: operands() } : { $gt: operand() } }),
    () => ({ $not: { $elemMatch: { e: operand() } } }),
  ];
  return pick(ways)();
}

/**
 * Not well-formed, so a condition on this id is never exact and the matcher has the last word.
 */
const HALF = "id\ud800";

const IDS: readonly unknown[] = [
  "id1",
  null,
  { $eq: undefined },
  { $ne: null },
  { $in: ["id3", "id1", "none"] },
  { $in: [undefined, "id3", null, 5, HALF] },
  { $in: [HALF, ...Array.from({ length: 10 }, (_, number) => `id${number}`)] },
  { $in: [/^id1/, "id2"] },
  { $ne: "id2" },
  { $nin: [undefined, HALF] },
  { $in: [] },
];

/**
 * One to three draws of a path; a path drawn twice keeps the later condition, so fewer may remain.
 */
function makeSelector(depth: number): Selector {
  const selector: Record<string, unknown> = {};
  for (let count = below(3); count >= 0; count--) selector[pick(PATHS)] = condition(depth);
  // Up to twenty alternatives can need more searches than `narrow` allows, which then goes without
  // them.
  if (depth > 0 && chance(0.1))
    selector[pick(["$and", "$or", "$nor"])] = Array.from({ length: 1 + below(20) }, () => ({
      [pick(PATHS)]: pick(SINGLE),
    }));
  if (chance(0.1)) selector["_id"] = pick(IDS);
  if (depth > 0 && chance(0.4))
    selector[pick(["$and", "$or", "$nor"])] = Array.from({ length: 1 + below(2) }, () =>
      makeSelector(depth - 1),
    );
  return selector;
}

// The 40,000 other values are 2.5, 3.5 and so on, and the nested ones zero or less, so only `id1`
// can match. The wide `$or` exceeds WIDEST and the 500 levels exceed DEEPEST, which leaves those
// parts to the matcher.
test("selectors of any size and depth are answered", () => {
  const table = testStore().open("things", { value: [["a"]] });
  for (const a of [1, 2]) table.insert({ _id: `id${a}`, a });
  const others = Array.from({ length: 40_000 }, (_, number) => number + 2.5);
  let nested: Selector = { a: 1 };
  for (let depth = 0; depth < 500; depth++) nested = { $or: [{ a: -depth }, nested] };
  const selectors = [{ a: { $in: [1, ...others] } }, { $or: [1, ...others].map((a) => ({ a })) }, nested];
  for (const selector of selectors) expect(table.find({ selector })).toEqual([{ _id: "id1", a: 1 }]);
});

const DIRECTIONS: readonly SortDirection[] = [1, -1];

const INDEXES: readonly Indexes[] = [
  {},
  { value: [["a", "b"], ["c.d"]], list: ["f"], text: ["a", "c.e"] },
  { value: [["f"], ["c"], ["b", "a"], ["c.d.e"]], list: ["c.d", "a"], text: ["f", "b"] },
];

test.each(INDEXES.flatMap((indexes) => [0, 0.02, 0.3].map((oddity) => ({ indexes, oddity }))))(
  "answers as a plain scan with the matcher does: $indexes, $oddity odd",
  ({ indexes, oddity }) => {
    const table = testStore().open("things", indexes);
    let documents = Array.from({ length: 150 }, (_, number) => makeDocument(number, oddity));
    documents.push({ ...makeDocument(0, oddity), _id: HALF });
    for (const document of documents) table.insert(document);

    for (let round = 0; round < 300; round++) {
      if (round % 10 === 0) {
        // Writes keep the indexes as true as they were built.
        const number = below(documents.length);
        const _id = documents[number]?._id ?? "";
        if (chance(0.3)) {
          table.remove({ _id });
          documents = documents.filter((document) => document._id !== _id);
        } else {
          const next = { ...makeDocument(0, oddity), _id };
          const { _id: _, ...fields } = next;
          // `$set` alone would keep old fields that `next` lacks, and the table would drift from
          // the array.
          const $unset = Object.fromEntries(
            ["a", "b", "c", "f"].filter((name) => !(name in fields)).map((name) => [name, ""]),
          );
          table.update({ _id }, { $set: fields, $unset });
          // Replaced in its place, because an update must not move a document in the unsorted
          // order.
          documents = documents.map((document) => (document._id === _id ? next : document));
        }
      }
      const selector = makeSelector(2);
      const sort = Array.from({ length: below(3) }, () => [pick(PATHS), pick(DIRECTIONS)] as const);
      const [skip, limit] = chance(0.5) ? [0, 0] : [below(4), below(6)];
      // The sort is stable: documents that compare equal stay in the order of insertion, and the
      // table has to answer likewise.
      const all = documents.filter((document) => matches(selector, document)).sort(compileSort(sort));
      // A limit of 0 means no limit: skip 3 with limit 2 takes places 3 and 4, with limit 0
      // everything from 3 on.
      const expected = all.slice(skip, limit ? skip + limit : undefined).map(({ _id }) => _id);
      const query = { selector, sort, skip, limit };
      // The message is only a hint: JSON shows patterns as {}, NaN as null, and drops undefined
      // fields.
      expect(
        table.find(query).map(({ _id }) => _id),
        JSON.stringify(query),
      ).toEqual(expected);
      // Compared after the cut, so `count` has to heed skip and limit too.
      expect(table.count(query), JSON.stringify(query)).toBe(expected.length);
    }
  },
);
