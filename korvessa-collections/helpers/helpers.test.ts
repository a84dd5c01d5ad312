/*
 * Checks the small helpers for documents and modifiers: how flattenKeys names leaves by dotted
 * paths, where getKey and omitKey look for a field, and what assignValues and compact change or
 * leave alone.
 */
import compact from "korvessa-collections/helpers/compact";
import { assignValues, flattenKeys, getKey, omitKey } from "korvessa-collections/helpers/mongo-query-helper";
import { expect, test } from "vitest";

test.each([
  [
    { membership: { isVisible: true }, points: 3 },
    ["membership"],
    { "membership.isVisible": true, points: 3 },
  ],
  [{ a: { b: { c: [1, { d: 2 }] } } }, undefined, { "a.b.c.0": 1, "a.b.c.1.d": 2 }],
  [
    { a: { at: new Date(5), none: null, empty: [] } },
    undefined,
    { "a.at": new Date(5), "a.none": null, "a.empty": [] },
  ],
  [{}, [], {}],
])("%# fields are named by their paths", (fields, only, flat) => {
  expect(flattenKeys(fields, [], only && { only })).toEqual(flat);
});

test("what a write says about a field is found and taken out wherever it stands", () => {
  const modifier = { $set: { "a.b": 2 }, $addToSet: { c: 3 }, $setOnInsert: { c: 4 } };
  // The document wins over the modifier: 1 is found although $set says 2, which counts only once
  // the document lacks the field.
  expect([getKey("a.b", { a: { b: 1 } }, modifier), getKey("a.b", {}, modifier)]).toEqual([1, 2]);
  expect([getKey("c", undefined, modifier), getKey("d", undefined, modifier)]).toEqual([3, undefined]);
  expect(omitKey({ c: 1, d: 2, $set: { c: 1 } }, "c")).toEqual({ d: 2, $set: {} });
  expect(assignValues({ $set: { a: 1 } }, { b: 2 })).toEqual({ $set: { a: 1, b: 2 } });
  // Without a $set the modifier comes back as it was, and b is dropped.
  expect(assignValues({ $unset: { a: "" } }, { b: 2 })).toEqual({ $unset: { a: "" } });
  const fields = { a: 1, b: undefined, c: null };
  expect(compact(fields)).toBe(fields);
  expect(Object.keys(fields)).toEqual(["a", "c"]);
});
