/*
 * Checks the store from outside, through its tables, live queries, batches, reader and migrations.
 * Tables of cases say what queries and writes mean, and they run with and without indexes and
 * within a transaction, since neither may change an answer. Many of the other tests open several
 * stores on one folder, which stand for processes of different versions that work on the same
 * data. Failures are brought about by spies that break a single call, after which the real method
 * answers again. Where work goes on in the background, a test waits for the stored plan or moves a
 * faked clock instead of trusting to time.
 */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { expect, onTestFinished, test, vi } from "vitest";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import {
  type AtomicOptions,
  type Indexes,
  StoreAwayError,
  type Table,
} from "korvessa-platform/collection/table";
import {
  documents,
  findCases,
  refusedModifiers,
  refusedSelectors,
  updateCases,
  upsertCases,
} from "korvessa-platform/documents/testing/cases";
import type { Document } from "korvessa-platform/documents/types";
import { parse } from "korvessa-platform/ejson";
import type { Change } from "korvessa-platform/live/change";
import { autorun } from "korvessa-platform/reactivity/computation";
import { eachInBatches, inBatches } from "korvessa-platform/store/batches";
import { type Migration, runMigrations } from "korvessa-platform/store/migrations";
import { IN_MEMORY } from "korvessa-platform/store/engine";
import { isPostgres, testFolder, testStore } from "korvessa-platform/store/testing";
import { attempt } from "korvessa-vendor/lodash";

const ids = (found: readonly Document[]): string[] => found.map(({ _id }) => _id);

/**
 * Has an index of one field, one of two fields, a nested path, a field within list items, and
 * `name` both by value and as text, so that the cases can meet different ways to the same answer.
 */
const INDEXED: Indexes = {
  value: [["name"], ["startsAt", "size"], ["place.city"], ["removedAt"]],
  list: ["tags", "items.key"],
  text: ["name"],
};

/**
 * Only the indexes of `people` vary. `changed` has `a` indexed by value and as a list in both
 * runs, so the update cases also change indexed fields.
 */
function openCases(indexes: Indexes) {
  const store = testStore({ folder: IN_MEMORY });
  const changed = store.open("changed", { value: [["a"], ["b"]], list: ["a"] });
  return { store, table: store.open("people", indexes), changed };
}

/**
 * Runs once for a pair of fresh tables: the documents go in without being removed first, and a
 * second insert with the same `_id` would be refused.
 */
function checkCases({ table, changed }: Readonly<Record<"table" | "changed", Table>>): void {
  for (const document of documents) table.insert(document);
  for (const [name, query, found] of findCases) {
    expect(ids(table.find(query)), name).toEqual(found);
    expect(table.count(query), name).toBe(found.length);
  }
  for (const [selector, named] of refusedSelectors) expect(() => table.find({ selector })).toThrow(named);

  for (const { name, before, selector = {}, modifier, options, after } of updateCases) {
    // The table is emptied before a case, so the default selector `{}` can meet no document but
    // "one".
    changed.remove({});
    changed.insert({ _id: "one", ...before });
    changed.update(selector, modifier, options);
    // The whole table is compared, so a document that is lost or added by mistake shows as well.
    expect(changed.find({ selector: {} }), name).toEqual([{ _id: "one", ...after }]);
  }
  changed.remove({});
  for (const [selector, modifier, inserted] of upsertCases) {
    const { insertedId } = changed.update(selector, modifier, { upsert: true });
    expect(changed.find({ selector: {} })).toEqual([{ _id: insertedId, ...inserted }]);
  }
  changed.remove({});
  changed.insert({ _id: "one", a: [1], b: 1 });
  for (const [modifier, named] of refusedModifiers)
    expect(() => changed.update({ _id: "one" }, modifier)).toThrow(named);
  // One look after all refusals is enough: had one of the modifiers been applied in part before it
  // threw, this document would differ.
  expect(changed.find({ selector: {} })).toEqual([{ _id: "one", a: [1], b: 1 }]);
}

test.each([{}, INDEXED])("queries and writes mean what the table of cases says, indexed by %j", (indexes) =>
  checkCases(openCases(indexes)),
);

test("they mean the same within a transaction", () => {
  const cases = openCases(INDEXED);
  const failures: unknown[] = [];
  const check = () => {
    // The failure is caught here and kept outside. If it were thrown and the work then began anew
    // with success, the first failure would be lost.
    const failure = attempt(() => checkCases(cases));
    if (failure instanceof Error) failures.push(failure);
  };
  // Where it begins anew, each time counts.
  cases.store.atomic(check, { mayRepeat: true });
  expect(failures).toEqual([]);
});

const WAYS: readonly AtomicOptions[] = [{ mayRepeat: false }, { mayRepeat: true }];

test.each(WAYS)("a transaction is a whole, a part of it can fail alone, and none can wait: %j", (options) => {
  const store = testStore();
  const table = store.open("notes", { unique: [["communityId", "slug"]] });
  const told: string[] = [];
  // Collects what followers hear, to show below that they are told of committed writes only: "b"
  // is inserted but taken back, and must not turn up.
  store.follow((changes) => void told.push(...changes.map(({ id }) => id)));

  store.atomic(() => {
    table.insert({ _id: "a", communityId: "c", slug: "s" });
    expect(() =>
      store.atomic(() => {
        table.insert({ _id: "b" });
        // Gives "a" and "b" the same pair (c, t), so the second of them breaks the unique index.
        // The inner part is then undone as a whole: "b" is gone and "a" has its slug "s" again,
        // while the outer transaction goes on to insert "c".
        table.update({}, { $set: { communityId: "c", slug: "t" } }, { multi: true });
      }),
    ).toThrow("notes already has a document with this communityId and slug");
    table.insert({ _id: "c" });
  }, options);
  expect(() =>
    store.atomic(() => {
      table.remove({});
      throw new Error("refused");
    }, options),
  ).toThrow("refused");
  // The insert has already happened when the promise comes back, so the refusal must also undo it:
  // "d" is missing from the list below.
  expect(() => store.atomic(() => Promise.resolve(table.insert({ _id: "d" })), options)).toThrow(
    "cannot wait",
  );
  expect(() => table.insert({ _id: "a" })).toThrow("notes already has a document with this _id");
  expect(ids(table.find({ selector: {} }))).toEqual(["a", "c"]);
  expect(told).toEqual(["a", "c"]);
});

test("own writes are told at once, in order, with the document before and after", () => {
  const store = testStore();
  const table = store.open("notes");
  const told: Pick<Change, "before" | "after">[] = [];
  // The condition lets only the insert of "a" be answered. Without it the follower would answer
  // later changes too, its own insert among them, and the second "answer" would be refused for its
  // `_id`.
  store.follow(([change]) => {
    // Who writes in answer to a change hears of it after the present one.
    if (change?.id === "a" && !change.before) table.insert({ _id: "answer" });
  });
  store.follow((changes) => void told.push(...changes.map(({ before, after }) => ({ before, after }))));
  const given = { _id: "a", n: 1 };
  table.insert(given);
  // Changes the caller's object after the insert. The `$set` to 1 below then has nothing to
  // change, which holds only if the store kept the value it was given, not the object.
  given.n = 5;
  table.update({ _id: "a" }, { $set: { n: 1 } });
  table.update({ _id: "a" }, { $inc: { n: 1 } });
  table.remove({ _id: "a" });
  // Five writes make four changes, because the `$set` that leaves `n` at 1 is not told. "answer"
  // was written while the first change was being told, yet the second follower hears of it after
  // "a".
  expect(told).toEqual([
    { before: undefined, after: { _id: "a", n: 1 } },
    { before: undefined, after: { _id: "answer" } },
    { before: { _id: "a", n: 1 }, after: { _id: "a", n: 2 } },
    { before: { _id: "a", n: 2 }, after: undefined },
  ]);
});

test("a live query that began in a transaction forgets what was taken back", () => {
  const store = testStore();
  const table = store.open("notes");
  table.insert({ _id: "kept" });
  const shown = new Set<string>();
  const observe = () =>
    table.observe(
      { selector: {} },
      { added: ({ _id }) => void shown.add(_id), removed: ({ _id }) => void shown.delete(_id) },
    );
  const fail = () => {
    table.insert({ _id: "undone" });
    table.remove({ _id: "kept" });
    observe();
    // Within the transaction the query starts from its state: "undone" is there and "kept" is not.
    // After the rollback the observer must hear both reversed, a removal of "undone" and an
    // addition of "kept", though it was never told of "kept" before.
    expect([...shown]).toEqual(["undone"]);
    throw new Error("refused");
  };
  expect(() => store.atomic(fail)).toThrow("refused");
  expect([...shown]).toEqual(["kept"]);
});

test("a computation reads what it has just written, also before that is committed", () => {
  const store = testStore();
  const notes = new DocumentCollection("notes");
  const counts: number[] = [];
  const read = () => void counts.push(notes.find({}).fetch().length);
  autorun(() => {
    read();
    notes.insert({ text: "one" });
    read();
    store.atomic(() => {
      notes.insert({ text: "two" });
      read();
    });
  }).stop();
  // Three reads and no more: the inserts have not made the computation run again by the time it is
  // stopped.
  expect(counts).toEqual([0, 1, 2]);
});

test("names from outside never become SQL", () => {
  const store = testStore({ folder: IN_MEMORY });
  // Names of collections and of indexed fields are refused outright when they hold such signs,
  // whereas an `_id` is a value and may hold anything.
  expect(() => store.open('x" (a); DROP TABLE changes; --')).toThrow("no name of a collection");
  expect(() => store.open("notes", { value: [['a" DESC']] })).toThrow("no name of a field");
  store.open("notes").insert({ _id: `'; DROP TABLE "notes"` });
  // "notes" exists since the line above, and SQLite does not tell the names of tables apart by
  // case.
  expect(() => store.open("Notes")).toThrow("differ by case");
  // Unlike the fields of an index, odd field names in a selector or a sort are no error; they just
  // match nothing.
  const selector = { 'a") OR 1 --': "x", "b'": 1 };
  expect(store.open("notes").find({ selector, sort: { 'c"': 1 } })).toEqual([]);
});

test("an index that is declared later is built beside the work, while an older process goes on writing", async () => {
  const folder = testFolder();
  const old = testStore({ folder });
  const older = old.open("meetings", { value: [["startsAt"]] });
  // Has to be a multiple of 100, for the even shares counted below, and above 907, for the
  // document that is expected first. It is also large enough that the index is still being filled
  // when `open` returns.
  const COUNT = isPostgres ? 1200 : 6000;
  const make = (number: number) => ({
    _id: `m${number}`,
    name: `Session ${number} on growth`,
    forum: number % 100,
    tags: [`t${number % 50}`],
  });
  old.atomic(() => {
    for (let number = 0; number < COUNT; number++) older.insert(make(number));
  });

  const store = testStore({ folder });
  const table = store.open("meetings", { value: [["forum", "name"]], list: ["tags"], text: ["name"] });
  expect(table.isFilling).toBe(true);
  // With 6000 documents, forum 7 has 60 and tag "t7" has 120, plus the extra ones. Only number 17
  // matches the pattern, as in "Session 117" the "17" does not follow the space. Names sort as
  // text, so downwards "Session 907" comes before "Session 5907".
  const check = (extra: number) => {
    expect(table.count({ selector: { forum: 7 } })).toBe(COUNT / 100 + extra);
    expect(table.count({ selector: { tags: "t7" } })).toBe(COUNT / 50 + extra);
    expect(table.count({ selector: { name: /SION 17 ON/i } })).toBe(1);
    expect(ids(table.find({ selector: { forum: 7 }, sort: { name: -1 }, limit: 1 }))).toEqual(["m907"]);
  };
  check(0);
  // It has forum 7 and tag "t7", so it counts as one extra, while its name "A" neither matches the
  // pattern nor comes first in the sort. It must be found while the index is being filled and,
  // once, afterwards.
  older.insert({ ...make(7), _id: "late", name: "A" });
  check(1);
  await vi.waitFor(() => expect(table.isFilling).toBe(false));
  check(1);
  // What the older process writes is indexed too, and a list in an ordered field is found out by all.
  older.insert({ ...make(7), _id: "later", name: "B" });
  // "m7" keeps forum 7 within its list, so the count for 7 stays at 60 + 2 and only the count for
  // 8 grows, to 61.
  older.update({ _id: "m7" }, { $set: { forum: [7, 8] } });
  check(2);
  expect(table.count({ selector: { forum: 8 } })).toBe(COUNT / 100 + 1);
});

test.each(["the data was out of reach", "the call was refused"])(
  "a collection gets its new indexes, also when %s as it was first used",
  async (why) => {
    const folder = testFolder();
    const indexes = { value: [["name"]] };
    const old = testStore({ folder });
    old.open("people").insert({ _id: "a", name: "Ada" });
    const store = testStore({ folder });
    if (why === "the call was refused") {
      const refuse = () => {
        store.open("people", indexes);
        throw new Error("refused");
      };
      expect(() => store.atomic(refuse, { mayRepeat: true })).toThrow("refused");
    } else {
      // Bound before the spy is set, so that `lose` calls the real method and not the mock again.
      const atomic = store.atomic.bind(store);
      const lose = <Result>(work: () => Result) =>
        atomic((): Result => {
          // The work is done and then undone by the throw, as when the connection is lost before
          // the commit.
          work();
          throw new StoreAwayError("no way there");
        });
      // The table is changed first, then its documents are indexed.
      vi.spyOn(store, "atomic").mockImplementationOnce(atomic).mockImplementationOnce(lose);
      store.open("people", indexes);
    }
    // Nobody opens the collection again until the plan is complete, so the store has to try again
    // by itself. The plan is read through `old`, which shows that it was stored and is not just
    // known to the store that made it.
    await vi.waitFor(() => {
      const plan = old.readLayout("people")?.plan;
      expect([plan?.value, plan?.filling]).toEqual([indexes.value, undefined]);
    });
    expect(store.open("people").find({ selector: { name: "Ada" } })).toHaveLength(1);
  },
);

test("a collection gets its new indexes when somebody has mended what was in their way", () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const folder = testFolder();
  const indexes = { value: [["name"]] };
  testStore({ folder }).open("people").insert({ _id: "a", name: "Ada" });
  const store = testStore({ folder });
  const open = () => store.open("people", indexes);
  // Only the first call fails. The second `open` already answers queries, and after the faked
  // minute the plan has to hold the index.
  vi.spyOn(store, "openLayout").mockImplementationOnce(() => {
    throw new Error("The disk is full");
  });
  expect(open).toThrow("full");
  expect(open().find({ selector: { name: "Ada" } })).toHaveLength(1);
  vi.advanceTimersByTime(60_000);
  expect(store.readLayout("people")?.plan).toMatchObject(indexes);
});

test("a server gets back the indexes that an older version has dropped, and finishes what a command has begun", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  vi.spyOn(console, "warn").mockReturnValue();
  onTestFinished(() => void vi.useRealTimers());
  const folder = testFolder();
  const store = testStore({ folder });
  const notes = store.open("notes", { value: [["name"]], unique: [["code"]], list: ["tags"] });
  notes.insert({ _id: "a", name: "Ada", tags: ["x"] });
  // The count by tag has to be right even while its index is gone. Only then is the clock moved,
  // by ten minutes, and the plan awaited without `filling`.
  const untilIndexed = async (value: Indexes["value"]) => {
    expect(notes.count({ selector: { tags: "x" } })).toBe(1);
    vi.advanceTimersByTime(600_000);
    const plan = () => store.readLayout("notes")?.plan;
    await vi.waitFor(() => expect(plan()?.filling).toBeUndefined());
    // Whoever has dropped a unique index may need to.
    expect(plan()).toMatchObject({ value, unique: [], list: ["tags"] });
  };
  const older = testStore({ folder }).open("notes", { value: [["place"]] });
  expect(store.readLayout("notes")?.plan).toMatchObject({ value: [["place"]], list: [] });
  // The server adds its `name` behind the `place` of the older version and takes nothing away. The
  // unique index on `code` stays dropped.
  await untilIndexed([["place"], ["name"]]);
  // Nor do they go on taking each other's away.
  expect(older.count({ selector: { tags: "x" } })).toBe(1);
  await untilIndexed([["place"], ["name"]]);

  const command = testStore({ folder });
  const atomic = command.atomic.bind(command);
  const breakOff = () => {
    throw new StoreAwayError("it ends");
  };
  // The table is changed first, then its documents are indexed.
  vi.spyOn(command, "atomic").mockImplementationOnce(atomic).mockImplementationOnce(breakOff);
  command.open("notes", { value: [["name"], ["size"]], list: ["tags"] });
  await command.close();
  // The command is closed with its indexes declared but not filled, so the rest is left to the
  // server.
  expect(store.readLayout("notes")?.plan.filling).toBeDefined();
  await untilIndexed([["name"], ["size"]]);

  // What a newer version has indexed in another form is left to it.
  const plan = JSON.stringify({ ...store.readLayout("notes")?.plan, value: [], textForm: 99 });
  store.engine.run("UPDATE collections SET plan = ? WHERE name = 'notes'", [plan]);
  testStore({ folder })
    .open("notes")
    .insert({ _id: "b", name: ["Bo"] });
  await untilIndexed([]);
});

test("who searches while another process changes a table twice finds what is there", () => {
  const folder = testFolder();
  const store = testStore({ folder });
  const notes = store.open("notes", { value: [["name"], ["place"]] });
  notes.insert({ _id: "a", name: "Ada" });
  const other = testStore({ folder });
  other.open("notes").insert({ _id: "b", name: ["Bo"] });
  // A list in an ordered field changes the layout, so "b" causes the first change and "c" the
  // second. Handing this layout out once puts the store between the two: what it reads anew is
  // outdated already, and it has to notice that and read again.
  const between = other.readLayout("notes");
  other.open("notes").insert({ _id: "c", place: ["here"] });
  vi.spyOn(store, "readLayout").mockReturnValueOnce(between);
  expect(ids(notes.find({ selector: { name: "Ada" } }))).toEqual(["a"]);
});

test("texts that an earlier version has indexed in another form are indexed anew", async () => {
  const folder = testFolder();
  const old = testStore({ folder });
  const people = old.open("people", { text: ["slug"] });
  old.atomic(() => {
    for (let number = 0; number < 250; number++)
      people.insert({ _id: `p${number}`, slug: "michal", name: `Michał ${number}` });
    // Makes the plan look like that of an earlier version: it has no `textForm` and claims an
    // index on `name`, though the entries were made from `slug`. Who relied on them would look for
    // "michal 24" among texts that are all "michal".
    const { textForm: _, ...plan } = old.readLayout("people")?.plan ?? {};
    const given = JSON.stringify({ ...plan, text: ["name"] });
    old.engine.run("UPDATE collections SET plan = ? WHERE name = 'people'", [given]);
  });
  await old.close();

  const store = testStore({ folder });
  const find = () => store.open("people").count({ selector: { name: { $contains: "michal 24" } } });
  // The 11 are number 24 and numbers 240 to 249; "Michał 124" does not contain "michal 24". The
  // answer has to be the same before the index is declared, while it is made and when it is done.
  expect(find()).toBe(11);
  store.open("people", { text: ["name"] });
  expect(find()).toBe(11);
  await store.indexed("people");
  expect(store.readLayout("people")?.textIndex("name")).toBeDefined();
  expect(find()).toBe(11);
});

test("large work leaves others their turn, and goes on after a stop", async () => {
  const store = testStore();
  const table = store.open("notes");
  let turns = 0;
  // The timer can fire only when the work gives up the thread, so it counts the pauses between
  // batches.
  const timer = setInterval(() => turns++, 1);
  const COUNT = isPostgres ? 1000 : 20_000;
  const numbers = Array.from({ length: COUNT }, (_, number) => number);
  await inBatches(store, numbers, (number) => table.insert({ _id: `n${number}`, number, times: 0 }));
  clearInterval(timer);
  // How many depends on the machine. Work in one piece would leave them one.
  expect(turns).toBeGreaterThan(5);
  expect(table.count({ selector: {} })).toBe(numbers.length);

  const options = { mark: "count" };
  const count = (stopAt: number) =>
    eachInBatches(
      store,
      "notes",
      { number: { $gte: COUNT / 2 } },
      ({ _id, number }) => {
        if (number === stopAt) throw new Error("stopped");
        table.update({ _id }, { $inc: { times: 1 } });
      },
      options,
    );
  // With 20,000 documents the work covers numbers 10,000 to 19,999 and breaks off at 19,000. The
  // batches finished by then stay written, together with the mark.
  await expect(count(0.95 * COUNT)).rejects.toThrow("stopped");
  expect(table.count({ selector: { times: 1 } })).toBeGreaterThan(0);
  // No document has the number -1, so this run goes to the end. Exactly 10,000 must have `times`
  // at 1: one counted twice would stand at 2, one passed over at 0.
  await count(-1);
  expect(table.count({ selector: { times: 1 } })).toBe(COUNT / 2);
});

test("a long work can begin anew at any place, and passes over what was removed meanwhile", () => {
  const table = testStore().open("notes", { value: [["kind"]] });
  for (const _id of ["a", "b", "c", "d"]) table.insert({ _id, kind: _id === "d" ? 2 : 1 });
  const selector = { kind: 1 };
  // Follows the table from one match to the next, handing on the number of the last one found.
  // Starting after 0 means from the beginning.
  const walk = (after = 0): string[] => {
    const next = table.next(selector, after);
    return next ? [next.document._id, ...walk(next.number)] : [];
  };
  const first = table.next(selector, 0)?.number ?? 0;
  table.remove({ _id: "b" });
  // The place after "a" stays valid though "b", the next match, is gone: the walk goes on with
  // "c", and "d" is of another kind.
  expect(walk(first)).toEqual(["c"]);
  expect(walk()).toEqual(["a", "c"]);
});

test("what turns out to write nothing needs no transaction", () => {
  const store = testStore();
  const table = store.open("notes");
  table.insert({ _id: "a", text: "old" });
  const bring = (text: string) => () =>
    store.atomic(() => {
      const [note] = table.find({ selector: { _id: "a" } });
      if (note?.["text"] !== text) table.update({ _id: "a" }, { $set: { text } });
      return text;
    });
  // The result comes wrapped in an object, so that work which returns undefined can be told from
  // work that wanted to write.
  expect(store.ifUnwritten(bring("old"))).toEqual({ result: "old" });
  expect(store.ifUnwritten(bring("new"))).toBeUndefined();
  // Also when somebody on the way takes the refusal for a failure of his own.
  expect(store.ifUnwritten(() => attempt(bring("new")))).toBeUndefined();
  // The attempts to write "new" have left nothing behind. The caller has to run the work again in
  // the ordinary way, as the next line does.
  expect(table.find({ selector: {} })).toEqual([{ _id: "a", text: "old" }]);
  bring("new")();
  expect(table.find({ selector: {} })).toEqual([{ _id: "a", text: "new" }]);
});

test("long reading happens in a thread of its own", async () => {
  const store = testStore();
  const table = store.open("people");
  const bornAt = new Date(5);
  store.atomic(() => {
    for (let number = 0; number < 2000; number++)
      table.insert({ _id: `p${number}`, team: number % 4, bornAt });
  });
  const { reader } = store;
  const selector = { team: 3 };
  expect(await reader.count("people", { selector })).toBe(500);
  // The date has to come back from the thread as a `Date`, not as text. Of 2000 documents in four
  // teams, team 3 has 500, and "p3" is the first.
  expect(await reader.find("people", { selector, limit: 1 })).toEqual([{ _id: "p3", team: 3, bornAt }]);
  const pipeline = [{ $match: { team: { $in: [1, 2] } } }, { $group: { _id: "$team", size: { $sum: 1 } } }];
  expect(await reader.aggregate("people", pipeline)).toEqual(table.aggregate(pipeline));
  const file = join(testFolder(), "people.jsonl");
  expect(await reader.export("people", selector, file)).toBe(500);
  const lines = (await readFile(file, "utf8")).trimEnd().split("\n");
  // The file has one document a line in EJSON, so parsing brings the dates back and the lines
  // equal what the table finds itself.
  expect(lines.map(parse)).toEqual(table.find({ selector }));
  // An export does not overwrite: the file from the first one is still there.
  await expect(reader.export("people", selector, file)).rejects.toThrow("EEXIST");
  await expect(reader.count("people", { selector: { $where: "1" } })).rejects.toThrow("$where");
});

test("stored data is changed once, by one of those who start; an older program refuses newer data", async () => {
  const folder = testFolder();
  testStore({ folder }).open("notes").insert({ _id: "a", n: 1 });
  const step = (number: number): Migration => ({
    number,
    name: `add ${number}`,
    async run(store) {
      // The pause keeps the first store busy in the middle of a step while the other two arrive.
      await wait(50);
      store.open("notes").update({ _id: "a" }, { $inc: { n: number } });
    },
  });
  const steps = [step(1), step(2)];
  const stores = [testStore({ folder }), testStore({ folder }), testStore({ folder })];
  await Promise.all(stores.map((store) => runMigrations(store, steps)));
  // 1 + 1 + 2 = 4. Had each of the three stores run both steps, it would be 10.
  expect(stores[0]?.open("notes").find({ selector: {} })).toEqual([{ _id: "a", n: 4 }]);
  await expect(runMigrations(testStore({ folder }), [step(1)])).rejects.toThrow("newer than this program");
});

test("a migration runs also where one with its number or a higher one was done before; two of one number are refused", async () => {
  const folder = testFolder();
  const done: string[] = [];
  const step = (number: number, name: string): Migration => ({
    number,
    name,
    run: () => void done.push(name),
  });
  const open = () => testStore({ folder });
  await runMigrations(open(), [step(1, "first"), step(3, "theirs")]);
  // Theirs has got another number when ours was merged.
  const merged = [step(4, "theirs"), step(3, "ours"), step(2, "late"), step(1, "first")];
  await runMigrations(open(), merged);
  await runMigrations(open(), merged);
  // "theirs" is known by its name and does not run again as number 4. "late" runs although number
  // 3 was done before, and "ours" although a 3 was; the two go by number, not by their place in
  // the list. The second run with the same list adds nothing.
  expect(done).toEqual(["first", "theirs", "late", "ours"]);
  const twice = runMigrations(open(), [step(1, "first"), step(5, "one"), step(5, "other")]);
  await expect(twice).rejects.toThrow('5 "one" and 5 "other"');
});
