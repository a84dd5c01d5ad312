/** The program of the reading thread: one connection that answers one question after the other. */
import { parentPort, workerData } from "node:worker_threads";
import { useThreadGate } from "korvessa-platform/store/engine";
import { type Question, type ReaderData, answer } from "korvessa-platform/store/reading";
import { Store } from "korvessa-platform/store/store";
import { ThreadGate } from "korvessa-platform/store/thread-gate";

const { folder, databaseUrl, gate }: ReaderData = workerData;
// Comes before the store is opened. The gate lies on memory shared with the thread that started
// this one, which shuts it on closing.
useThreadGate(new ThreadGate(gate));

async function open() {
  if (databaseUrl === undefined) return new Store({ folder });
  const { ReadingStore } = await import("korvessa-platform/store/postgres/reading-store");
  return new ReadingStore(databaseUrl, folder);
}

const store = await open();
// Questions posted while the store was still opening wait in the port until this listener is
// attached.
parentPort?.on("message", (question: Question) => void answer(store, question));
