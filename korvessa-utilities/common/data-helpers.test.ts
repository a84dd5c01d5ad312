/*
 * Pins down the small helpers by which other code sorts, merges, trims, matches, waits, remembers,
 * groups and builds documents. The tests share nothing but the clock, which is faked before each
 * and given back afterwards. Many of the expected values are edge cases that callers may lean on:
 * missing keys, duplicates, inherited names and the exact limit of a length.
 */
import { shortest } from "korvessa-platform/testing/measuring";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MethodError, ValidationError } from "korvessa-platform/errors";
import { schema } from "korvessa-platform/schema/schema";
import { compare } from "korvessa-utilities/common/compare";
import {
  createGetBy,
  groupByArrayKey,
  groupRelatedItemsByMainEntityId,
  mapBy,
} from "korvessa-utilities/common/entities";
import { defineFactory, hasFactory } from "korvessa-utilities/common/factories";
import { checkUntil, memoizeByTtl } from "korvessa-utilities/common/func";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import {
  extendWithComposition,
  getAllMethodNames,
  isSubset,
  mergeWithArrayConcat,
} from "korvessa-utilities/common/objects";
import { captureMongoIdRegEx, colorRegEx } from "korvessa-utilities/common/regex";
import { interpolate, recursiveTrim, replaceAll, trim } from "korvessa-utilities/common/string";
import validatedSchemaPick from "korvessa-utilities/common/validated-schema-pick";

// Waits and expiry times pass only when a test advances the clock, so seconds of waiting cost
// nothing.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("mixed values sort by kind, then within it", () => {
  const early = new Date(1);
  const sorted = [undefined, 2, 10, "a", "B", "c", true, false, early, new Date(2)];
  // `sort` puts undefined last without asking the comparator. The shuffled list therefore holds
  // null, and the undefined of the expected list becomes null as well. 2 before 10 shows that
  // numbers are not compared as texts.
  expect([false, "c", new Date(2), 10, true, "B", early, "a", 2, null].sort(compare)).toEqual(
    sorted.map((value) => value ?? null),
  );
  // The ranks of a date and of null lie 8 apart, yet the answer is cut to 1.
  expect([compare(null, undefined), compare("b", "A"), compare(true, false), compare(early, null)]).toEqual([
    0, 1, -1, 1,
  ]);
  expect(() => compare({}, 1)).toThrow("Value type not supported={}");
});

test("a subset has nothing that the whole lacks", () => {
  const at = new Date(5);
  // Two separate dates of the same time count as equal, and nested objects may lack keys too.
  expect(isSubset({ a: { b: 1, c: at }, d: 2 }, { a: { c: new Date(5) } })).toBe(true);
  // A key that the whole does not have counts as a difference, even when its value is undefined.
  expect(isSubset({ a: 1 }, { a: 1, b: undefined })).toBe(false);
  // An empty object would fit into any plain object, but not into a date.
  expect(isSubset({ a: at }, { a: {} })).toBe(false);
});

test("objects merge with their lists joined, their functions both called", () => {
  // Duplicates stay, and the single value 3 is appended to the list that the earlier objects have
  // built.
  expect(mergeWithArrayConcat({ a: [1], b: { c: [2] } }, { a: [1] }, { a: 3, b: { c: [4] } })).toEqual({
    a: [1, 1, 3],
    b: { c: [2, 4] },
  });
  const calls: string[] = [];
  const target = extendWithComposition(
    { onClick: () => void calls.push("first") },
    { onClick: () => calls.push("second") },
  );
  // `push` returns the new length, so 2 is the answer of the second function, called after the
  // first.
  expect([target.onClick(), calls]).toEqual([2, ["first", "second"]]);
});

test("a class tells its methods from itself upwards", () => {
  class Base {
    load() {}
    save() {}
  }
  class Derived extends Base {
    override save() {}
    close() {}
  }
  // An overridden method is named once, at the place of the derived class. The walk goes on into
  // `Object.prototype`, hence the cut after five names.
  expect(getAllMethodNames(Derived).slice(0, 5)).toEqual([
    "constructor",
    "save",
    "close",
    "load",
    "__defineGetter__",
  ]);
  expect(() => getAllMethodNames("Derived")).toThrow("Not a class");
});

// A text of 60 is cut already, one of 59 is not; the dots count towards the limit, and their room
// is lost even without them. With a limit of 8, five units remain: two emojis take four, and half
// of the third is not kept. "aab" becomes "ab" and then "b", as replacing goes on while there is
// something to find, but a replacement that contains the search text must not loop for ever.
test.each([
  [trim("x".repeat(60)), `${"x".repeat(57)}...`],
  [trim("x".repeat(60), { elipsis: false }), "x".repeat(57)],
  [trim("x".repeat(59)), "x".repeat(59)],
  [trim("🎉🎉🎉🎉🎉", { limit: 8 }), "🎉🎉..."],
  [replaceAll("aab", "ab", "b"), "b"],
  [replaceAll("a-b-c", "-", "--"), "a--b--c"],
  [
    interpolate("{Name} {a.b} {SHOUT} {none}{} {constructor}", {
      name: "Ada",
      a: { b: 0 },
      // Functions are called for their text, and names match in any case. Unknown and inherited
      // names leave nothing, while empty braces stay.
      shout: () => "hi",
    }),
    "Ada 0 hi {} ",
  ],
  [interpolate(undefined, {}), ""],
])("texts come out as %j", (text, expected) => expect(text).toBe(expected));

test("texts are trimmed at every depth, other values stay", () => {
  const at = new Date();
  expect(recursiveTrim({ a: " x ", b: [" y", { c: "z " }], d: at, e: null })).toEqual({
    a: "x",
    b: ["y", { c: "z" }],
    d: at,
    e: null,
  });
});

test("patterns know colours and ids, and answer at once", () => {
  for (const colour of ["#abc", "#aabbccdd", "rgba(1, 2, 3, 0.5)", "hsl(10,20%,30%)", "Transparent"])
    expect(colour).toMatch(colorRegEx);
  for (const none of ["#abcde", "red", "rgb(1)", "#abc;"]) expect(none).not.toMatch(colorRegEx);
  expect(captureMongoIdRegEx.exec("/people/23456789ABCDEFGHJ?x")?.[1]).toBe("23456789ABCDEFGHJ");
  // After thousands of spaces comes a letter that cannot match. A pattern that tried every way of
  // dividing the spaces would go far beyond the bound.
  expect(shortest(() => void colorRegEx.test(`rgb(1,1${" ".repeat(10_000)}x`), 50)).toBeLessThan(50);
});

test("waiting ends with the first yes, or after 100 times no", async () => {
  let left = 3;
  // The third check says yes, so 30 ms are enough.
  const done = checkUntil(() => --left === 0, 10);
  await vi.advanceTimersByTimeAsync(30);
  await expect(done).resolves.toBeUndefined();

  const never = vi.fn(() => false);
  // The expectation is attached before the clock moves: a promise that rejects while nobody
  // listens would be reported as an unhandled error.
  const failed = expect(checkUntil(never, 10)).rejects.toBe("retry count exceeded");
  // A hundred checks 10 ms apart need about a second; the rest of the time shows that no more
  // follow.
  await vi.advanceTimersByTimeAsync(5000);
  await failed;
  expect(never).toHaveBeenCalledTimes(100);
});

test("results are remembered by their key until their time is over; errors are not", () => {
  const load = vi.fn((id: string, _extra?: number) =>
    id === "bad" ? expect.fail("broken") : id.toUpperCase(),
  );
  const remembered = memoizeByTtl(load, undefined, 100);
  // Only the first argument makes the key here, so the second call gets the remembered answer in
  // spite of its extra one.
  expect([remembered("a"), remembered("a", 2)]).toEqual(["A", "A"]);
  vi.advanceTimersByTime(101);
  remembered("a");
  expect(load).toHaveBeenCalledTimes(2);
  expect(() => remembered("bad")).toThrow();
  expect(() => remembered("bad")).toThrow();
  // Two calls for "a", before and after its time, and two for "bad", whose error is thrown afresh.
  expect(load).toHaveBeenCalledTimes(4);
});

test("documents are found by their keys", () => {
  const items = [
    { _id: "1", name: "a", tags: ["x", "y"] },
    { _id: "2", name: "b", tags: ["y", ""] },
    { _id: "1", name: "c" },
  ];
  // Of two documents with the same key the later one wins: "1" gives "c", not "a".
  expect(mapBy(items, undefined, ({ name }) => name)).toEqual({ 1: "c", 2: "b" });
  expect(createGetBy(items, ({ name }) => name)("b")?._id).toBe("2");
  expect(createGetBy(items)("constructor")).toBeUndefined();
  expect(mapBy(undefined)).toEqual({});
  // A document stands in the group of each of its tags. An empty tag and a missing list make no
  // group.
  const grouped = groupByArrayKey(
    items,
    ({ tags }) => tags,
    (tag) => String(tag).toUpperCase(),
  );
  expect(Object.entries(grouped).map(([tag, found]) => [tag, found.map(({ name }) => name)])).toEqual([
    ["X", ["a"]],
    ["Y", ["a", "b"]],
  ]);

  const fetch = vi.fn((ids: string[]) =>
    ids.filter((id) => id !== "gone").map((_id) => ({ _id, isFound: true })),
  );
  const references = [{ _id: "m1", personId: "p" }, { _id: "m2", personId: "gone" }, { _id: "m3" }];
  expect(groupRelatedItemsByMainEntityId(references, ({ personId }) => personId, fetch)).toEqual({
    m1: { _id: "p", isFound: true },
    m2: undefined,
  });
  // All ids go into one call, and m3, which refers to nobody, adds none.
  expect(fetch).toHaveBeenCalledExactlyOnceWith(["p", "gone"]);
});

test("a failed write fails the method that made it", () => {
  // The spy keeps the output quiet and counts it: a call without an error writes nothing.
  const written = vi.spyOn(console, "error").mockReturnValue();
  const finish = buildNoopThrow();
  const errors = [{ name: "name", type: "required" }];
  expect(() => finish?.()).not.toThrow();
  expect(() => finish?.(new ValidationError(errors))).toThrow(
    new MethodError("invalid", "simple schema error", errors),
  );
  expect(() => finish?.(new Error("disk full"))).toThrow("disk full");
  expect(written).toHaveBeenCalledTimes(2);
  written.mockRestore();
});

test("a schema is reduced to keys that it has", () => {
  const person = schema({ name: String, address: Object, "address.city": String, age: Number });
  // Picking a key brings the keys nested below it along.
  expect(Object.keys(validatedSchemaPick(person, ["address"]).definition)).toEqual([
    "address",
    "address.city",
  ]);
  const keys: ("name" | "age")[] = ["name"];
  // The misspelt key is set this way because the type of the list would refuse it.
  Reflect.set(keys, 1, "nmae");
  expect(() => validatedSchemaPick(person, keys)).toThrow(
    'Attempted to pick "nmae" from name,address,address.city,age in the schema',
  );
});

test("factories build documents from attributes, options and their parents", () => {
  let made = 0;
  const entity = defineFactory()
    .option("_id", () => `id${++made}`)
    .attr("_id", ["_id"], (_id: string) => _id)
    .after((document) =>
      Object.fromEntries(Object.entries(document).filter(([, value]) => value !== undefined)),
    );
  const named = defineFactory().attr("name", "plain").attr("sample", true);
  // Later definitions replace those of the parents: the name is "widget", while `sample` comes
  // from `named`.
  const widget = defineFactory(entity, named)
    .option("scope", {})
    .option("siteId", ["scope"], (scope: { siteId?: string }) => scope.siteId)
    .attr("siteId", ["siteId"], (siteId?: string) => siteId)
    .attr("name", "widget")
    .attr("title", ["name", "size"], (name: string, size = 1) => `${name} ${size}`);

  expect(widget.build()).toEqual({ _id: "id1", name: "widget", sample: true, title: "widget 1" });
  expect(
    widget.build({ _id: "ignored", name: "x", size: 2 }, { scope: { siteId: "s" }, _id: "given" }),
  ).toEqual({
    _id: "given",
    name: "x",
    sample: true,
    siteId: "s",
    size: 2,
    title: "x 2",
  });
  // The child's own name has not changed its parent.
  expect(named.build()).toEqual({ name: "plain", sample: true });
  expect([
    hasFactory(widget, entity),
    hasFactory(entity, widget),
    hasFactory(named, defineFactory()),
  ]).toEqual([true, false, true]);
  const circular = defineFactory()
    .attr("a", ["b"], (b: unknown) => b)
    .attr("b", ["a"], (a: unknown) => a);
  // The message tells the whole circle, from the first attribute back to itself.
  expect(() => circular.build()).toThrow("a -> b -> a");
});
