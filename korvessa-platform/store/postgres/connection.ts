/** The program of the thread that holds a store's connection: it carries out what the serving thread waits for. */
import { randomUUID } from "node:crypto";
import { workerData } from "node:worker_threads";
import {
  ANOTHER_CONNECTION,
  type Outcome,
  type Refusal,
  type Reply,
  type Request,
  type Statement,
  type ThreadData,
  UNREACHABLE,
} from "korvessa-platform/store/postgres/messages";
import { connect } from "korvessa-platform/store/postgres/session";
import type { Client } from "korvessa-vendor/pg";

/** For so many milliseconds after a failed try nobody waits for another. */
const TRY_AGAIN_AFTER = 500;

const { url, port, signal }: ThreadData = workerData;
const flag = new Int32Array(signal);
let client: Client | undefined;
let connection = "";
let failed: Readonly<{ at: number; error: unknown }> | undefined;

async function connected(): Promise<Client> {
  if (client) return client;
  if (failed && performance.now() - failed.at < TRY_AGAIN_AFTER) throw failed.error;
  try {
    client = await connect(url, (ended) => {
      if (client === ended) client = undefined;
    });
    connection = randomUUID();
    failed = undefined;
    return client;
  } catch (error) {
    failed = { at: performance.now(), error };
    throw error;
  }
}

async function run(on: Client, { text, name, values }: Statement): Promise<Outcome> {
  const found = await on.query<unknown[]>({
    text,
    ...(name === undefined ? {} : { name }),
    ...(values ? { values: [...values] } : {}),
    rowMode: "array",
  });
  // Several statements in one text bring a list.
  const { rows, rowCount, command } = [found].flat().at(-1) ?? found;
  return { rows, count: rowCount ?? 0, command };
}

function toRefusal(error: unknown): Refusal {
  if (!(error instanceof Error)) return { message: String(error), code: UNREACHABLE };
  const code = "code" in error && typeof error.code === "string" ? error.code : UNREACHABLE;
  const constraint =
    "constraint" in error && typeof error.constraint === "string" ? error.constraint : undefined;
  // The database's own codes have five signs; all others tell of the way to it. Class 57P are its orders to leave.
  const isDatabases = /^[\dA-Z]{5}$/.test(code) && !code.startsWith("57P") && code !== "EPIPE";
  return { message: error.message, code: isDatabases ? code : UNREACHABLE, constraint };
}

/** Hands them to the network as one piece: the database then does not wait for the next one. */
function send(on: Client, statements: readonly Statement[]): readonly Promise<Outcome>[] {
  const { stream } = on.connection;
  stream.cork();
  try {
    return statements.map((statement) => run(on, statement));
  } finally {
    stream.uncork();
  }
}

async function carryOut({ statements, connection: wanted }: Request): Promise<Reply> {
  let at = 0;
  try {
    const on = await connected();
    if (wanted !== undefined && wanted !== connection)
      return { refusal: { message: "The connection was lost", code: ANOTHER_CONNECTION }, at, connection };
    const running = send(on, statements);
    // Later ones fail with the first: nobody is left to wait for them.
    for (const one of running) one.catch(() => {});
    const outcomes: Outcome[] = [];
    for (const one of running) {
      outcomes.push(await one);
      at++;
    }
    return { outcomes, connection };
  } catch (error) {
    return { refusal: toRefusal(error), at, connection };
  }
}

async function answer(request: Request): Promise<void> {
  let reply = await carryOut(request);
  if ("refusal" in reply && reply.refusal.code === UNREACHABLE) {
    client = undefined;
    if (request.isRepeatable) reply = await carryOut(request);
  }
  port.postMessage(reply);
  wake();
}

function wake(): void {
  Atomics.store(flag, 0, 1);
  Atomics.notify(flag, 0);
}

// Whatever ends this thread, nobody waits for it any longer.
process.once("exit", wake);

port.on("message", (request: Request | "close") => {
  if (request !== "close") void answer(request);
  else void Promise.resolve(client?.end()).finally(() => port.close());
});
