import { chmodSync, mkdirSync, readdirSync, renameSync, rmSync, statSync, writeFileSync } from "node:fs";
import { basename, join } from "node:path";
import { expect, onTestFinished, test, vi } from "vitest";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { autorun, settle } from "korvessa-platform/reactivity/computation";
import { type BackupOptions, backUp, backUpDaily, restore } from "korvessa-platform/store/backup";
import { IN_MEMORY } from "korvessa-platform/store/engine";
import { leave } from "korvessa-platform/store/move";
import { openPlace } from "korvessa-platform/store/open";
import { openStore } from "korvessa-platform/store/store";
import { embeddedStore, testFolder } from "korvessa-platform/store/testing";

test("a reading thread that fails tells whoever asked, and the next question starts another", async () => {
  const folder = testFolder();
  const store = embeddedStore({ folder });
  store.open("notes").insert({ _id: "a" });
  const said = vi.spyOn(console, "error").mockReturnValue();
  onTestFinished(() => said.mockRestore());
  renameSync(folder, `${folder}-away`);
  writeFileSync(folder, "");
  await expect(store.reader.count("notes", { selector: {} })).rejects.toThrow("ended before it answered");
  rmSync(folder);
  renameSync(`${folder}-away`, folder);
  expect(await store.reader.count("notes", { selector: {} })).toBe(1);
});

test("what the database refuses the reading thread is said in its words", async () => {
  const folder = testFolder();
  const store = embeddedStore({ folder });
  await expect(store.reader.copyTo(join(folder, "away", "copy.db"))).rejects.toThrow(
    "unable to open database",
  );
});

test("a store that can only be read says so", () => {
  vi.spyOn(console, "error").mockReturnValueOnce(undefined);
  const [store, broken] = [embeddedStore(), embeddedStore()];
  broken.engine.execute("PRAGMA query_only = ON");
  onTestFinished(() => broken.engine.execute("PRAGMA query_only = OFF"));
  expect([store.isWritable, broken.isWritable]).toEqual([true, false]);
});

test("a backup taken under load restores, and data in use is not replaced", async () => {
  const folder = testFolder();
  const store = embeddedStore({ folder });
  const table = store.open("pairs", { list: ["tags"] });
  let written = 0;
  const write = () =>
    store.atomic(() => {
      for (const side of ["left", "right"])
        table.insert({ _id: `${written}-${side}`, side, tags: [side], text: "x".repeat(500) });
      written++;
    });
  while (written < 3000) write();
  const timer = setInterval(write, 0);
  // The first one has to wait for its thread.
  await backUp(store);
  const answered = written;
  const backup = await backUp(store);
  clearInterval(timer);
  expect(written).toBeGreaterThan(answered);
  await expect(restore(backup, folder)).rejects.toThrow("in use");

  const other = testFolder();
  const damaged = join(testFolder(), "damaged.db");
  writeFileSync(damaged, "no database");
  await expect(restore(damaged, other)).rejects.toThrow(`"${damaged}" is no backup`);
  await restore(backup, other);
  const restored = embeddedStore({ folder: other }).open("pairs");
  const count = restored.count({ selector: { tags: "left" } });
  expect(count).toBeGreaterThanOrEqual(answered);
  expect(restored.count({ selector: { side: "right" } })).toBe(count);
  restored.insert({ _id: "next" });
});

test("one of all processes backs up, once a day; what failed or was cut off is made anew", async () => {
  const folder = testFolder();
  const stores = [embeddedStore({ folder }), embeddedStore({ folder })];
  const backups = join(folder, "backups");
  const look = (options?: BackupOptions) => stores.forEach((store) => backUpDaily(store, options)());
  const report = vi.spyOn(console, "error").mockImplementation(() => undefined);
  onTestFinished(() => {
    report.mockRestore();
    vi.useRealTimers();
  });
  look({ folder: join(folder, "store.db", "no folder") });
  await vi.waitFor(() => expect(report).toHaveBeenCalledTimes(1));

  const HOUR = 3_600_000;
  const start = Date.now();
  mkdirSync(backups);
  for (const end of ["", "-journal"])
    writeFileSync(join(backups, `store-2031-01-01T00-00-00-000Z.db.999999999${end}`), "cut off");
  const lastBackup = () => stores[0]?.engine.first("SELECT position FROM marks")?.[0];
  for (const [hour, last] of [
    [1, 1],
    [2, 1],
    [25, 25],
    // The clock was ahead.
    [1.25, 1.25],
  ] as const) {
    vi.useFakeTimers({ toFake: ["Date"], now: start + hour * HOUR });
    look();
    await vi.waitFor(() => expect(lastBackup()).toBe(start + last * HOUR));
  }
  const names = readdirSync(backups);
  expect(names).toHaveLength(3);
  expect(names.every((name) => name.endsWith(".db"))).toBe(true);
  // Of those that were made while the clock was ahead none takes the place of a new one.
  const newest = await backUp(embeddedStore({ folder }), { keep: 1 });
  expect(readdirSync(backups)).toEqual([basename(newest)]);
});

test("a slow search through many documents is told with its shape, never with its values", () => {
  let now = 0;
  const clock = vi.spyOn(performance, "now").mockImplementation(() => (now += 100));
  onTestFinished(() => clock.mockRestore());
  const slow: string[] = [];
  const store = embeddedStore({
    folder: IN_MEMORY,
    onSlow: (collection, shape) => void slow.push(collection, shape),
  });
  const table = store.open("people", { value: [["city"]] });
  store.atomic(() => {
    for (let number = 0; number <= 1000; number++) table.insert({ _id: `p${number}`, city: "Oslo" });
  });
  table.find({ selector: { city: "Oslo" } });
  store.open("events").find({ selector: { name: "hidden" } });
  table.find({ selector: { $or: [{ name: /^xy/i }, { "a.b": { $in: ["hidden"] } }] } });
  expect(slow).toEqual(["people", "{$or: [{name: ?}, {a.b: {$in: ?}}]}"]);
});

test("a number is followed without reading the documents that it counts", () => {
  const store = embeddedStore();
  keepDocumentsIn(store);
  const people = new DocumentCollection("people", { indexes: { value: [["city"]] } });
  for (const _id of ["a", "b", "c"]) people.insert({ _id, city: "Oslo", note: "long" });
  const all = vi.spyOn(store.engine, "all");
  const first = vi.spyOn(store.engine, "first");
  const counts: number[] = [];
  const counting = autorun(() => void counts.push(people.find({ city: "Oslo" }).count()));
  const asked = [...all.mock.calls, ...first.mock.calls].map(([sql]) => sql);
  expect(asked.filter((sql) => sql.includes("document"))).toEqual([]);
  const writes = [
    () => people.update("a", { $set: { note: "short" } }),
    () => people.update("b", { $set: { city: "Bergen" } }),
    () => people.insert({ _id: "d", city: "Oslo" }),
    () => people.remove("c"),
  ];
  for (const write of writes) {
    write();
    settle();
  }
  counting.stop();
  expect(counts).toEqual([3, 2, 3, 2]);
});

test("a transaction finds what is stored, whoever has written it since it was last read", () => {
  const folder = testFolder();
  const [other, store] = [embeddedStore({ folder }), embeddedStore({ folder })];
  const [theirs, table] = [other.open("notes"), store.open("notes")];
  const look = () => {
    const [byId, all] = [{ _id: "a" }, { tags: { $exists: true } }].map((selector) =>
      table.find({ selector }),
    );
    const texts = [byId, all].map((found) => found?.map(({ tags }) => String(tags)).join(";"));
    // What somebody does with an answer concerns nobody else.
    for (const { tags } of [byId, all].flatMap((found) => found ?? []))
      if (Array.isArray(tags)) tags.push("lost");
    return [...texts, table.count({ selector: { _id: "a" } })];
  };
  const twice = (tags: string, count = 1) => {
    const seen = [tags, tags, count];
    expect([look(), look()]).toEqual([seen, seen]);
  };
  table.insert({ _id: "a", tags: ["first"] });
  store.atomic(() => twice("first"));
  theirs.update({ _id: "a" }, { $set: { tags: ["theirs"] } });
  store.atomic(() => {
    twice("theirs");
    const failing = () =>
      store.atomic(() => {
        table.update({ _id: "a" }, { $push: { tags: "own" } });
        twice("theirs,own");
        table.remove({ _id: "a" });
        twice("", 0);
        throw new Error("taken back");
      });
    expect(failing).toThrow("taken back");
    twice("theirs");
  });
  expect(() =>
    store.atomic(() => {
      table.update({ _id: "a" }, { $set: { tags: ["never"] } });
      twice("never");
      throw new Error("all of it");
    }),
  ).toThrow("all of it");
  store.atomic(() => twice("theirs"));
});

test("a write after the end is refused, and the process goes on", async () => {
  const store = embeddedStore();
  const table = store.open("notes");
  await store.close();
  expect(() => table.insert({ _id: "late" })).toThrow("not open");
});

test("a store that was left for a database opens no more, and says where its documents are", async () => {
  const folder = testFolder();
  const store = openStore({ folder });
  leave(store, "postgresql://korvessa:secret@db.example:5433/events");
  await store.close();
  await expect(openPlace({ folder })).rejects.toThrow(/^(?!.*secret).*moved to db\.example:5433\/events/);
});

test("a proxy can pass through the folder, and other users read nothing of the documents", async () => {
  const folder = join(testFolder(), "data");
  const files = ["", "-wal", "-shm"].map((end) => join(folder, `store.db${end}`));
  const rights = (path: string) => statSync(path).mode & 0o777;
  embeddedStore({ folder }).open("notes").insert({ _id: "a" });
  expect(rights(folder)).toBe(0o711);
  expect(files.map(rights)).toEqual([0o600, 0o600, 0o600]);
  // As earlier versions have made them.
  for (const file of files) chmodSync(file, 0o644);
  const store = embeddedStore({ folder });
  expect(store.open("notes").count({ selector: {} })).toBe(1);
  expect(files.map(rights)).toEqual([0o600, 0o600, 0o600]);
  // A folder of the operator's own is open to them.
  expect(rights(await backUp(store, { folder: testFolder() }))).toBe(0o600);
});
