import { setTimeout as wait } from "node:timers/promises";
import { randomId } from "korvessa-platform/random";
import type { Row } from "korvessa-platform/store/engine";
import { Client } from "korvessa-vendor/pg";

/** For so long the way to the database may be looked for, and anybody waits for a connection. */
export const REACH_WITHIN = 3000;
/** So long a database that is busy may take to begin with one for which nobody waits. */
const BEGIN_WITHIN = 10_000;

/** When a statement has brought nothing for so long, the database is asked whether it still works at it. */
const SILENT = 2000;
/** For so long an answer may still be on its way when the database has done its work. */
const ON_ITS_WAY = 250;

/** Whatever the database says: a statement that has brought nothing for so long has lost its connection. */
const ANSWER_WITHIN = 60_000;

/** So long after the last word the system looks whether the other end is still there. */
const LOOK_AFTER = 5000;

/** For so long one may take that was given up. */
const END_FORMER_WITHIN = 3000;

/** For so long a connection may take to end in an orderly way. */
const END_WITHIN = 1000;

/** In milliseconds. So long a statement waits for a lock. */
export const LOCKED_WITHIN = 20_000;

/** What every connection begins with. Whoever holds a lock and falls silent loses it, and sooner when nothing answers there. */
const SETTINGS = [
  "client_encoding = 'UTF8'",
  "synchronous_commit = off",
  "default_transaction_isolation = 'read committed'",
  `lock_timeout = ${LOCKED_WITHIN}`,
  "idle_in_transaction_session_timeout = 30000",
  "tcp_keepalives_idle = 5",
  "tcp_keepalives_interval = 2",
  "tcp_keepalives_count = 3",
  // Every collection says what it is searched by: figures that are not there yet must not lead past an index.
  "enable_seqscan = off",
  "jit = off",
];

const asText = { getTypeParser: () => (value: unknown) => value };

/** Whoever waits for this side to send or to take something does not work. */
const AT_WORK_SQL = `
  SELECT 1 FROM pg_stat_activity
  WHERE application_name = $1 AND (state LIKE 'idle%' OR wait_event_type = 'Client') IS NOT TRUE`;
const END_SQL = "SELECT pg_terminate_backend(pid) FROM pg_stat_activity WHERE application_name = $1";
/** In milliseconds. */
const LOOK_AGAIN_AFTER = 20;

/** How the database calls a connection, and how often something has come on it. */
type Known = { readonly url: string; readonly name: string; heard: number };
const known = new WeakMap<Client, Known>();

/** Nothing comes from the database any more, nor does it take another connection. */
export class SilentError extends Error {
  override readonly name = "SilentError";
}

/** Whether an error is the database's own word. Its codes have five signs; class 57P are its orders to leave. */
export const isDatabases = (error: unknown): boolean =>
  error instanceof Error &&
  "code" in error &&
  typeof error.code === "string" &&
  /^[\dA-Z]{5}$/.test(error.code) &&
  !error.code.startsWith("57P") &&
  error.code !== "EPIPE";

/** Does the first things on a new connection. Where nothing answers at all nobody waits as long as for a busy database. */
async function open<Result>(
  client: Client,
  first: () => Promise<Result>,
  beginWithin = BEGIN_WITHIN,
): Promise<Result> {
  const { stream } = client.connection;
  const giveUpAfter = (within: number) =>
    setTimeout(
      () => client.connection.stream.destroy(new SilentError(`no answer for ${within / 1000} seconds`)),
      within,
    );
  let timer = giveUpAfter(REACH_WITHIN);
  stream.once("connect", () => {
    clearTimeout(timer);
    timer = giveUpAfter(beginWithin);
  });
  try {
    await client.connect();
    return await first();
  } catch (error) {
    client.connection.stream.destroy();
    throw error;
  } finally {
    clearTimeout(timer);
  }
}

type Options = Readonly<{
  /** One exchange follows the other; otherwise several statements can be under way. */
  isInTurn?: boolean;
  answerWithin?: number;
}>;

/** Opens a connection, whose values come back as texts. */
export async function connect(
  url: string,
  onEnd: (client: Client, error?: Error) => void = () => {},
  { isInTurn = false, answerWithin = ANSWER_WITHIN }: Options = {},
): Promise<Client> {
  const client = new Client({
    connectionString: url,
    pipeline: !isInTurn,
    keepAlive: true,
    keepAliveInitialDelayMillis: LOOK_AFTER,
    query_timeout: answerWithin,
    types: asText,
  });
  client.on("error", (error) => onEnd(client, error));
  client.on("end", () => onEnd(client));
  const present: Known = { url, name: `korvessa ${randomId()}`, heard: 0 };
  const settings = [...SETTINGS, `application_name = '${present.name}'`];
  await open(client, () => client.query(settings.map((setting) => `SET ${setting}`).join(";")));
  known.set(client, present);
  client.connection.stream.on("data", () => (present.heard += 1));
  return client;
}

/** Ends a connection. Nobody waits long for a database that does not answer. */
export async function leave(client: Client): Promise<void> {
  await Promise.race([client.end(), wait(END_WITHIN, undefined, { ref: false })]);
  client.connection.stream.destroy();
}

/** Asks on a second connection whether the database still works at something for this one. */
async function isAtWork({ url, name }: Known, beginWithin: number): Promise<boolean> {
  const other = new Client({ connectionString: url });
  other.on("error", () => {});
  try {
    const { rows } = await open(other, () => other.query(AT_WORK_SQL, [name]), beginWithin);
    return rows.length > 0;
  } catch (error) {
    // When it has no room for another connection it is there, and may well be at work.
    if (isDatabases(error)) return true;
    throw error;
  } finally {
    void leave(other);
  }
}

/**
 * Waits for an answer for as long as the database works at it, also while that waits for a lock. When it does not, or
 * nobody can be asked, the connection ends, and with it all that was under way there. Where nobody is served meanwhile, a
 * busy database has more time to say so.
 */
export async function untilSilent<Result>(
  client: Client,
  answer: Promise<Result>,
  isServing = true,
): Promise<Result> {
  const present = known.get(client);
  if (!present) return answer;
  let isOver = false;
  let { heard } = present;
  const hasHeard = (): boolean => isOver || heard !== present.heard;
  const look = async (): Promise<void> => {
    try {
      if (!hasHeard() && !(await isAtWork(present, isServing ? REACH_WITHIN : BEGIN_WITHIN))) {
        await wait(ON_ITS_WAY);
        if (!hasHeard()) client.connection.stream.destroy(new Error("The connection has fallen silent"));
      }
    } catch (error) {
      if (!hasHeard()) client.connection.stream.destroy(new SilentError(String(error)));
    }
    ({ heard } = present);
    if (!isOver) timer = setTimeout(() => void look(), SILENT);
  };
  let timer = setTimeout(() => void look(), SILENT);
  try {
    return await answer;
  } finally {
    isOver = true;
    clearTimeout(timer);
  }
}

type Question = Readonly<{ text: string; name?: string; values?: unknown[] }>;

/** Asks for rows, which come as lists of their values. */
export async function ask(client: Client, question: Question, isServing = true): Promise<readonly Row[]> {
  const answer = client.query<unknown[]>({ ...question, rowMode: "array" });
  return (await untilSilent(client, answer, isServing)).rows;
}

/**
 * Ends what another connection was given up with, and waits until that is gone: a statement that has been on its way for
 * long is never carried out after those of the next connection.
 */
export async function endFormer(client: Client, former: Client): Promise<void> {
  const name = known.get(former)?.name;
  const end = performance.now() + END_FORMER_WITHIN;
  while ((await ask(client, { text: END_SQL, values: [name] })).length > 0) {
    if (performance.now() > end) throw new Error("The former connection does not end");
    await wait(LOOK_AGAIN_AFTER);
  }
}
