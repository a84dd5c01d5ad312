import { AsyncLocalStorage } from "node:async_hooks";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { Logger } from "korvessa-logs/logger";
import { waitFor } from "korvessa-platform/jobs/job";
import { memberOf, textOf } from "korvessa-utilities/common/operation";

/** Somebody who reads from an outside system. */
export type Reader = Readonly<{
  signal: AbortSignal;
  /** Stands for the keys by which the system knows them: what others have used up does not hold them up. */
  access?: string;
  /** Waits for a busy system, which says that it serves again then. It may take an hour: others get this one's place. */
  aside?: (end: Promise<unknown>, until: Date) => Promise<unknown>;
}>;

const readers = new AsyncLocalStorage<Reader>();

/**
 * Reads from an outside system, however often it is too busy in between: a large event takes more requests than many
 * systems allow in a minute. Without this a request is made once.
 */
export const patiently = <Result>(reader: Reader, read: () => Result): Result => readers.run(reader, read);

const TIMES = 5;
/** Other processes may read thousands of records with the same keys, and use up all that the system allows meanwhile. */
const TIMES_AMONG_OTHERS = 30;
const SECOND = 1000;
const LONGEST_PAUSE = 3600 * SECOND;

/** An overloaded system, or the gateway before it. */
const BUSY: readonly unknown[] = [429, 502, 503, 504];

/** The connection has broken while the system was answering, or its name could not be found just then. */
const BROKEN: readonly unknown[] = ["ECONNRESET", "EPIPE", "ETIMEDOUT", "EAI_AGAIN", "UND_ERR_SOCKET"];

/** The system could not be reached at all. */
const UNREACHED: readonly unknown[] = [
  ...["ECONNREFUSED", "ENOTFOUND", "EAI_AGAIN", "EHOSTUNREACH", "ENETUNREACH"],
  "UND_ERR_CONNECT_TIMEOUT",
];

/** With these statuses a system says that it has done nothing, and may do it later. */
export const isPutOff = (status: number): boolean => status === 429 || status === 503;

/** With these nobody has looked at what was asked, so the answer says nothing of it. */
export const isUnread = (status: number): boolean => BUSY.includes(status);

/** An answer with an error status. */
export class StatusError extends ImporterError {
  constructor(
    readonly status: number,
    message: string,
    detail = message,
  ) {
    super(message, detail);
  }
}

/** Whether a request that has failed is worth another try, whatever it was to change. */
export const hasDoneNothing = (error: unknown): boolean =>
  (error instanceof StatusError && isPutOff(error.status)) || UNREACHED.includes(memberOf(error, "code"));

/**
 * Whether one is that does no harm when it is made twice. What became of it, nobody knows: the system was overloaded, or
 * the connection broke before its answer.
 */
export const mayHaveDoneNothing = (error: unknown): boolean =>
  hasDoneNothing(error) ||
  (error instanceof StatusError && error.status >= 500) ||
  BROKEN.includes(memberOf(error, "code")) ||
  memberOf(error, "name") === "TimeoutError";

/** How long the system wants to be left alone, in milliseconds: it says so in seconds, or by a date. */
function wantedPause(answer: unknown): number {
  const headers = memberOf(answer, "headers");
  const wanted = headers instanceof Headers ? headers.get("retry-after") : textOf(headers, "retry-after");
  if (!wanted) return 0;
  const pause = /^\d+$/.test(wanted) ? Number(wanted) * SECOND : Date.parse(wanted) - Date.now();
  return Math.max(0, pause || 0);
}

const answerIn = (outcome: unknown): unknown => memberOf(outcome, "response") ?? outcome;

/** For how long to wait before the request is made again; nothing when that does not help. */
function pauseAfter(outcome: unknown, time: number): number | undefined {
  const answer = answerIn(outcome);
  const status = memberOf(answer, "status");
  // One of thousands of requests meets a fault that the next one does not.
  const isFault = status === 500 && time === 0;
  if (!isFault && !BUSY.includes(status) && !BROKEN.includes(memberOf(outcome, "code"))) return undefined;
  const wanted = wantedPause(answer);
  const pause = Math.max(wanted, SECOND * 3 ** Math.min(time, TIMES - 1));
  const times = status === 429 && wanted === 0 ? TIMES_AMONG_OTHERS : TIMES;
  return time < times && pause <= LONGEST_PAUSE ? pause : undefined;
}

const wait = (milliseconds: number, signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    const timer = setTimeout(end, milliseconds);
    signal.addEventListener("abort", end, { once: true });
    function end(): void {
      clearTimeout(timer);
      signal.removeEventListener("abort", end);
      resolve();
    }
  });

/** Ends with the signal too. */
const orAborted = (end: Promise<unknown>, signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    const finish = (): void => {
      signal.removeEventListener("abort", finish);
      resolve();
    };
    signal.addEventListener("abort", finish, { once: true });
    void end.then(finish, finish);
  });

type Outcome<Answer> = PromiseSettledResult<Answer>;

async function tryOnce<Answer>(ask: () => Promise<Answer>, reader: Reader): Promise<Outcome<Answer>> {
  const asked = Promise.allSettled([ask()]);
  await waitFor(orAborted(asked, reader.signal), (end) => reader.aside?.(end, new Date()));
  reader.signal.throwIfAborted();
  const [outcome] = await asked;
  return outcome;
}

const resultOf = <Answer>(outcome: Outcome<Answer>): unknown =>
  outcome.status === "fulfilled" ? outcome.value : outcome.reason;

function unwrap<Answer>(outcome: Outcome<Answer>): Answer {
  if (outcome.status === "fulfilled") return outcome.value;
  throw outcome.reason;
}

type Line = { end: Promise<unknown>; until: Date };

/** The systems that are busy, for these keys. One request asks whether they serve again, and the others wait for its end. */
const busy = new Map<string, Line>();

async function standAside(reader: Reader, end: Promise<unknown>, until: Date): Promise<void> {
  await (reader.aside?.(end, until) ?? end);
  reader.signal.throwIfAborted();
}

async function askAgain<Answer>(
  host: string,
  ask: () => Promise<Answer>,
  refused: Outcome<Answer>,
  { reader, line }: Readonly<{ reader: Reader; line: Line }>,
): Promise<Answer> {
  let outcome = refused;
  // Others may use up what is allowed many times: after that, a single fault is still no reason to end.
  const times = { refused: 0, failed: 0 };
  for (;;) {
    const result = resultOf(outcome);
    const isRefused = memberOf(answerIn(result), "status") === 429;
    const pause = pauseAfter(result, times[isRefused ? "refused" : "failed"]++);
    if (pause === undefined) return unwrap(outcome);
    Logger.warn(`${host} is busy, and is asked again in ${Math.ceil(pause / SECOND)} seconds`);
    line.until = new Date(Date.now() + pause);
    await standAside(reader, wait(pause, reader.signal), line.until);
    outcome = await tryOnce(ask, reader);
  }
}

/** Makes a request to this host, while something is read `patiently` again and again. */
export async function untilServed<Answer>(host: string, ask: () => Promise<Answer>): Promise<Answer> {
  const reader = readers.getStore();
  if (!reader) return ask();
  const { signal, access = "" } = reader;
  const name = `${host} ${access}`;
  for (;;) {
    for (let line = busy.get(name); line; line = busy.get(name))
      await standAside(reader, orAborted(line.end, signal), line.until);
    signal.throwIfAborted();
    const outcome = await tryOnce(ask, reader);
    if (pauseAfter(resultOf(outcome), 0) === undefined) return unwrap(outcome);
    // What several feeds have used up together comes back for one of them after the other.
    if (busy.has(name)) continue;
    const line: Line = { end: Promise.resolve(), until: new Date() };
    busy.set(name, line);
    const answer = askAgain(host, ask, outcome, { reader, line });
    line.end = answer.then(
      () => busy.delete(name),
      () => busy.delete(name),
    );
    return answer;
  }
}
