/*
 * Holds plain data: five documents, the queries asked of them, the writes and upserts with their
 * outcomes, and the selectors and modifiers that must be refused. Nothing runs here apart from
 * building the dates and tuples; the table checks insert the documents in list order, run each
 * query and compare the ids that come back. The find cases all share the same five documents, so a
 * new field or document can change the answer of many cases at once, above all those that ask for
 * what is missing. Update and upsert cases carry their own data and do not touch that list.
 */
import type { Query, UpdateOptions } from "korvessa-platform/collection/table";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";

/**
 * What queries and writes mean, as examples. Whoever keeps documents answers all of them alike: the functions of
 * this folder, the server's store and the browser's cache.
 */

const at = (day: number): Date => new Date(Date.UTC(2031, 4, day));

/** Inserted in this order. */
export const documents: readonly Document[] = [
  {
    _id: "ada",
    name: "Ada",
    size: 3,
    tags: ["red", "blue"],
    removedAt: null,
    startsAt: at(1),
    place: { city: "Ulm", floor: 2 },
    items: [
      { key: "p", size: 1 },
      { key: "q", size: 7 },
    ],
  },
  {
    _id: "bob",
    name: "bob",
    size: 10,
    tags: [],
    startsAt: at(2),
    place: { floor: 2, city: "Ulm" },
    items: [],
    isOn: true,
  },
  {
    _id: "cleo",
    name: "Cléo",
    size: "10",
    tags: "red",
    removedAt: at(3),
    startsAt: at(3),
    place: { city: "Ulm" },
    items: [{ key: "p", size: 9 }, { key: "r" }],
    isOn: false,
  },
  {
    _id: "dan",
    name: "ádam",
    size: null,
    tags: [["red", "blue"], "green"],
    startsAt: "2031-05-04",
    free: { "a.b": 1, $c: { "d.e": at(4) } },
    pattern: "^/?people/[^/]+/?$",
    items: [5, [6]],
    people: [{ emails: [{ address: "d@x.org" }, { address: "d@y.org" }] }, {}],
  },
  { _id: "eve", name: "Bob", pattern: "(", place: null },
];

/**
 * The name becomes the title of the test, and the query goes unchanged to both find and count. The
 * ids in the last place are compared as an ordered list, so a case without a sort also states
 * insertion order. Their number must equal the count for the same query, which means that skip and
 * limit bear on counting too: with skip 1 and limit 2 the count has to be 2, not 5.
 */
export type FindCase = readonly [name: string, query: Query, found: readonly string[]];

/**
 * Must list the ids of the documents above in their insertion order. It is the answer both to the
 * empty selector and to a limit of 0, so a document added above belongs here as well, in the same
 * place.
 */
const everything = ["ada", "bob", "cleo", "dan", "eve"];

/**
 * Makes a case out of a selector alone; cases with a sort, skip or limit are written as tuples
 * instead. Ids given after the selector are gathered into the expected list, so giving none states
 * that nothing may be found, as for `{ tags: { $all: [] } }`.
 */
const find = (name: string, selector: Selector, ...found: readonly string[]): FindCase => [
  name,
  { selector },
  found,
];

/**
 * Serves the case that sorts by a function, where only the length of the name counts. Ada, bob and
 * Bob have length 3, Cléo and ádam 4, so ties keep insertion order and give ada, bob, eve, cleo,
 * dan; the limit of 4 then drops dan.
 */
const textOf = (document: Document): string => String(document["name"]);

/**
 * Several cases look alike but differ in one rule. `{ "items.size": { $gt: 5, $lt: 3 } }` finds
 * ada because each operator searches the list by itself: 7 passes the first and 1 the second,
 * while $elemMatch would need one element to pass both. Sorting by name puts eve before bob, since
 * "Bob" and "bob" fold to the same text and the capital comes first in the tie. Sorted downwards
 * by "items.size", cleo counts with 9 and ada with 7. The text "10" of cleo and the text date of
 * dan are there to show that ranges do not cross kinds.
 */
export const findCases: readonly FindCase[] = [
  find("no condition finds all, as they were inserted", {}, ...everything),
  find("an id", { _id: "cleo" }, "cleo"),
  find("ids in whatever order", { _id: { $in: ["eve", "none", "ada"] } }, "ada", "eve"),
  find("null is null or missing", { removedAt: null }, "ada", "bob", "dan", "eve"),
  find("an absent value asks for null or missing too", { removedAt: undefined }, "ada", "bob", "dan", "eve"),
  find("null inside a missing or null object", { "place.floor": null }, "cleo", "dan", "eve"),
  find("null in $in", { isOn: { $in: [null, true] } }, "ada", "bob", "dan", "eve"),
  find("not null", { removedAt: { $ne: null } }, "cleo"),
  find("a field exists with null in it", { removedAt: { $exists: true } }, "ada", "cleo"),
  find("a field is missing", { items: { $exists: false } }, "eve"),
  find(
    "$ne and $nin find what lacks the field",
    { isOn: { $ne: true, $nin: [7] } },
    "ada",
    "cleo",
    "dan",
    "eve",
  ),
  find("a value equals one of its own type", { size: 10 }, "bob"),
  find("false is neither null nor missing", { isOn: false }, "cleo"),
  find("an element of a list", { tags: "red" }, "ada", "cleo"),
  find("a list, exactly, or as an element", { tags: ["red", "blue"] }, "ada", "dan"),
  find("the order of a list counts", { tags: ["blue", "red"] }),
  find("an empty list", { tags: [] }, "bob"),
  find("no such element", { tags: { $ne: "red" } }, "bob", "dan", "eve"),
  find("all elements", { tags: { $all: ["blue", "red"] } }, "ada"),
  find("$all of nothing", { tags: { $all: [] } }),
  find("one of several elements", { tags: { $in: ["green", "blue"] } }, "ada", "dan"),
  find("how many elements", { tags: { $size: 2 } }, "ada", "dan"),
  find("a document, exactly, its fields in any order", { place: { city: "Ulm", floor: 2 } }, "ada", "bob"),
  find("a dotted path", { "place.city": "Ulm", "place.floor": { $exists: false } }, "cleo"),
  find("a path through a list", { "items.key": "p" }, "ada", "cleo"),
  find("a path through two lists", { "people.emails.address": "d@y.org" }, "dan"),
  find("a numbered element", { "items.1.key": "q" }, "ada"),
  find("conditions may hold for different elements", { "items.size": { $gt: 5, $lt: 3 } }, "ada"),
  find(
    "$elemMatch asks one element for all",
    { items: { $elemMatch: { key: "p", size: { $gt: 5 } } } },
    "cleo",
  ),
  find(
    "$elemMatch with alternatives",
    { items: { $elemMatch: { $or: [{ key: "r" }, { size: 7 }] } } },
    "ada",
    "cleo",
  ),
  find("$elemMatch on plain elements", { tags: { $elemMatch: { $regex: "^gr" } } }, "dan"),
  find("a list holds anything", { items: { $elemMatch: { $exists: true } } }, "ada", "cleo", "dan"),
  find("no element matches", { items: { $not: { $elemMatch: { size: { $gt: 5 } } } } }, "bob", "dan", "eve"),
  find("ranges of numbers leave texts out", { size: { $gte: 3 } }, "ada", "bob"),
  find("ranges of texts leave numbers out", { size: { $lte: "2" } }, "cleo"),
  find("$not over a range keeps what has none", { size: { $not: { $lt: 10 } } }, "bob", "cleo", "dan", "eve"),
  find("dates compare with dates", { startsAt: { $gt: at(1), $lte: at(3) } }, "bob", "cleo"),
  find("a date by its value", { startsAt: at(2) }, "bob"),
  find("a pattern", { name: { $regex: "^b", $options: "i" } }, "bob", "eve"),
  find("a pattern as the value", { name: /O$/i }, "cleo"),
  find("a pattern that remembers its place", { name: /b/gi }, "bob", "eve"),
  find("a part of a text, however it is typed", { name: { $contains: "ÀDA" } }, "ada", "dan"),
  find("a pattern means its accents", { name: { $regex: "ada", $options: "i" } }, "ada"),
  find("the beginning of a text", { name: { $startsWith: "cle" } }, "cleo"),
  find("no character of it has a meaning", { name: { $contains: "." } }),
  find("$not with a pattern", { name: { $not: /a/i } }, "bob", "cleo", "eve"),
  find("$and and $or", { $and: [{ $or: [{ size: 3 }, { tags: [] }] }, { isOn: true }] }, "bob"),
  find("$nor", { $nor: [{ size: 3 }, { isOn: { $exists: true } }] }, "dan", "eve"),
  find(
    "a given text against the stored pattern; none or a broken one does not match",
    { $expr: { $regexMatch: { input: { $literal: "/people/7" }, regex: "$pattern" } } },
    "dan",
  ),
  find("inherited names are no fields", { constructor: { $exists: true } }),
  find("keys with a dot belong to the whole value", { free: { "a.b": 1, $c: { "d.e": at(4) } } }, "dan"),
  [
    "texts sort without regard to case and accents, then by themselves",
    { selector: {}, sort: { name: 1 } },
    ["ada", "dan", "eve", "bob", "cleo"],
  ],
  [
    "values sort by kind: missing and null, numbers, texts; equals as inserted",
    { selector: {}, sort: { size: 1 } },
    ["dan", "eve", "ada", "bob", "cleo"],
  ],
  [
    "the first field counts first",
    {
      selector: {},
      sort: [
        ["place.city", -1],
        ["startsAt", -1],
      ],
    },
    ["cleo", "bob", "ada", "dan", "eve"],
  ],
  [
    "a list sorts by its least element, or by its greatest",
    { selector: { "items.size": { $gt: 0 } }, sort: { "items.size": -1 } },
    ["cleo", "ada"],
  ],
  [
    "skip and limit count after sorting",
    { selector: {}, sort: { name: -1 }, skip: 1, limit: 2 },
    ["bob", "eve"],
  ],
  ["a limit of 0 is none", { selector: {}, limit: 0 }, everything],
  [
    "a function can sort",
    { selector: {}, sort: (one, other) => textOf(one).length - textOf(other).length, limit: 4 },
    ["ada", "bob", "eve", "cleo"],
  ],
];

/**
 * One write against a table that holds one document: `before` is inserted, the modifier is applied
 * through the selector, and what the table then holds is compared with `after`.
 */
export type UpdateCase = Readonly<{
  /**
   * Shown as the title of the test, so it should tell the cases apart.
   */
  name: string;
  /**
   * Has no id because the check puts `_id: "one"` in front of these fields; an id here would
   * override that one, and the update would then look for a document that is not there.
   */
  before: Omit<Document, "_id">;
  /**
   * Narrows the update beyond the id, and decides what "$" stands for. With `tags: "y"` against
   * ["x", "y"] the matching index is 1, so "tags.$" writes to the second element. Left out, it
   * counts as empty and the id alone selects the document.
   */
  selector?: Selector;
  /**
   * Several operators may act in one write as long as their paths do not clash. In the case about
   * numbers, $inc takes a from 5 to 3, $max leaves c at 4 because 2 is smaller, and $min lowers d
   * from 4 to 3. In the $push case, [1, 2, 3] grows to five elements before a $slice of -3 keeps
   * the last three, [3, 4, 5].
   */
  modifier: Modifier;
  /**
   * Handed to the update as they are, or as undefined. With array filters each name in a path is
   * checked at its own level: "metric" admits only the element with key "m", then "high" admits 5
   * but not 1, giving [1, 0]. The 5 under key "n" stays, because its parent was not admitted.
   */
  options?: UpdateOptions;
  /**
   * Describes the whole document after the write, not just the changed fields, so an extra field
   * left behind fails the case. The order of fields does not matter. A gap in a list has to be
   * written as null, since undefined does not equal null in the comparison.
   */
  after: Omit<Document, "_id">;
}>;

/** Each changes one document, whose id is "one", or lets it be. */
export const updateCases: readonly UpdateCase[] = [
  {
    name: "$set makes the objects on its way and keeps their other fields",
    before: { a: 1, b: { c: 2 } },
    modifier: { $set: { a: at(1), "b.d.e": [1], f: { "g.h": 1, $i: null } } },
    after: { a: at(1), b: { c: 2, d: { e: [1] } }, f: { "g.h": 1, $i: null } },
  },
  {
    name: "an absent value in $set changes nothing",
    before: { a: 1 },
    modifier: { $set: { a: undefined, b: undefined, c: 3 } },
    after: { a: 1, c: 3 },
  },
  {
    name: "$unset takes fields away, also those that are not there, and leaves a gap in a list",
    before: { a: { b: 1, c: 2 }, d: 3, e: [1, 2] },
    modifier: { $unset: { "a.b": "", d: "", "e.0": "", "x.y": "" } },
    after: { a: { c: 2 }, e: [null, 2] },
  },
  {
    name: "numbers: $inc makes the field, $min and $max compare",
    before: { a: 5, b: at(2), c: 4, d: 4 },
    modifier: { $inc: { a: -2, "x.y": 1 }, $max: { b: at(3), c: 2, z: 1 }, $min: { d: 3 } },
    after: { a: 3, b: at(3), c: 4, d: 3, x: { y: 1 }, z: 1 },
  },
  {
    name: "$push appends, several with $each, and can bound the list",
    before: { a: [1], b: [1, 2, 3] },
    modifier: {
      $push: { a: [2], b: { $each: [4, 5], $slice: -3 }, c: { x: 1 }, d: { $each: [1], $position: 0 } },
    },
    after: { a: [1, [2]], b: [3, 4, 5], c: [{ x: 1 }], d: [1] },
  },
  {
    name: "$addToSet compares whole values",
    before: { a: [{ x: 1, y: at(1) }], b: ["p"] },
    modifier: { $addToSet: { a: { x: 1, y: at(1) }, b: { $each: ["p", "q", "q"] }, c: { x: 1 } } },
    after: { a: [{ x: 1, y: at(1) }], b: ["p", "q"], c: [{ x: 1 }] },
  },
  {
    name: "$pull removes by value, by fields and by conditions",
    before: { a: ["x", "y", "x"], b: [{ k: 1, l: 2 }, { k: 2 }], c: [1, 5, 9], d: [[1], 1] },
    modifier: { $pull: { a: "x", b: { k: 1 }, c: { $gte: 5 }, d: 1, e: "none" } },
    after: { a: ["y"], b: [{ k: 2 }], c: [1], d: [[1]] },
  },
  {
    name: "$pullAll, $pop and $rename",
    before: { a: [1, 2, 3, 1], b: [1, 2], c: [1, 2], d: 1 },
    modifier: { $pullAll: { a: [1, 3] }, $pop: { b: 1, c: -1 }, $rename: { d: "e.f", x: "y" } },
    after: { a: [2], b: [1], c: [2], e: { f: 1 } },
  },
  {
    name: '"$" is the element through which the selector found the document',
    before: { periods: [{ id: "a" }, { id: "b", n: 1 }, { id: "b", n: 2 }], tags: ["x", "y"] },
    selector: { periods: { $elemMatch: { id: "b" } }, tags: "y" },
    modifier: { $set: { "periods.$.n": 7, "tags.$": "z" } },
    after: { periods: [{ id: "a" }, { id: "b", n: 7 }, { id: "b", n: 2 }], tags: ["x", "z"] },
  },
  {
    name: '"$" after a path through the list, found by the alternative that holds',
    before: { flows: { list: [{ id: "a" }, { id: "b" }] } },
    selector: { $or: [{ "flows.list.id": "a", x: 1 }, { "flows.list.id": "b" }] },
    modifier: { $set: { "flows.list.$.status": "done" } },
    after: { flows: { list: [{ id: "a" }, { id: "b", status: "done" }] } },
  },
  {
    name: '"$[]" is every element, "$[name]" those that pass the filter',
    before: {
      a: [1, 2],
      b: [
        { key: "m", values: [1, 5] },
        { key: "n", values: [5] },
      ],
    },
    modifier: { $inc: { "a.$[]": 1 }, $set: { "b.$[metric].values.$[high]": 0 } },
    options: { arrayFilters: [{ "metric.key": "m" }, { high: { $gt: 3 } }] },
    after: {
      a: [2, 3],
      b: [
        { key: "m", values: [1, 0] },
        { key: "n", values: [5] },
      ],
    },
  },
  {
    name: "$setOnInsert lets a document be that is there",
    before: { a: 1 },
    modifier: { $set: { a: 2 }, $setOnInsert: { b: 1 } },
    options: { upsert: true },
    after: { a: 2 },
  },
  {
    name: "what does not match stays",
    before: { a: 1 },
    selector: { a: 2 },
    modifier: { $set: { a: 3 } },
    after: { a: 1 },
  },
];

/**
 * The inserted document starts from what the selector fixes by equality, and the modifier is
 * applied on top. In the case below, a starts as 1 and $set makes it 3; "b.c" gives { c: 2 },
 * which "b.x" extends; the null for e comes from inside $and. The $gt on d and the $in on f leave
 * no field, even though that $in lists a single value. The id is left out because the table makes
 * it.
 */
export type UpsertCase = readonly [selector: Selector, modifier: Modifier, inserted: Omit<Document, "_id">];

/** What an upsert inserts when it finds nothing. */
export const upsertCases: readonly UpsertCase[] = [
  [
    { a: 1, "b.c": { $eq: 2 }, d: { $gt: 1 }, $and: [{ e: null }], f: { $in: [1] } },
    { $set: { a: 3, "b.x": 1 }, $inc: { n: 2 }, $push: { l: 1 }, $setOnInsert: { s: at(1) } },
    { a: 3, b: { c: 2, x: 1 }, e: null, n: 2, l: [1], s: at(1) },
  ],
];

/** Queries that are refused, with what the error names. */
export const refusedSelectors: readonly (readonly [selector: Selector, named: RegExp])[] = [
  [{ $where: "return true" }, /\$where/],
  [{ a: { $function: {} } }, /\$function/],
  [{ a: { $in: "text" } }, /\$in/],
  [{ a: { $contains: /a/ } }, /\$contains/],
  [{ $or: [] }, /\$or/],
  [{ $or: ["text"] }, /\$or/],
  [{ $expr: { $gt: ["$a", 1] } }, /\$expr/],
  [{ a: { $elemMatch: { $where: 1 } } }, /\$where/],
];

/** Writes to `{ _id: "one", a: [1], b: 1 }` that are refused, with what the error names. */
export const refusedModifiers: readonly (readonly [
  modifier: Readonly<Record<string, unknown>>,
  named: RegExp,
])[] = [
  [{ a: 1 }, /"a"/],
  [{ $bit: { b: 1 } }, /\$bit/],
  [{ $set: { _id: "two" } }, /id/],
  [{ $set: { b: 1, "b.c": 2 } }, /"b.c"/],
  [{ $set: { b: 1 }, $inc: { b: 1 } }, /"b"/],
  [{ $set: { "b.c": 1 } }, /"b.c"/],
  [{ $set: { "a.x": 1 } }, /"a.x"/],
  [{ $set: { "a.$": 1 } }, /"a.\$"/],
  [{ $set: { "a.$[none]": 1 } }, /none/],
  [{ $set: { "a.9999999": 1 } }, /"a.9999999"/],
  [{ $set: { $free: 1 } }, /\$free/],
  [{ $set: { "__proto__.isAdmin": true } }, /__proto__/],
  [{ $inc: { b: "1" } }, /\$inc/],
  [{ $push: { b: 1 } }, /\$push/],
];
