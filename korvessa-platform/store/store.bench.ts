/*
 * Measures how many times as long a query of the store takes as the same query written by hand in
 * SQL. Both sides hold the same 10,000 made-up meetings in one temporary folder: the store in its
 * own form, the other side as a plain table with the document as JSON text. A bench prepares its
 * two queries and hands them to the comparison, which runs them by turns on the same numbers and
 * gives the median ratio. The folder lives only as long as one measurement, so the benches share
 * no data.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Document } from "korvessa-platform/documents/types";
import { median } from "korvessa-platform/testing/measuring";
import { Store } from "korvessa-platform/store/store";
import { Database } from "korvessa-vendor/libsql";

const DOCUMENTS = 10_000;
const ROUNDS = 40;

/**
 * 7919 and 10,000 have no common divisor, so the meetings get the minutes 0 to 9999 once each, but
 * not in the order of insertion: number 1 starts at minute 7919, number 2 at 15,838 % 10,000 =
 * 5838.
 */
const meeting = (number: number): Document => ({
  _id: `meeting-${number}`,
  communityId: "2qvTLfNvBwCRbLXsd",
  name: `Session ${number}`,
  startsAt: new Date(Date.UTC(2031, 4, 1) + ((number * 7919) % DOCUMENTS) * 60_000),
  createdAt: new Date(Date.UTC(2031, 0, 1) + number),
  description: "What the speaker will talk about, and why it may be worth an hour of your time. ".repeat(4),
  labelIds: ["aWHyQbTzvcL9qW3mJ", "s5GdZk2kFj3nPqR7t"],
  settings: { isPublic: true, capacity: 120, stream: { isOn: false } },
});

/** How many times as long the one takes as the other: the middle of many short turns, one after the other. */
function compare(turn: number, one: (round: number) => void, other: (round: number) => void): number {
  const time = (work: (round: number) => void, start: number): number => {
    const begin = performance.now();
    for (let round = 0; round < turn; round++) work((start + round) % DOCUMENTS);
    return performance.now() - begin;
  };
  const ratios: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const start = round * turn;
    // Both get the same numbers within a round, so the ratio compares equal work. With a turn of
    // 1000, round 12 starts at 12,000 and wraps to the documents 2000 to 2999.
    ratios.push(time(one, start) / time(other, start));
  }
  // A pause of the machine spoils one ratio of 40, which moves the median little but could move a
  // mean far.
  return median(ratios);
}

/** The same meetings in the store and in a table as somebody would write it by hand for them. */
async function measure(work: (store: Store, database: Database) => number): Promise<number> {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-bench-"));
  const store = new Store({ folder });
  const database = new Database(join(folder, "plain.db"));
  try {
    const table = store.open("meetings", { value: [["communityId", "startsAt"]] });
    // The `BEGIN` at the end leaves a transaction open for the inserts below. Without it each of
    // them would be committed alone.
    database.exec(`PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA cache_size = -65536;
      CREATE TABLE meetings (id TEXT PRIMARY KEY, communityId TEXT, startsAt INTEGER, document TEXT);
      CREATE INDEX byStart ON meetings (communityId, startsAt);
      BEGIN`);
    const insert = database.prepare("INSERT INTO meetings VALUES (?, ?, ?, ?)");
    store.atomic(() => {
      for (let number = 0; number < DOCUMENTS; number++) {
        const document = meeting(number);
        table.insert(document);
        const startsAt = Number(document["startsAt"]);
        insert.run([document._id, String(document["communityId"]), startsAt, JSON.stringify(document)]);
      }
    });
    database.exec("COMMIT");
    // The work has to be synchronous: a promise would still be running when `finally` closes both
    // databases.
    return work(store, database);
  } finally {
    database.close();
    await store.close();
    rmSync(folder, { recursive: true });
  }
}

export const benches = [
  {
    name: "read by id ÷ hand-written SQL",
    goal: 1.5,
    atMost: true,
    measure: () =>
      measure((store, database) => {
        const table = store.open("meetings");
        const byId = database.prepare("SELECT document FROM meetings WHERE id = ?").raw();
        return compare(
          1000,
          (number) => table.find({ selector: { _id: `meeting-${number}` } }),
          (number) => {
            const row = byId.get([`meeting-${number}`]);
            if (Array.isArray(row)) JSON.parse(String(row[0]));
          },
        );
      }),
  },
  {
    name: "60 of 10,000 documents by index in order ÷ hand-written SQL",
    goal: 1.5,
    atMost: true,
    measure: () =>
      measure((store, database) => {
        const table = store.open("meetings");
        const { communityId } = meeting(0);
        // The latest start is minute 9939, with 61 meetings from there on, so a page of 60 is full
        // for every number.
        const after = (number: number) => Date.UTC(2031, 4, 1) + (number % (DOCUMENTS - 60)) * 60_000;
        const page = database
          .prepare(
            "SELECT document FROM meetings WHERE communityId = ? AND startsAt >= ? ORDER BY startsAt LIMIT 60",
          )
          .raw();
        return compare(
          50,
          (number) =>
            table.find({
              selector: { communityId, startsAt: { $gte: new Date(after(number)) } },
              sort: { startsAt: 1 },
              limit: 60,
            }),
          (number) => {
            for (const row of page.all([String(communityId), after(number)]))
              if (Array.isArray(row)) JSON.parse(String(row[0]));
          },
        );
      }),
  },
];
