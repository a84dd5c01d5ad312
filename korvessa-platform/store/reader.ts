/** The program of the reading thread: one connection that answers one question after the other. */
import { parentPort, workerData } from "node:worker_threads";
import { useThreadGate } from "korvessa-platform/store/engine";
import { type Question, type ReaderData, answer } from "korvessa-platform/store/reading";
import { Store } from "korvessa-platform/store/store";
import { ThreadGate } from "korvessa-platform/store/thread-gate";

const { options, gate }: ReaderData = workerData;
useThreadGate(new ThreadGate(gate));
const store = new Store(options);

parentPort?.on("message", (question: Question) => void answer(store, question));
