import type { ThreadGate } from "korvessa-platform/store/thread-gate";
import { WaitingSign } from "korvessa-platform/store/waiting-sign";
import { Database, type Statement } from "korvessa-vendor/libsql";

/** What can be bound to a statement. Anything else, a boolean for example, would end the process. */
export type SqlValue = string | number | null | Uint8Array;
export type Row = readonly unknown[];

/** What tables need of a database, whichever it is. Question marks in the SQL stand for the values. */
export interface SqlConnection {
  first(sql: string, values?: readonly SqlValue[]): Row | undefined;
  all(sql: string, values?: readonly SqlValue[]): Row[];
  /** Answers how many rows changed and the last one's number. */
  run(sql: string, values?: readonly SqlValue[]): { changes: number; number: number };
  /** The same for who needs no answer: it may go out with the next statement. */
  post(sql: string, values?: readonly SqlValue[]): void;
  /** Runs statements that are needed once. */
  execute(sql: string): void;
  readonly inTransaction: boolean;
  /** A part of the running transaction that can fail alone. */
  savepoint<Result>(work: () => Result): Result;
}

/** The file name of a database that lives as long as its connection. */
export const IN_MEMORY = ":memory:";

/** How long a write waits for another process that is writing. */
const BUSY_TIMEOUT = 10_000;
/** In its first minutes a process has no clients yet, and another one may be filling the store for both. */
const OPENING = 180_000;
/** How soon it looks again. The database itself would wait up to 100 ms between two looks, and miss every short gap. */
const LOOK_AGAIN = 0.3;
const KEPT_STATEMENTS = 1000;

/** A name as SQL takes it. Names are checked where they come in; this keeps a slip from becoming SQL. */
export const quoted = (name: string): string => `"${name.replaceAll('"', '""')}"`;

export const codeOf = (error: unknown): unknown =>
  error instanceof Error && "code" in error ? error.code : undefined;

/** Another process is writing, and went on longer than this one wanted to wait. */
export const isBusy = (error: unknown): boolean => String(codeOf(error)).startsWith("SQLITE_BUSY");

export const isMissingTable = (error: unknown): error is Error =>
  error instanceof Error && (error.message.includes("no such table") || codeOf(error) === "42P01");

/** By which databases refuse a value that must be unique. */
const DUPLICATE: readonly unknown[] = ["SQLITE_CONSTRAINT_UNIQUE", "SQLITE_CONSTRAINT_PRIMARYKEY", "23505"];

export const isDuplicate = (error: unknown): error is Error => DUPLICATE.includes(codeOf(error));

let gate: ThreadGate | undefined;

/** Has all that this thread does with databases go through a gate. */
export const useThreadGate = (own: ThreadGate): void => void (gate = own);

const inDriver = <Result>(call: () => Result): Result => (gate ? gate.pass(call) : call());

/**
 * One connection to the embedded database. Every statement is prepared once and kept; the file itself stays open
 * until these are collected as garbage, at the latest when the process ends.
 */
export class Engine implements SqlConnection {
  readonly #database: Database;
  readonly #statements = new Map<string, Statement>();
  readonly #sleeper = new Int32Array(new SharedArrayBuffer(4));
  readonly #openedAt = performance.now();
  #sign: WaitingSign | undefined;
  #savepoints = 0;

  constructor(
    readonly file: string,
    readonly timeout = BUSY_TIMEOUT,
  ) {
    this.#database = inDriver(() => new Database(file, { timeout: 0 }));
  }

  get #waiting(): WaitingSign {
    return (this.#sign ??= new WaitingSign(this.file));
  }

  /** Whether another process has waited for its turn to write since this was last asked. */
  get othersWait(): boolean {
    return this.file !== IN_MEMORY && this.#waiting.isRaised();
  }

  /** Tries again while another process is writing. */
  #patiently<Result>(work: () => Result): Result {
    const start = performance.now();
    const longest = this.timeout && Math.max(this.timeout, this.#openedAt + OPENING - start);
    for (;;) {
      try {
        return inDriver(work);
      } catch (error) {
        if (!isBusy(error) || this.inTransaction || performance.now() - start >= longest) throw error;
        this.#waiting.raise();
        Atomics.wait(this.#sleeper, 0, 0, LOOK_AGAIN);
      }
    }
  }

  /**
   * Lets several processes read while one of them writes. A commit that finds more pages than `longestLog` in the
   * write-ahead log moves them into the file itself.
   */
  share(longestLog = 1000): void {
    if (this.first("PRAGMA journal_mode")?.[0] !== "wal") this.first("PRAGMA journal_mode = WAL");
    // Commits reach the disk with the shared flush; the log itself is written in an order that cannot tear.
    this.execute("PRAGMA synchronous = NORMAL");
    this.execute("PRAGMA temp_store = MEMORY");
    // Who was deleted is not to be read in the file's free pages.
    this.execute("PRAGMA secure_delete = ON");
    this.execute("PRAGMA cache_size = -65536");
    this.execute("PRAGMA analysis_limit = 400");
    this.first(`PRAGMA wal_autocheckpoint = ${longestLog}`);
  }

  #statement(sql: string): Statement {
    let statement = this.#statements.get(sql);
    if (!statement) {
      statement = this.#database.prepare(sql);
      if (statement.reader) statement.raw();
      if (this.#statements.size >= KEPT_STATEMENTS) {
        const [oldest] = this.#statements.keys();
        if (oldest !== undefined) this.#statements.delete(oldest);
      }
      this.#statements.set(sql, statement);
    }
    return statement;
  }

  first(sql: string, values: readonly SqlValue[] = []): Row | undefined {
    const row = this.#patiently(() => this.#statement(sql).get(values));
    return Array.isArray(row) ? row : undefined;
  }

  /** Always reads to the end: a statement left half read would keep showing this process an old state. */
  all(sql: string, values: readonly SqlValue[] = []): Row[] {
    return this.#patiently(() => this.#statement(sql).all(values)).filter(Array.isArray);
  }

  /** Answers how many rows changed and the last one's number. */
  run(sql: string, values: readonly SqlValue[] = []): { changes: number; number: number } {
    const { changes, lastInsertRowid } = this.#patiently(() => this.#statement(sql).run(values));
    return { changes, number: Number(lastInsertRowid) };
  }

  post(sql: string, values?: readonly SqlValue[]): void {
    this.run(sql, values);
  }

  /** Runs statements that are needed once. Outside of a transaction they may run twice. */
  execute(sql: string): void {
    this.#patiently(() => this.#database.exec(sql));
  }

  /** Holds writers up until the write-ahead log can begin anew, for as long as a write would wait. */
  restartLog(): void {
    this.execute(`PRAGMA busy_timeout = ${this.timeout}`);
    this.first("PRAGMA wal_checkpoint(RESTART)");
    this.execute("PRAGMA busy_timeout = 0");
  }

  get inTransaction(): boolean {
    // The driver ends the process when a closed database is asked.
    return this.#database.open && this.#database.inTransaction;
  }

  begin(): void {
    this.run("BEGIN IMMEDIATE");
  }

  commit(): void {
    this.run("COMMIT");
  }

  /** Some errors, a full disk for one, have ended the transaction already. */
  rollback(): void {
    if (this.inTransaction) this.run("ROLLBACK");
  }

  /** A part of the running transaction that can fail alone. */
  savepoint<Result>(work: () => Result): Result {
    const name = `s${this.#savepoints++}`;
    this.run(`SAVEPOINT ${name}`);
    try {
      const result = work();
      this.run(`RELEASE ${name}`);
      return result;
    } catch (error) {
      if (this.inTransaction) {
        this.run(`ROLLBACK TO ${name}`);
        this.run(`RELEASE ${name}`);
      }
      throw error;
    } finally {
      this.#savepoints--;
    }
  }

  /** Differs from the last answer when another connection has written. */
  dataVersion(): unknown {
    return this.first("PRAGMA data_version")?.[0];
  }

  close(): void {
    this.#statements.clear();
    this.#database.close();
    this.#sign?.close();
    this.#sign = undefined;
  }
}
