/** The program of the reading thread: one connection that answers one question after the other. */
import { parentPort, workerData } from "node:worker_threads";
import { type Question, answer } from "korvessa-platform/store/reading";
import { Store } from "korvessa-platform/store/store";

const store = new Store({ folder: String(workerData) });

parentPort?.on("message", (question: Question) => void answer(store, question));
