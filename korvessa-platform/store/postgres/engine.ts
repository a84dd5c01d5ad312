import { type MessagePort, Worker, receiveMessageOnPort, MessageChannel } from "node:worker_threads";
import { BeginAnewError } from "korvessa-platform/collection/table";
import type { Row, SqlConnection, SqlValue } from "korvessa-platform/store/engine";
import {
  type Outcome,
  type Refusal,
  type Reply,
  type Request,
  type Statement,
  type ThreadData,
  UNREACHABLE,
} from "korvessa-platform/store/postgres/messages";

/** So many statements are prepared; they stay with the connection as long as it lasts. */
const MOST_PREPARED = 2000;

/** A statement is prepared when it comes for this time: most of what people search by comes once. */
const PREPARED_FROM = 3;

const MOST_TEXTS = 20_000;

/** An error of the database, with its code. */
export class PostgresError extends Error {
  override readonly name: string = "PostgresError";
  readonly code: string;
  /** The unique index that has refused a document. */
  readonly constraint: string | undefined;

  constructor({ message, code, constraint }: Refusal) {
    super(message);
    this.code = code;
    this.constraint = constraint;
  }
}

/** The way to the database is lost. Whoever was in the middle of something does not know whether it was stored. */
export class UnreachableError extends PostgresError {
  override readonly name = "UnreachableError";

  constructor(reason: string) {
    super({ message: `The database cannot be reached: ${reason}`, code: UNREACHABLE });
  }
}

/** Waited too long for a lock, a deadlock, a conflict, a table that has another name by now. */
const MISSING_TABLE = "42P01";
const INTERRUPTIONS: readonly string[] = ["55P03", "40P01", "40001", MISSING_TABLE];

/** The database has ended a transaction only because of what others were doing at the same time. */
class InterruptedError extends BeginAnewError {
  override readonly name = "InterruptedError";

  constructor(
    message: string,
    readonly code: string,
  ) {
    super(message);
  }
}

function toError(refusal: Refusal): Error {
  const { code, message } = refusal;
  if (code === UNREACHABLE) return new UnreachableError(message);
  return INTERRUPTIONS.includes(code) ? new InterruptedError(message, code) : new PostgresError(refusal);
}

type Thread = Readonly<{ worker: Worker; port: MessagePort }>;

type Known = { text: string; name: string | undefined; uses: number };

/** A part of a transaction that can fail alone. Its savepoint is made with its first write. */
type Part = { savepoint: string | undefined; isOwn: boolean };

/**
 * A connection to PostgreSQL for synchronous code: a thread talks to the database while this one waits. What can wait
 * for the next statement (the beginning of a transaction, savepoints) goes out together with it.
 */
export class PostgresEngine implements SqlConnection {
  #thread: Thread;
  readonly #signal = new SharedArrayBuffer(4);
  readonly #flag = new Int32Array(this.#signal);
  readonly #known = new Map<string, Known>();
  #prepared = 0;
  #ahead: Statement[] = [];
  /** What begins the present transaction. */
  #beginning: Statement = { text: "BEGIN" };
  #parts: Part[] = [];
  #savepoints = 0;
  #inTransaction = false;
  /** Whether the database has begun the transaction. */
  #isBegun = false;
  /** What has ended the present transaction for the database. */
  #failure: Error | undefined;
  /** Takes what the first statement of a transaction has brought along. */
  #onBegin: ((row: Row) => void) | undefined;

  constructor(
    readonly url: string,
    readonly program: string,
  ) {
    this.#thread = this.#start();
  }

  #start(): Thread {
    const { port1: port, port2 } = new MessageChannel();
    const workerData: ThreadData = { url: this.url, signal: this.#signal, port: port2 };
    const worker = new Worker(this.program, { workerData, transferList: [port2] });
    worker.unref();
    port.unref();
    worker.on("error", (error) => console.error("The database's thread has failed:", error));
    return { worker, port };
  }

  /** Hands statements over and waits for all they bring. */
  #ask(request: Request): Reply {
    Atomics.store(this.#flag, 0, 0);
    this.#thread.port.postMessage(request);
    // The call for an earlier reply may come late, and wake this one for nothing.
    while (Atomics.load(this.#flag, 0) === 0) Atomics.wait(this.#flag, 0, 0);
    const received: { message: Reply } | undefined = receiveMessageOnPort(this.#thread.port);
    if (received) return received.message;
    this.#thread = this.#start();
    return { refusal: { message: "its thread has ended", code: UNREACHABLE }, at: 0 };
  }

  /** The statement with the database's own signs for its values. */
  #statement(sql: string, values: readonly SqlValue[]): Statement {
    let known = this.#known.get(sql);
    if (!known) {
      if (this.#known.size >= MOST_TEXTS) this.#forgetTexts();
      let place = 0;
      known = { text: sql.replace(/\?/g, () => `$${++place}`), name: undefined, uses: 0 };
      this.#known.set(sql, known);
    }
    if (++known.uses === PREPARED_FROM && this.#prepared < MOST_PREPARED) known.name = `s${this.#prepared++}`;
    return { text: known.text, name: known.name, values };
  }

  #forgetTexts(): void {
    for (const [sql, { name }] of this.#known) if (name === undefined) this.#known.delete(sql);
  }

  /** Sends what was put off, and these. Answers what these have brought. */
  #send(statements: readonly Statement[], isWriting: boolean): readonly Outcome[] {
    if (this.#failure) throw this.#failure;
    if (isWriting) this.#makeSavepoint();
    const ahead = this.#ahead;
    this.#ahead = [];
    const isFirst = !this.#isBegun;
    const reply = this.#ask({
      statements: [...ahead, ...statements],
      isRepeatable: isFirst && (this.#inTransaction || !isWriting),
    });
    if ("refusal" in reply) throw this.#refuse(reply.refusal, isFirst);
    if (this.#inTransaction && isFirst) {
      this.#isBegun = true;
      this.#onBegin?.(reply.outcomes[0]?.rows[0] ?? []);
    }
    return reply.outcomes.slice(ahead.length);
  }

  /**
   * An error ends a transaction for the database, unless a part of it can fail alone. One in which nothing had been done
   * yet begins anew when a table has another name by now.
   */
  #refuse(refusal: Refusal, isFirst: boolean): Error {
    const error = toError(refusal);
    if (!this.#inTransaction) return error;
    if (isFirst && refusal.code === MISSING_TABLE) {
      this.#ask({ statements: [{ text: "ROLLBACK" }] });
      this.#ahead = [this.#beginning];
      for (const part of this.#parts) part.savepoint = undefined;
      return error;
    }
    const isAway = refusal.code === UNREACHABLE;
    this.#isBegun ||= !isAway;
    const canGoBack = this.#parts.at(-1)?.savepoint !== undefined;
    if (isAway || !canGoBack || INTERRUPTIONS.includes(refusal.code)) this.#failure = error;
    return error;
  }

  first(sql: string, values: readonly SqlValue[] = []): Row | undefined {
    return this.all(sql, values)[0];
  }

  all(sql: string, values: readonly SqlValue[] = []): Row[] {
    const [outcome] = this.#send([this.#statement(sql, values)], false);
    return [...(outcome?.rows ?? [])];
  }

  /** Has a statement go out with the next one, and before it. */
  sendAhead(text: string): void {
    this.#ahead.push({ text });
  }

  run(sql: string, values: readonly SqlValue[] = []): { changes: number; number: number } {
    const [outcome] = this.#send([this.#statement(sql, values)], true);
    return { changes: outcome?.count ?? 0, number: Number(outcome?.rows[0]?.[0] ?? 0) };
  }

  execute(sql: string): void {
    this.#send([{ text: sql }], true);
  }

  get inTransaction(): boolean {
    return this.#inTransaction;
  }

  /** Whether the database has ended the present transaction. */
  get hasFailed(): boolean {
    return this.#failure !== undefined;
  }

  /** Whether it did so only because of what others were doing at the same time. */
  get wasInterrupted(): boolean {
    return this.#failure instanceof InterruptedError;
  }

  /** Begins a transaction with the next statement, and these before it. What the last of them brings is handed over. */
  begin(first: string, onBegin?: (row: Row) => void): void {
    this.#inTransaction = true;
    this.#isBegun = false;
    this.#failure = undefined;
    this.#beginning = { text: `BEGIN; ${first}` };
    this.#ahead = [this.#beginning];
    this.#onBegin = onBegin;
  }

  /** Commits, with a last statement and what else is to be said then. Answers what the last statement has brought. */
  commit(
    last?: Readonly<{ sql: string; values: readonly SqlValue[]; closing: string }>,
  ): Outcome | undefined {
    if (this.#failure) throw this.#failure;
    if (!this.#isBegun && !last) {
      this.#end();
      return undefined;
    }
    const statements = last ? [this.#statement(last.sql, last.values)] : [];
    const outcomes = this.#send(
      [...statements, { text: last ? `${last.closing}; COMMIT` : "COMMIT" }],
      false,
    );
    // The database ends a transaction that has failed with a word of its own, and without an error.
    if (outcomes.at(-1)?.command !== "COMMIT") throw new Error("The database has taken the transaction back");
    this.#end();
    return last && outcomes[0];
  }

  rollback(): void {
    const isThere = this.#isBegun && !(this.#failure instanceof UnreachableError);
    this.#end();
    if (isThere) this.#ask({ statements: [{ text: "ROLLBACK" }] });
  }

  #end(): void {
    this.#inTransaction = false;
    this.#isBegun = false;
    this.#failure = undefined;
    this.#ahead = [];
    this.#parts = [];
    this.#savepoints = 0;
  }

  /** All parts that have not written yet can go back to the same point. */
  #makeSavepoint(): void {
    const fresh = this.#parts.filter(({ savepoint }) => savepoint === undefined);
    const [outer] = fresh;
    if (!outer) return;
    const name = `p${this.#savepoints++}`;
    for (const part of fresh) part.savepoint = name;
    outer.isOwn = true;
    this.#ahead.push({ text: `SAVEPOINT ${name}` });
  }

  savepoint<Result>(work: () => Result): Result {
    const part: Part = { savepoint: undefined, isOwn: false };
    this.#parts.push(part);
    try {
      const result = work();
      this.#parts.pop();
      if (part.isOwn) this.#ahead.push({ text: `RELEASE ${part.savepoint}` });
      return result;
    } catch (error) {
      this.#parts.pop();
      if (part.savepoint !== undefined && !this.#failure) this.#goBackTo(part.savepoint);
      throw error;
    }
  }

  #goBackTo(savepoint: string): void {
    // What was put off belongs to what is taken back, unless it is this point itself.
    const made = this.#ahead.findIndex(({ text }) => text === `SAVEPOINT ${savepoint}`);
    if (made >= 0) this.#ahead.splice(made + 1);
    else this.#ahead = [{ text: `ROLLBACK TO ${savepoint}` }];
  }

  async close(): Promise<void> {
    const { worker, port } = this.#thread;
    worker.ref();
    const ended = new Promise((resolve) => worker.once("exit", resolve));
    port.postMessage("close");
    await ended;
    port.close();
  }
}
