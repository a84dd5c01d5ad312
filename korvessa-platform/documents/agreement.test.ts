/*
 * Holds `compileSelector` against the `Query` of mingo. From one seed come 200 random documents
 * and 1500 random selectors, and both implementations must give the same answer for each pair.
 */
import { compileSelector } from "korvessa-platform/documents/selector";
import { seeded } from "korvessa-platform/testing/seeded";
import type { Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { Query } from "korvessa-vendor/testing/mingo";
import { expect, test } from "vitest";

/** Few values and names, so that conditions often hold. Where the other library errs, the values are left out. */
function source(seed: number) {
  const { chance, pick } = seeded(seed);
  const value = (): unknown => pick([0, 1, 2, "a", "b", "1", true, false, new Date(1), new Date(2)]);
  // Null is kept out of `value`, so the comparisons by size below never get it, while equality and
  // lists do.
  const scalar = (): unknown => (chance(0.1) ? null : value());
  // Gives one or two elements, never an empty list; `b` gets its empty ones separately.
  const some = <Element>(make: () => Element): Element[] => [make(), make()].slice(pick([0, 1]));
  const plain = (): Fields => ({ x: scalar(), y: scalar() });
  const inner = (): Fields => (chance(0.5) ? plain() : { x: some(scalar) });
  const document = (): Fields => ({
    ...(chance(0.8) && { a: scalar() }),
    ...(chance(0.8) && { b: chance(0.3) ? [] : some(scalar) }),
    ...(chance(0.8) && { c: inner() }),
    ...(chance(0.8) && { d: some(plain) }),
  });

  // These are functions so that each use draws new values.
  const operators: readonly (() => Fields)[] = [
    () => ({ $eq: scalar() }),
    () => ({ $ne: scalar() }),
    () => ({ $in: some(scalar) }),
    () => ({ $nin: some(scalar) }),
    () => ({ $exists: chance(0.5) }),
    () => ({ $gt: value(), $lte: value() }),
    () => ({ $not: { $lt: value() } }),
  ];
  const conditions: readonly (() => Selector)[] = [
    () => ({
      [pick(["a", "b", "c", "d", "c.x", "c.y", "d.x", "d.y"])]: pick([scalar, inner, ...operators])(),
    }),
    () => ({ [pick(["a", "b", "c.x"])]: { $elemMatch: { $gte: value() } } }),
    () => ({ d: { $elemMatch: { x: scalar(), y: { $ne: value() } } } }),
  ];
  // Depth falls by one with each `$and`, `$or` or `$nor`, so the nesting ends: from 2, at most two
  // of them enclose a condition.
  const selector = (depth: number): Selector =>
    depth > 0 && chance(0.4)
      ? { [pick(["$and", "$or", "$nor"])]: some(() => selector(depth - 1)) }
      : pick(conditions)();
  return { document, selector };
}

test("random selectors find what another implementation finds", () => {
  const { document, selector } = source(7);
  const documents = Array.from({ length: 200 }, document);
  let found = 0;
  for (let round = 0; round < 1500; round++) {
    const wanted = selector(2);
    const matches = compileSelector(wanted);
    const other = new Query({ ...wanted });
    for (const fields of documents) {
      const answer = matches(fields).matches;
      if (answer) found++;
      // An assertion is made just for a disagreement, not for all 300,000 pairs. It is bound to
      // fail, and so shows the selector, the document and our answer.
      if (answer !== other.test(fields)) expect({ wanted, fields, answer }).toBe("agreed");
    }
  }
  // Two implementations that find nothing would agree as well; this makes sure that enough pairs
  // do match.
  expect(found).toBeGreaterThan(10_000);
});
