/*
 * Tests the store under conditions that one process alone cannot produce. Most tests bundle and
 * spawn a child on a temporary folder, gather the lines it prints, and compare them or its
 * documents with what a store opened here on the same folder reads. One test uses two stores
 * within this process instead, and one only watches how a child exits. The child's first line is
 * the signal that it is at work, so nothing is measured or killed before it.
 */
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { rmSync, truncateSync } from "node:fs";
import { createInterface } from "node:readline";
import { setTimeout as wait } from "node:timers/promises";
import { expect, onTestFinished, test, vi } from "vitest";
import { backUp, restore } from "korvessa-platform/store/backup";
import { bundle } from "korvessa-platform/store/bundle";
import { ChangeLog } from "korvessa-platform/store/changes";
import { Engine } from "korvessa-platform/store/engine";
import { storeFile } from "korvessa-platform/store/store";
import { embeddedStore, testFolder } from "korvessa-platform/store/testing";

/**
 * Resolves once the child has printed a line: "ready", or for "write" the number of its first
 * durable round. The array goes on filling after that, so callers can wait on its length.
 */
async function startSecond(folder: string, task: string): Promise<{ child: ChildProcess; lines: string[] }> {
  const program = await bundle("korvessa-platform/store/second-process.ts");
  const child = spawn(process.execPath, [program, folder, task], { stdio: ["ignore", "pipe", "inherit"] });
  // The child keeps itself alive with an interval, so it has to be killed even when an expectation
  // fails.
  onTestFinished(() => void child.kill("SIGKILL"));
  const lines: string[] = [];
  if (child.stdout) createInterface(child.stdout).on("line", (line) => lines.push(line));
  await vi.waitFor(() => expect(lines.length).toBeGreaterThan(0));
  return { child, lines };
}

test(
  "a process that is ended hard loses no answered write and leaves nothing half done",
  { timeout: 60_000 },
  async () => {
    const folder = testFolder();
    const answered = new Set<string>();
    for (let kill = 0; kill < 12; kill++) {
      const { child, lines } = await startSecond(folder, "write");
      // The pause grows from 0 to 77 milliseconds, so that the kills hit different moments of a
      // round.
      await wait(kill * 7);
      child.kill("SIGKILL");
      // Unlike "exit", "close" waits until the child's output has ended too.
      await once(child, "close");
      for (const line of lines) answered.add(line);
    }

    const store = embeddedStore({ folder });
    const table = store.open("notes");
    const rounds = new Set(
      table.find({ selector: { round: { $exists: true } } }).map(({ round }) => String(round)),
    );
    // Only this direction must hold: a child killed between its commit and its output leaves a
    // round that is stored but was not answered.
    expect([...answered].filter((round) => !rounds.has(round))).toEqual([]);
    // Each of the 12 children answers at least one round, so more than 12 means that some got
    // further.
    expect(answered.size).toBeGreaterThan(12);
    // The counter is raised in the transaction that inserts the round's three documents, so a
    // half-done round would make the numbers differ.
    expect(table.find({ selector: { _id: "count" } })).toEqual([{ _id: "count", rounds: rounds.size }]);
    for (const round of rounds) {
      // One selector for each kind of index the child declares: value, list and text. Each must
      // find the round's three documents.
      const ways = [
        { round: Number(round) },
        { tags: `r${round}` },
        { name: new RegExp(`^round ${round}$`, "i") },
      ];
      for (const selector of ways) expect(table.count({ selector }), round).toBe(3);
    }
    expect(store.engine.first("PRAGMA integrity_check")).toEqual(["ok"]);
  },
);

test("two processes hear of each other's writes live, each once and in the same order", async () => {
  const TOTAL = 2000;
  const folder = testFolder();
  const store = embeddedStore({ folder });
  const table = store.open("notes");
  const heard: string[] = [];
  store.follow((changes) => void heard.push(...changes.map(({ id }) => id)));
  const shown: string[] = [];
  table.observe({ selector: {}, sort: { _id: 1 } }, { added: ({ _id }) => void shown.push(_id) });

  const { lines } = await startSecond(folder, String(TOTAL));
  for (let number = 0; number < TOTAL / 2; number++) {
    table.insert({ _id: `first-${number}` });
    // A store hears of its own write before the insert returns.
    expect(heard.at(-1)).toBe(`first-${number}`);
    // Inserts are synchronous. Only a pause lets this process handle the other's changes.
    if (number % 5 === 0) await wait(1);
  }
  await vi.waitFor(() => expect(lines).toHaveLength(2));
  await vi.waitFor(() => expect(heard).toHaveLength(TOTAL));
  expect(new Set(heard).size).toBe(TOTAL);
  expect(JSON.parse(lines[1] ?? "")).toEqual(heard);
  // Sorted on both sides, since only the ids count here and not the order in which the live query
  // showed them.
  expect(shown.toSorted()).toEqual(heard.toSorted());
  // Both took turns: neither waited for the other to end.
  expect(heard.slice(0, TOTAL / 2).some((id) => id.startsWith("second"))).toBe(true);
});

test("a process that waits to write gets its turn between two batches of another one", async () => {
  const folder = testFolder();
  const table = embeddedStore({ folder }).open("notes");
  const { lines } = await startSecond(folder, "import");
  for (let number = 0; lines.length < 2; number++) {
    table.insert({ _id: `own-${number}` });
    // Without giving way to the event loop, the child's "done" would never be read and the loop
    // would not end.
    await wait(0);
  }
  // Own documents become blanks, so "ii  i" gives two runs: the child's items between which this
  // process got a turn.
  const runs = table
    .find({ selector: {} })
    .map(({ _id }) => (_id.startsWith("item") ? "i" : " "))
    .join("")
    .trim()
    .split(/ +/);
  expect(runs.join("")).toHaveLength(300);
  // A busy machine may keep this process waiting now and then. Without turns it would wait for most of the 300.
  expect(runs.length).toBeGreaterThan(15);
});

test("a process can end while another thread of it reads", async () => {
  const program = await bundle("korvessa-platform/store/leaving-process.ts");
  const child = spawn(process.execPath, [program], { stdio: "ignore" });
  expect(await once(child, "exit")).toEqual([0, null]);
});

test("changes stay noted until everybody has heard of them", async () => {
  const folder = testFolder();
  const [store, other] = [embeddedStore({ folder }), embeddedStore({ folder })];
  const heard: string[] = [];
  other.follow((changes) => void heard.push(...changes.map(({ id }) => id)));
  const ids = ["a", "b", "c"];
  for (const _id of ids) store.open("notes").insert({ _id });
  const trim = () => new ChangeLog(store.engine, () => undefined).trim();
  const noted = () => store.engine.first("SELECT count(*) FROM changes")?.[0];
  // Nothing is awaited since the inserts, and the other store must still hear of all three
  // afterwards.
  trim();
  await vi.waitFor(() => expect(heard).toEqual(ids));
  expect(noted()).toBe(3);
  await other.close();
  trim();
  // With the other store closed, trimming leaves one of the three changes.
  expect(noted()).toBe(1);
});

/** Leaves descriptions of tables that say nothing. */
function spoilTables(file: string): void {
  // SQLite lets its schema table be updated only with writable_schema on. The bare word CREATE
  // cannot be parsed as a table's description.
  const engine = new Engine(file);
  engine.execute("PRAGMA writable_schema = ON; UPDATE sqlite_master SET sql = 'CREATE'");
  engine.close();
}

test.each([
  ["a stopped server's", () => undefined],
  ["lost", (file: string) => rmSync(file)],
  ["damaged", (file: string) => truncateSync(file, 5000)],
  ["unreadable", spoilTables],
])("a backup takes the place of %s data", async (_, harm) => {
  const folder = testFolder();
  const { child } = await startSecond(folder, "write");
  child.kill("SIGKILL");
  await once(child, "close");
  harm(storeFile(folder));
  const other = embeddedStore();
  other.open("notes").insert({ _id: "from the backup" });
  await restore(await backUp(other), folder);
  // The exact match also shows that none of the child's rounds outlived the restore.
  expect(embeddedStore({ folder }).open("notes").find({ selector: {} })).toEqual([
    { _id: "from the backup" },
  ]);
});
