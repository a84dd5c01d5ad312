import { once } from "node:events";
import { createWriteStream } from "node:fs";
import type { MessagePort } from "node:worker_threads";
import type { Query } from "korvessa-platform/collection/table";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { type Fields, stringify } from "korvessa-platform/ejson";
import type { Store } from "korvessa-platform/store/store";

/** Pages in the write-ahead log that make it worth stopping writers for a moment. */
const LONG_LOG = 16_000;

/** What would keep everybody waiting if the serving thread did it. */
export type Task =
  | Readonly<{ task: "count" | "find"; collection: string; query: Query }>
  | Readonly<{ task: "aggregate"; collection: string; pipeline: readonly Selector[] }>
  | Readonly<{ task: "export"; collection: string; selector: Selector; file: string }>
  | Readonly<{ task: "copy"; file: string }>
  | Readonly<{ task: "shortenLog" }>;

export type Answer = number | readonly Document[] | readonly Fields[];

/** What the reading thread is started with. */
export type ReaderData = Readonly<{ folder: string; gate: SharedArrayBuffer }>;

/** A task and where its answer goes. */
export type Question = Readonly<{ task: Task; port: MessagePort }>;
export type Reply<Result extends Answer> = Readonly<{ answer: Result } | { error: unknown }>;

/** Writes each document as one line of extended JSON. Answers how many there were. */
async function exportTo(store: Store, collection: string, selector: Selector, file: string): Promise<number> {
  const lines = createWriteStream(file, { mode: 0o600, flags: "wx" });
  // An error of the file that nobody waits for yet is kept for the end.
  const ended = once(lines, "close");
  const table = store.open(collection);
  let count = 0;
  for (let next = table.next(selector, 0); next; next = table.next(selector, next.number)) {
    if (!next.match.matches) continue;
    count++;
    if (!lines.write(`${stringify(next.document)}\n`)) await Promise.race([once(lines, "drain"), ended]);
  }
  lines.end();
  await ended;
  return count;
}

async function carryOut(store: Store, task: Task): Promise<Answer> {
  const { engine } = store;
  switch (task.task) {
    case "count":
      return store.open(task.collection).count(task.query);
    case "find":
      return store.open(task.collection).find(task.query);
    case "aggregate":
      return store.aggregate(task.collection, task.pipeline);
    case "export":
      return exportTo(store, task.collection, task.selector, task.file);
    case "copy":
      engine.run("VACUUM INTO ?", [task.file]);
      return 0;
    case "shortenLog": {
      const [, pages] = engine.first("PRAGMA wal_checkpoint(PASSIVE)") ?? [];
      // Writers begin the log anew when they find it empty. Without a pause it never is: then they are held up.
      if (Number(pages) > LONG_LOG) engine.restartLog();
      return 0;
    }
  }
}

/** Carries out a task with the store of the present thread. */
export async function answer(store: Store, { task, port }: Question): Promise<void> {
  try {
    port.postMessage({ answer: await carryOut(store, task) });
  } catch (error) {
    port.postMessage({ error });
  }
}
