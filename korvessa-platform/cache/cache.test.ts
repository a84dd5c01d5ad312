/*
 * Checks a cache through the two ways by which documents reach it: writes on a table, and messages
 * that a replica takes between `begin` and `end`. What the table answers is then held against what
 * its watchers and observers were told. One test does so with random writes; the others play short
 * fixed scenes with simulated calls, messages that do not fit and quiet puts. Each of these tests
 * makes its own caches, so none depends on another having run.
 */
import { Cache } from "korvessa-platform/cache/cache";
import { type DataStep, ServerData } from "korvessa-platform/client/server-data";
import type { Query } from "korvessa-platform/collection/table";
import { checkTables } from "korvessa-platform/documents/testing/check-tables";
import { seeded } from "korvessa-platform/testing/seeded";
import type { Document } from "korvessa-platform/documents/types";
import { equalValues } from "korvessa-platform/documents/values";
import { expect, onTestFinished, test, vi } from "vitest";

checkTables(() => new Cache());

const all: Query = { selector: {} };

test("whatever is written, and however: a live answer is what a search finds, and who watches it is told", () => {
  const { below, chance, pick } = seeded(11);
  const cache = new Cache();
  const table = cache.open("people");
  const replica = cache.replica("people");
  const server = new Map<string, Document>();
  const id = () => `p${below(30)}`;
  const fields = () => ({ name: pick(["Ada", "ada", "Bob", "Cleo"]), n: below(6), tags: [pick(["x", "y"])] });

  const receive = (reset: boolean) => {
    replica.begin(3, reset);
    if (reset)
      for (const [one, document] of server) replica.message({ msg: "added", id: one, fields: document });
    // The set drops ids drawn twice, so a batch has one to three of these messages. What the table
    // holds decides their kind: a document that is there is never added again, and a missing one
    // is neither changed nor removed.
    for (const one of new Set([id(), id(), id()]))
      if (!table.read(one)) replica.message({ msg: "added", id: one, fields: fields() });
      else if (chance(0.5)) replica.message({ msg: "removed", id: one });
      else replica.message({ msg: "changed", id: one, fields: { n: below(6), tags: undefined } });
    replica.end();
    server.clear();
    // From here on the server is taken to have what the table shows now, local writes included.
    // Local writes that follow are not in it until the next batch, so a reset before then has to
    // undo them.
    for (const document of table.find(all)) server.set(document._id, document);
  };
  const writes: readonly (() => void)[] = [
    () => table.update({ _id: id() }, { $set: fields() }, { upsert: true }),
    () => table.update({ tags: "x" }, { $inc: { n: 1 } }, { multi: chance(0.3) }),
    () => table.remove({ _id: id() }),
    () => receive(false),
    () => receive(true),
    () => {
      // Both writes have happened when this throws, so the cache must take them back in reverse
      // order. The answers then equal those from before the step.
      const fail = () => {
        table.remove({ n: below(6) });
        table.update({}, { $set: { name: "Eve" } }, { multi: true });
        throw new Error("refused");
      };
      expect(() => cache.atomic(fail)).toThrow("refused");
    },
    () => {
      // The put alone would leave the watchers waiting for a later write, while the loop below
      // expects their call within the same step.
      table.putQuietly("quiet", { _id: "quiet", ...fields() });
      table.announce();
    },
  ];

  // The third query shows the second to the fifth match. If the first of six goes, the third to
  // the sixth are shown, so a document outside the window can change the answer too.
  const queries: readonly Query[] = [
    all,
    { selector: { n: { $gt: 2 } }, sort: { name: 1, n: -1 } },
    { selector: { tags: "x" }, sort: [["n", 1]], skip: 1, limit: 4 },
    { selector: { name: { $in: ["Ada", "Bob"] } }, limit: 3 },
  ];
  /** The same question in other words, which nobody keeps an answer to. */
  const search = (query: Query, step: number) =>
    table.find({ ...query, selector: { $and: [query.selector, { step: { $ne: step } }] } });

  let superfluous = 0;
  for (let step = 0; step < 1500; step++) {
    const watched = queries.map((query) => {
      const changed = vi.fn<() => void>();
      return { query, before: search(query, step), changed, stop: table.watch(query, changed) };
    });
    pick(writes)();
    for (const { query, before, changed, stop } of watched) {
      // No document has a field `step`, so the added condition excludes none. With the sign
      // turned, the selector differs from the one used before the write from step 1 on, and no
      // answer kept for that one can hide a mistake.
      const after = search(query, -step);
      expect(table.find(query)).toEqual(after);
      const ids = (documents: readonly Document[]) => documents.map(({ _id }) => _id);
      const isSame = equalValues(before, after) && equalValues(ids(before), ids(after));
      const calls = changed.mock.calls.length;
      // A call without a visible change is only counted, whereas a changed answer must bring
      // exactly one. Step and query stand in that comparison so that a failure names them.
      if (isSame) superfluous += calls;
      else expect([step, query, calls]).toEqual([step, query, 1]);
      stop();
    }
  }
  // Several changes of one batch can pass through a window and leave it as it was.
  expect(superfluous).toBeLessThan(20);
});

/** The documents as a connection brings them, and what an unsorted list in the page shows, state by state. */
function page(...documents: readonly Document[]) {
  const cache = new Cache();
  const table = cache.open("notes");
  const data = new ServerData(cache.replicas);
  const receive = (...steps: readonly DataStep[]) => data.apply(steps);
  // Comes before the first `texts()` and `watch`, so `shown` begins with the loaded list and not
  // with an empty one.
  receive(
    ...documents.map(
      ({ _id, ...fields }) => ({ msg: "added", collection: "notes", id: _id, fields }) as const,
    ),
  );
  const texts = () => table.find(all).map(({ text }) => text);
  const shown = [texts()];
  // Asks to be told again after each call, so that later states are recorded as well.
  const follow = () => {
    shown.push(texts());
    table.watch(all, follow);
  };
  table.watch(all, follow);
  return { table, data, receive, shown };
}

const changed = (text: string): DataStep => ({
  msg: "changed",
  collection: "notes",
  id: "a",
  fields: { text },
  cleared: [],
});
const settled = (call: string): DataStep => ({ msg: "settled", call });

const notes = [
  { _id: "a", text: "old" },
  { _id: "b", text: "other" },
];

test("a simulated write stays until the server's word is complete, and nothing flickers", () => {
  const accepted = page(...notes);
  accepted.data.simulate("1", () => accepted.table.update({ _id: "a" }, { $set: { text: "new" } }));
  accepted.receive(changed("new"));
  accepted.receive(settled("1"));
  // Two states only: the server's own "new" and the end of the call change nothing that the page
  // shows.
  expect(accepted.shown).toEqual([
    ["old", "other"],
    ["new", "other"],
  ]);

  const refused = page(...notes);
  refused.data.simulate("1", () => refused.table.remove({ _id: "a" }));
  refused.receive(settled("1"));
  // The call ends without any change from the server, so the removal is withdrawn. The document
  // returns to its place before "other", not to the end.
  expect(refused.shown).toEqual([["old", "other"], ["other"], ["old", "other"]]);

  const overtaken = page(...notes);
  overtaken.data.simulate("1", () => overtaken.table.update({ _id: "a" }, { $set: { text: "mine" } }));
  overtaken.data.simulate("2", () => overtaken.table.update({ _id: "a" }, { $set: { text: "mine too" } }));
  // Call 2 is still open here. The list must stay at "mine too", though the server has only come
  // as far as "mine".
  overtaken.receive(changed("mine"), settled("1"));
  overtaken.receive(changed("mine too"), changed("theirs"), settled("2"));
  expect(overtaken.shown.map(([text]) => text)).toEqual(["old", "mine", "mine too", "theirs"]);
});

test("messages that do not fit are tolerated, and documents of the change feed survive a reset", () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
  onTestFinished(() => warn.mockRestore());
  const cache = new Cache();
  const table = cache.open("pages");
  const replica = cache.replica("pages");
  // Put into the table directly, not by a replica. The `added` below then meets it: `style` is
  // merged to a 1 and b 2, while the list is replaced as a whole by `[3]`.
  table.put("fed", { _id: "fed", __noReset: true, style: { a: 1, b: 1 }, list: [1, 2] });
  replica.begin(4, false);
  replica.message({ msg: "added", id: "fed", fields: { style: { b: 2 }, list: [3] } });
  replica.message({ msg: "changed", id: "none", fields: { a: 1 } });
  replica.message({ msg: "removed", id: "none" });
  // Unlike the two messages before it, this one gives no warning, and no document "none" comes of
  // it.
  replica.message({ msg: "replace", id: "none", replace: { _id: "none" } });
  // Such field names are taken literally: `a.b` stays one key and is not read as a path.
  replica.message({ msg: "added", id: "published", fields: { "a.b": 1, $c: 2 } });
  replica.end();
  const fed = { _id: "fed", __noReset: true, style: { a: 1, b: 2 }, list: [3] };
  expect(table.find(all)).toEqual([fed, { _id: "published", "a.b": 1, $c: 2 }]);
  expect(warn.mock.calls).toEqual([
    ["Expected not to find a document already present for an add", "pages"],
    ["Expected to find a document to change", "pages"],
    ["Expected to find a document already present for removed", "pages"],
  ]);
  // A reset without documents removes "published"; `__noReset` keeps the other one.
  replica.begin(0, true);
  replica.end();
  expect(table.find(all)).toEqual([fed]);
});

test("what is put quietly is found at once, and seen by live queries with the next word", () => {
  const table = new Cache().open("pages");
  const added = vi.fn<(document: Document) => void>();
  table.observe(all, { added });
  table.putQuietly("one", { _id: "one" });
  expect(table.find(all)).toEqual([{ _id: "one" }]);
  expect(added).not.toHaveBeenCalled();
  table.insert({ _id: "two" });
  // The insert announces the table, and with it the earlier put, so the observer hears of both in
  // the order in which they were written.
  expect(added.mock.calls.map(([{ _id }]) => _id)).toEqual(["one", "two"]);
});
