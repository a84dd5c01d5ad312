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
import { LastingConnection } from "korvessa-platform/store/postgres/lasting-connection";
import { Notices, notifySql } from "korvessa-platform/store/postgres/notices";
import { isDatabases } from "korvessa-platform/store/postgres/session";
import type { Client } from "korvessa-vendor/pg";

const { url, writer, port, signal }: ThreadData = workerData;
const flag = new Int32Array(signal);
let connection = "";
/** The names of the statements that it has prepared. */
let prepared = new Set<string>();

const begin = (): void => {
  connection = randomUUID();
  prepared = new Set();
};
const way = new LastingConnection(url, begin, { isInTurn: true });

function toRefusal(error: Error): Refusal {
  const code = isDatabases(error) && "code" in error ? String(error.code) : UNREACHABLE;
  const constraint =
    "constraint" in error && typeof error.constraint === "string" ? error.constraint : undefined;
  return { message: error.message, code, constraint };
}

async function carryOut({ statements, connection: wanted, isServing }: Request): Promise<Reply> {
  let on: Client;
  try {
    on = await way.get();
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error);
    return { refusal: { message, code: UNREACHABLE }, at: 0, connection };
  }
  if (wanted !== undefined && wanted !== connection)
    return { refusal: { message: "The connection was lost", code: ANOTHER_CONNECTION }, at: 0, connection };
  const { outcomes, error } = await exchange(on, statements, prepared, isServing);
  return error ? { refusal: toRefusal(error), at: outcomes.length, connection } : { outcomes, connection };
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
  const client = way.present;
  if (client?.getTransactionStatus() !== "I") return false;
  const { error } = await exchange(client, [{ text: notifySql(writer) }], prepared);
  return !error;
}

const notices = new Notices(() => inTurn(notify));

async function answer(request: Request): Promise<void> {
  let reply = await carryOut(request);
  if ("refusal" in reply && reply.refusal.code === UNREACHABLE) {
    // What it may still be doing there ends with it.
    way.drop();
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

/** Says what is left to say, and ends this thread with all that it may still try. */
async function close(): Promise<void> {
  await notices.giveNow();
  await way.close();
  process.exit();
}

port.on("message", (request: Request | "close") => {
  if (request === "close") void close();
  else void inTurn(() => answer(request));
});
