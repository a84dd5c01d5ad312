/*
 * Checks that a read preference ends up in a cursor's query for each accepted kind of target, and
 * that read cursors and empty lists are refused.
 */
import { expect, test } from "vitest";
import { Cache } from "korvessa-platform/cache/cache";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { cloneCursor } from "korvessa-utilities/lib/cursor-utils";
import { enforceReadPreference } from "korvessa-utilities/lib/enforce-read-preference";

keepDocumentsIn(new Cache());
const things = new DocumentCollection("things");

test("a preference goes with the question, for one cursor, several, or those that a function returns", () => {
  const cursor = enforceReadPreference(things.find({ a: 1 }));
  expect(cursor.query).toMatchObject({ selector: { a: 1 }, readPreference: "secondaryPreferred" });
  // The wrapper answers a list even for a single cursor, hence the destructuring. The 2 passes
  // through it to the wrapped function and comes out as `{ a: 2 }`.
  const [first] = enforceReadPreference((a: number) => things.find({ a }), "nearest")(2);
  expect(first?.query).toMatchObject({ selector: { a: 2 }, readPreference: "nearest" });
});

test("a cursor that was read is refused, its clone is not", () => {
  const cursor = things.find({ a: 1 });
  // Counting is enough to make the cursor count as read; the clone taken from it afterwards starts
  // unread.
  cursor.count();
  expect(() => enforceReadPreference(cursor)).toThrow("accessed cursor");
  expect(() => enforceReadPreference([cloneCursor(cursor)])).not.toThrow();
  expect(() => enforceReadPreference([])).toThrow("Invalid cursor(s)");
});
