/*
 * Registers vitest tests that hold any implementation of tables to the same behaviour; the caller
 * hands in a function that opens one. The shared cases run first, each against a table of its own,
 * so no case sees the writes of another. The tests after them cover what a single query or
 * modifier cannot show: return values, unique keys, copies and atomic blocks.
 */
import { DuplicateKeyError, type Tables } from "korvessa-platform/collection/table";
import {
  documents,
  findCases,
  refusedModifiers,
  refusedSelectors,
  updateCases,
  upsertCases,
} from "korvessa-platform/documents/testing/cases";
import { randomId } from "korvessa-platform/random";
import { describe, expect, test } from "vitest";

/** What everybody who keeps documents must do alike, as tests: the table of cases, and the rules around it. */
export function checkTables(open: () => Tables): void {
  // The random name gives each test an empty table even where `open` returns the same store again.
  const openTable = (unique: readonly (readonly string[])[] = []) =>
    open().open(`things-${randomId()}`, { unique });

  test.each(findCases)("finds: %s", (_, query, expected) => {
    const table = openTable();
    // Insertion order matters: cases without a sort, and ties within one, expect it back.
    for (const document of documents) table.insert(document);
    expect(table.find(query).map(({ _id }) => _id)).toEqual(expected);
    expect(table.count(query)).toBe(expected.length);
  });

  test.each(updateCases)("updates: $name", ({ before, selector = {}, modifier, options, after }) => {
    const table = openTable();
    table.insert({ _id: "one", ...before });
    // The id comes first and the selector of the case is added to it, so both must hold.
    table.update({ _id: "one", ...selector }, modifier, options);
    expect(table.find({ selector: { _id: "one" } })).toEqual([{ _id: "one", ...after }]);
  });

  describe("writes", () => {
    test("an upsert inserts when it finds nothing, and says so", () => {
      for (const [selector, modifier, inserted] of upsertCases) {
        const table = openTable();
        const { numberAffected, insertedId } = table.update(selector, modifier, { upsert: true });
        expect(numberAffected).toBe(1);
        expect(table.find({ selector: {} })).toEqual([{ ...inserted, _id: insertedId }]);
      }
    });

    test("one document is updated, or all with `multi`; all that match are removed", () => {
      const table = openTable();
      for (const _id of ["a", "b", "c"]) table.insert({ _id, n: _id === "c" ? 2 : 1 });
      // Both a and b match, but without `multi` only a, the first inserted, gets x.
      expect(table.update({ n: 1 }, { $set: { x: 1 } })).toEqual({ numberAffected: 1 });
      expect(table.update({ n: 1 }, { $set: { y: 1 } }, { multi: true })).toEqual({ numberAffected: 2 });
      expect(table.find({ selector: {} })).toEqual([
        { _id: "a", n: 1, x: 1, y: 1 },
        { _id: "b", n: 1, y: 1 },
        { _id: "c", n: 2 },
      ]);
      expect(table.remove({ n: 1 })).toBe(2);
      expect(table.remove({ n: 1 })).toBe(0);
      expect(table.count({ selector: {} })).toBe(1);
    });

    test("what is refused leaves nothing behind", () => {
      const table = openTable([["person", "event.id"]]);
      const one = { _id: "one", a: [1], b: 1, person: "p", event: { id: "e" } };
      table.insert(one);
      // This one and "three" share a person and lack "event.id", and both must be accepted: an
      // incomplete key does not collide.
      table.insert({ _id: "two", person: "p" });
      table.insert({ _id: "three", person: "p" });
      for (const [selector, named] of refusedSelectors) expect(() => table.find({ selector })).toThrow(named);
      for (const [modifier, named] of refusedModifiers)
        expect(() => table.update({ _id: "one" }, modifier)).toThrow(named);
      // Has no person, so only the id can be the duplicate.
      expect(() => table.insert({ _id: "one" })).toThrow(DuplicateKeyError);
      expect(() => table.insert({ ...one, _id: "four" })).toThrow(/person and event.id/);
      // Both documents would get the key of "one". The comparison below shows that neither keeps a
      // partial change.
      expect(() =>
        table.update({ _id: { $ne: "one" } }, { $set: { "event.id": "e" } }, { multi: true }),
      ).toThrow(DuplicateKeyError);
      expect(table.find({ selector: {} })).toEqual([
        one,
        { _id: "two", person: "p" },
        { _id: "three", person: "p" },
      ]);
    });

    test("readers and writers keep their own copies", () => {
      const table = openTable();
      const document = { _id: "one", list: [1] };
      table.insert(document);
      document.list.push(2);
      // Overwrites the found documents, as the push above changed the inserted one; the table must
      // still hold [1].
      for (const found of table.find({ selector: {} })) found["list"] = [];
      expect(table.find({ selector: {}, fields: { list: 1 } })).toEqual([{ _id: "one", list: [1] }]);
    });

    test("what happens as a whole is seen as a whole, or not at all", () => {
      const tables = open();
      const table = tables.open(`things-${randomId()}`);
      for (const _id of ["a", "b", "c"]) table.insert({ _id });
      const ids = () => table.find({ selector: {} }).map(({ _id }) => _id);
      const fail = () => {
        table.remove({ _id: "a" });
        table.insert({ _id: "d" });
        // A block sees its own writes before it ends. Only c and d are asked for, because b is
        // there in the first run and gone in the nested one.
        expect(ids()).toEqual(expect.arrayContaining(["c", "d"]));
        throw new Error("refused");
      };
      expect(() => tables.atomic(fail)).toThrow("refused");
      expect(ids()).toEqual(["a", "b", "c"]);
      tables.atomic(() => {
        table.remove({ _id: "b" });
        // The inner failure undoes only its own steps: a returns and d vanishes, while the outer
        // removal of b stays.
        expect(() => tables.atomic(fail)).toThrow("refused");
      });
      expect(ids()).toEqual(["a", "c"]);
    });
  });
}
