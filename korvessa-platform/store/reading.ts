import { once } from "node:events";
import { createWriteStream } from "node:fs";
import { isNativeError } from "node:util/types";
import type { MessagePort } from "node:worker_threads";
import type { Query } from "korvessa-platform/collection/table";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { type Fields, stringify } from "korvessa-platform/ejson";
import type { SqlStore } from "korvessa-platform/store/sql-store";

/** What would keep everybody waiting if the serving thread did it. */
export type Task =
  | Readonly<{ task: "count" | "find"; collection: string; query: Query }>
  | Readonly<{ task: "aggregate"; collection: string; pipeline: readonly Selector[] }>
  | Readonly<{ task: "export"; collection: string; selector: Selector; file: string }>
  | Upkeep;

/** What a database needs that is a file of ours. */
export type Upkeep = Readonly<{ task: "copy"; file: string }> | Readonly<{ task: "shortenLog" }>;

export type Answer = number | readonly Document[] | readonly Fields[];

/** Where the data lies that is read: in a folder, or in the database that is named. */
export type ReadingOptions = Readonly<{ folder: string; databaseUrl?: string }>;

/** What the reading thread is started with. */
export type ReaderData = ReadingOptions & Readonly<{ gate: SharedArrayBuffer }>;

/** A task and where its answer goes. */
export type Question = Readonly<{ task: Task; port: MessagePort }>;
export type Reply<Result extends Answer> = Readonly<{ answer: Result } | { error: unknown }>;

/** Writes each document as one line of extended JSON. Answers how many there were. */
async function exportTo(
  store: SqlStore,
  collection: string,
  selector: Selector,
  file: string,
): Promise<number> {
  const lines = createWriteStream(file, { mode: 0o600, flags: "wx" });
  // An error of the file that nobody waits for yet is kept for the end.
  const ended = once(lines, "close");
  const table = store.open(collection);
  let count = 0;
  for (let next = table.next(selector, 0); next; next = table.next(selector, next.number)) {
    if (!next.isMatching) continue;
    count++;
    if (!lines.write(`${stringify(next.document)}\n`)) await Promise.race([once(lines, "drain"), ended]);
  }
  lines.end();
  await ended;
  return count;
}

async function carryOut(store: SqlStore, task: Task): Promise<Answer> {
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
    case "shortenLog":
      store.maintain(task);
      return 0;
  }
}

/** The driver's errors would arrive without their message. */
function toSend(error: unknown): unknown {
  const isWhole: boolean = isNativeError(error);
  return error instanceof Error && !isWhole ? new Error(error.message) : error;
}

/** Carries out a task with the store of the present thread. */
export async function answer(store: SqlStore, { task, port }: Question): Promise<void> {
  try {
    port.postMessage({ answer: await carryOut(store, task) });
  } catch (error) {
    port.postMessage({ error: toSend(error) });
  }
}
