import { type ChildProcess, spawn } from "node:child_process";
import type { ScryptOptions } from "node:crypto";
import { availableParallelism } from "node:os";

const MINUTE = 60_000;

/**
 * So many hashes may be computed at once: on all processors but the one that answers calls. Files and host names
 * have the process's common threads for themselves.
 */
export const hashesAtOnce = (): number => Math.max(2, availableParallelism() - 1);

/**
 * A process's program: so short that it needs no file of its own in the built server. It ends with the server, which
 * finishes running calls when it is told to stop. When the server was killed, nobody is left to take the answer.
 */
const PROGRAM = `
  const { scryptSync } = require("node:crypto");
  for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => {});
  process.on("disconnect", () => process.exit());
  process.on("message", ({ password, salt, length, options }) =>
    process.send(scryptSync(password, salt, length, options), () => {}));
`;

/**
 * The C library of most servers gives memory of this size back after each hash. To have it cleared and mapped anew
 * takes as long as the hash itself where many do so at once; these settings are read when a process starts.
 */
const KEEPS_ITS_MEMORY = { MALLOC_MMAP_THRESHOLD_: "100000000", MALLOC_TRIM_THRESHOLD_: "1000000000" };

type Task = Readonly<{ password: string; salt: Uint8Array; length: number; options: ScryptOptions }>;

let idle: ChildProcess[] = [];
let ending: NodeJS.Timeout | undefined;

/** When nobody has signed in for a while, the processes are not worth their memory. */
function endIdle(): void {
  for (const worker of idle) worker.disconnect();
  idle = [];
}

function start(): ChildProcess {
  const worker = spawn(process.execPath, ["-e", PROGRAM], {
    env: { ...process.env, NODE_OPTIONS: "", ...KEEPS_ITS_MEMORY },
    stdio: ["ignore", "ignore", "inherit", "ipc"],
    serialization: "advanced",
  });
  worker.once("exit", () => (idle = idle.filter((other) => other !== worker)));
  return worker;
}

const ask = (worker: ChildProcess, task: Task): Promise<Uint8Array> =>
  new Promise((resolve, reject) => {
    const fail = (): void => reject(new Error("A process that computes hashes has ended"));
    worker.once("exit", fail).once("error", fail);
    worker.once("message", (hash) => {
      worker.off("exit", fail).off("error", fail);
      if (hash instanceof Uint8Array) resolve(hash);
      else fail();
    });
    worker.send(task);
  });

/** Computes a hash in a process that has nothing else to do. Whoever calls sees to it that there are not too many. */
export async function scryptAside(task: Task): Promise<Uint8Array> {
  const worker = idle.pop() ?? start();
  worker.ref();
  worker.channel?.ref();
  try {
    const hash = await ask(worker, task);
    idle.push(worker);
    return hash;
  } finally {
    // Nobody waits for it: it keeps this process from ending no longer.
    worker.unref();
    worker.channel?.unref();
    ending = ending?.refresh() ?? setTimeout(endIdle, MINUTE).unref();
  }
}
