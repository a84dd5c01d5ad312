/** The program of the thread that holds a store's connection: it carries out what the serving thread waits for. */
import { randomUUID } from "node:crypto";
import { workerData } from "node:worker_threads";
import {
  ANOTHER_CONNECTION,
  type Refusal,
  type Reply,
  type Request,
  type ThreadData,
  UNREACHABLE,
} from "korvessa-platform/store/postgres/messages";
import { exchange } from "korvessa-platform/store/postgres/exchange";
import { Notices, notifySql } from "korvessa-platform/store/postgres/notices";
import { connect } from "korvessa-platform/store/postgres/session";
import type { Client } from "korvessa-vendor/pg";

/** For so many milliseconds after a failed try nobody waits for another. */
const TRY_AGAIN_AFTER = 500;

const { url, writer, port, signal }: ThreadData = workerData;
const flag = new Int32Array(signal);
let client: Client | undefined;
let connection = "";
/** The names of the statements that it has prepared. */
let prepared = new Set<string>();
let failed: Readonly<{ at: number; error: unknown }> | undefined;

async function connected(): Promise<Client> {
  if (client) return client;
  if (failed && performance.now() - failed.at < TRY_AGAIN_AFTER) throw failed.error;
  try {
    const forget = (ended: Client) => {
      if (client === ended) client = undefined;
    };
    client = await connect(url, forget, { isInTurn: true });
    connection = randomUUID();
    prepared = new Set();
    failed = undefined;
    return client;
  } catch (error) {
    failed = { at: performance.now(), error };
    throw error;
  }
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

async function carryOut({ statements, connection: wanted }: Request): Promise<Reply> {
  try {
    const on = await connected();
    if (wanted !== undefined && wanted !== connection)
      return { refusal: { message: "The connection was lost", code: ANOTHER_CONNECTION }, at: 0, connection };
    const { outcomes, error } = await exchange(on, statements, prepared);
    return error ? { refusal: toRefusal(error), at: outcomes.length, connection } : { outcomes, connection };
  } catch (error) {
    return { refusal: toRefusal(error), at: 0, connection };
  }
}

/** What runs on the connection now. */
let running: Promise<unknown> = Promise.resolve();

function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  const next = running.then(work);
  running = next;
  return next;
}

/** What is notified within a transaction is forgotten when that is taken back: then it has to wait. */
async function notify(): Promise<boolean> {
  if (client?.getTransactionStatus() !== "I") return false;
  const { error } = await exchange(client, [{ text: notifySql(writer) }], prepared);
  return !error;
}

const notices = new Notices(() => inTurn(notify));

async function answer(request: Request): Promise<void> {
  let reply = await carryOut(request);
  if ("refusal" in reply && reply.refusal.code === UNREACHABLE) {
    // What it may still be doing there ends with it.
    client?.connection.stream.destroy();
    client = undefined;
    if (request.isRepeatable) reply = await carryOut(request);
  }
  port.postMessage(reply);
  wake();
  if ("outcomes" in reply) notices.answered(request.hasNews === true);
}

function wake(): void {
  Atomics.store(flag, 0, 1);
  Atomics.notify(flag, 0);
}

// Whatever ends this thread, nobody waits for it any longer.
process.once("exit", wake);

port.on("message", (request: Request | "close") => {
  if (request !== "close") void inTurn(() => answer(request));
  else
    void notices
      .giveNow()
      .then(() => client?.end())
      .finally(() => port.close());
});
