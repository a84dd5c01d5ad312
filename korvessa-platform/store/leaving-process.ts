import { Worker, isMainThread, parentPort, workerData } from "node:worker_threads";
import { Engine, IN_MEMORY, useThreadGate } from "korvessa-platform/store/engine";
import { ThreadGate } from "korvessa-platform/store/thread-gate";

/** A process that tests start. It ends while another thread of it is in the middle of a long call of the driver. */
const LONG =
  "WITH RECURSIVE c(x) AS (SELECT 1 UNION ALL SELECT x + 1 FROM c LIMIT 2000000) SELECT count(*) FROM c";

if (isMainThread) {
  const gate = new ThreadGate();
  const worker = new Worker(new URL(import.meta.url), { workerData: gate.memory });
  process.once("exit", () => gate.shutNow());
  worker.once("message", () => setTimeout(() => process.exit(0), 50));
} else {
  useThreadGate(new ThreadGate(workerData));
  const engine = new Engine(IN_MEMORY);
  parentPort?.postMessage("ready");
  for (;;) engine.all(LONG);
}
