import type { ScryptOptions } from "node:crypto";
import { once } from "node:events";
import { availableParallelism } from "node:os";
import { Worker } from "node:worker_threads";

const MINUTE = 60_000;

/**
 * So many hashes may be computed at once: on all processors but the one that answers calls. Files and host names
 * have the process's common threads for themselves.
 */
export const hashesAtOnce = (): number => Math.max(2, availableParallelism() - 1);

/** A thread's program: so short that it needs no file of its own in the built server. */
const PROGRAM = `
  const { scryptSync } = require("node:crypto");
  const { parentPort } = require("node:worker_threads");
  parentPort.on("message", ({ password, salt, length, options }) =>
    parentPort.postMessage(scryptSync(password, salt, length, options)));
`;

type Task = Readonly<{ password: string; salt: Uint8Array; length: number; options: ScryptOptions }>;

let idle: Worker[] = [];
let ending: NodeJS.Timeout | undefined;

/** When nobody has signed in for a while, the threads give back their memory. */
function endIdle(): void {
  for (const thread of idle) void thread.terminate();
  idle = [];
}

/** Computes a hash in a thread that has nothing else to do. Whoever calls sees to it that there are not too many. */
export async function scryptInThread(task: Task): Promise<Uint8Array> {
  const thread = idle.pop() ?? new Worker(PROGRAM, { eval: true, execArgv: [] });
  thread.ref();
  try {
    thread.postMessage(task);
    // Fails when the thread does.
    const [hash] = await once(thread, "message");
    idle.push(thread);
    return hash;
  } finally {
    // A thread that has failed is gone, and no longer among those who wait.
    thread.unref();
    ending = ending?.refresh() ?? setTimeout(endIdle, MINUTE).unref();
  }
}
