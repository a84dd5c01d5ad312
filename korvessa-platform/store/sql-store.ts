import { setTimeout as wait } from "node:timers/promises";
import { afterwards } from "korvessa-platform/afterwards";
import {
  type AtomicOptions,
  BeginAnewError,
  type Indexes,
  type Query,
  isPassing,
} from "korvessa-platform/collection/table";
import { aggregate, plan } from "korvessa-platform/documents/aggregate";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { LiveQueries } from "korvessa-platform/live/live-queries";
import { OwnChange, UnreadChange } from "korvessa-platform/store/changes";
import type { ChangesListener, DocumentStore, Reader } from "korvessa-platform/store/document-store";
import type { SqlConnection } from "korvessa-platform/store/engine";
import type { TableLayout } from "korvessa-platform/store/plan";
import type { Upkeep } from "korvessa-platform/store/reading";
import type { RecentReads, Stored } from "korvessa-platform/store/recent-reads";
import { StoredTable } from "korvessa-platform/store/stored-table";

/** For so many milliseconds older documents are indexed before anybody is served. */
const INDEXED_AT_ONCE = 20;
/** So many milliseconds after a failure that will pass it is tried again. */
const FILL_AGAIN_AFTER = 1000;
/** Another one, such as a full disk, somebody has to mend. */
const MENDED_AFTER = 60_000;
/** In milliseconds. By then an older version has mostly ended that ran beside this one. */
const OTHERS_LEAVE_WITHIN = 10 * 60_000;
/** In milliseconds. So often somebody looks who can only go on with an index. */
const LOOK_AGAIN_AFTER = 10;

/** Collections without a name of their own begin so. They live as long as the process. */
const LOCAL = "local-";

/** Hears of a search that took long: in which collection, the selector's shape, the milliseconds. */
export type SlowListener = (collection: string, shape: string, duration: number) => void;

/** The table of marks and steps, which are the same everywhere. */
export const WORK_SQL = `
  CREATE TABLE IF NOT EXISTS marks (name TEXT PRIMARY KEY, position BIGINT NOT NULL);
  CREATE TABLE IF NOT EXISTS steps (number INTEGER PRIMARY KEY, name TEXT NOT NULL, done BIGINT NOT NULL)`;

export function writeMark(connection: SqlConnection, name: string, position: number | undefined): void {
  if (position === undefined) connection.run("DELETE FROM marks WHERE name = ?", [name]);
  else
    connection.run(
      "INSERT INTO marks (name, position) VALUES (?, ?) ON CONFLICT (name) DO UPDATE SET position = excluded.position",
      [name, position],
    );
}

function refusePromise<Result>(result: Result): Result {
  if (typeof result === "object" && result !== null && "then" in result && typeof result.then === "function")
    throw new TypeError("A transaction cannot wait: its function must not answer a promise");
  return result;
}

/** What the stores of all databases have in common: the tables, what a transaction is, and live queries. */
export abstract class SqlStore implements DocumentStore {
  readonly #tables = new Map<string, StoredTable>();
  /** Those that another process has changed. */
  readonly #changed = new Set<StoredTable>();
  readonly #completing = new Set<ChangesListener>();
  #live: LiveQueries | undefined;
  #local: SqlStore | undefined;
  #written: OwnChange[] = [];
  #undone: OwnChange[] = [];
  protected isClosed = false;
  /** What the running transaction need not read again, where the engine can tell. */
  recent: RecentReads | undefined;
  /** While only reading is allowed: whether somebody has tried to write. */
  #refusal: { hasTried: boolean } | undefined;

  abstract readonly engine: SqlConnection;
  abstract readonly folder: string;
  abstract readonly reader: Reader;
  abstract readonly onSlow: SlowListener | undefined;
  abstract readonly isWritable: boolean;
  abstract readonly othersWait: boolean;

  /** A store for what lives no longer than the process; nothing when this is one. */
  protected abstract openLocal(): SqlStore | undefined;
  abstract readLayout(name: string): TableLayout | undefined;
  /** Creates a collection's table, or adapts it to indexes that are declared anew. */
  abstract openLayout(name: string, indexes: Indexes | undefined): TableLayout;
  /** Runs a transaction: within it `carryOut` does the work, and `takeWritten` or `takeBack` ends it. */
  protected abstract transact<Result>(work: () => Result, options?: AtomicOptions): Result;
  abstract durable(): Promise<void>;
  abstract follow(listener: ChangesListener): () => void;
  /** Does something that all processes of this store must do one after the other. */
  abstract alone(work: () => Promise<void>): Promise<void>;
  /** Copies all data before it is changed, where that is this program's business. */
  abstract backUpFirst(): Promise<void>;
  /** What the reading thread does for a database that is a file of ours. */
  abstract maintain(task: Upkeep): void;

  open(name: string, indexes?: Indexes): StoredTable {
    if (name.startsWith(LOCAL)) {
      this.#local ??= this.openLocal();
      if (this.#local) return this.#local.open(name, indexes);
    }
    const present = this.#tables.get(name);
    if (present && (!indexes || present.indexes === indexes)) return present;
    const table = this.createTable(name, indexes);
    this.#tables.set(name, table);
    // What is done for it within a transaction goes when that is refused.
    if (this.inTransaction) afterwards(() => this.#fillIndexes(table));
    else this.#fillIndexes(table);
    return table;
  }

  protected createTable(name: string, indexes: Indexes | undefined): StoredTable {
    return new StoredTable(name, this, this.engine, indexes);
  }

  /** The tables look up how their documents lie before they are used again. */
  protected forgetLayouts(): void {
    for (const table of this.#tables.values()) table.forgetLayout();
  }

  /** Has all live queries look anew at what is stored. Answers the collections that this process knows. */
  protected askAnew(): readonly string[] {
    this.#live?.askAnew();
    return [...this.#tables.keys()];
  }

  /** Small collections have their indexes at once, others a little later, or when the database is back or less busy. */
  #fillIndexes(table: StoredTable, isPatient = false): void {
    if (this.isClosed) return;
    const end = performance.now() + INDEXED_AT_ONCE;
    try {
      while (table.isFilling && performance.now() < end) table.fillIndexes();
      if (table.isFilling) setImmediate(() => this.#fillIndexes(table, isPatient));
    } catch (error) {
      const patience = isPassing(error) ? FILL_AGAIN_AFTER : MENDED_AFTER;
      setTimeout(() => this.#fillIndexes(table, true), patience).unref();
      if (!isPassing(error)) throw error;
      // A command's own output may be data.
      if (!isPatient) console.warn(`The indexes of ${table.name} have to wait: ${error.message}`);
    }
  }

  /**
   * Another process has changed a table. It may be of an older version that does not know all indexes, or have ended before
   * they were filled.
   */
  lookAfterIndexes(table: StoredTable): void {
    if (this.#changed.has(table)) return;
    this.#changed.add(table);
    const look = () => {
      this.#changed.delete(table);
      table.restoreIndexes();
      this.#fillIndexes(table);
    };
    setTimeout(look, OTHERS_LEAVE_WITHIN).unref();
  }

  async indexed(name: string): Promise<void> {
    const table = this.open(name);
    while (!this.isClosed && table.isFilling) await wait(LOOK_AGAIN_AFTER);
  }

  protected get inTransaction(): boolean {
    return this.engine.inTransaction;
  }

  protected get hasWritten(): boolean {
    return this.#written.length > 0;
  }

  /** A database in this process ends with it. */
  get life(): string {
    return "";
  }

  get hasToldAll(): boolean {
    return false;
  }

  /** A part of the running transaction that can fail alone. */
  protected part<Result>(work: () => Result): Result {
    return this.engine.savepoint(work);
  }

  /** What the function reads and writes happens as a whole or not at all; within another call it can fail alone. */
  atomic<Result>(work: () => Result, options?: AtomicOptions): Result {
    if (this.#refusal) return refusePromise(work());
    return this.inTransaction ? this.#within(work) : this.transact(work, options);
  }

  /** Does a transaction's work, and what completes it. Answers its result beside what was written. */
  protected carryOut<Result>(work: () => Result): { result: Result; written: readonly OwnChange[] } {
    const result = refusePromise(work());
    const changes = [...this.#written];
    if (changes.length > 0) for (const complete of this.#completing) complete(changes);
    return { result, written: this.#written };
  }

  /** What the transaction that has just been committed had written. */
  protected takeWritten(): readonly OwnChange[] {
    const written = this.#written;
    this.#written = [];
    return written;
  }

  /** Forgets what the transaction had written, from there on, that was just taken back, and answers it. */
  protected takeBack(from = 0): readonly OwnChange[] {
    const undone = this.#written.splice(from);
    for (const { collection, id } of undone) this.recent?.written(collection, id, undefined);
    this.#undone.push(...undone);
    return undone;
  }

  /** A live query that began within a transaction may have seen what was then taken back. */
  protected tellUndone(): void {
    if (this.#undone.length === 0) return;
    const undone = this.#undone.splice(0);
    const read = (collection: string, id: string) => this.open(collection).read(id);
    this.#live?.apply(undone.map(({ collection, id }) => new UnreadChange(collection, id, read)));
  }

  #within<Result>(work: () => Result): Result {
    const before = this.#written.length;
    try {
      return this.part(() => refusePromise(work()));
    } catch (error) {
      this.takeBack(before);
      throw error;
    }
  }

  /** Runs a write in the present transaction, or in one of its own. */
  write<Result>(work: () => Result, options?: AtomicOptions): Result {
    if (this.#refusal) {
      this.#refusal.hasTried = true;
      throw new BeginAnewError("Nothing is written while only reading is allowed");
    }
    return this.inTransaction ? work() : this.atomic(work, options);
  }

  ifUnwritten<Result>(work: () => Result): Readonly<{ result: Result }> | undefined {
    const refusal = { hasTried: false };
    this.#refusal = refusal;
    try {
      const result = refusePromise(work());
      return refusal.hasTried ? undefined : { result };
    } catch (error) {
      if (refusal.hasTried) return undefined;
      throw error;
    } finally {
      this.#refusal = undefined;
    }
  }

  /** The store of a standby machine, where a query may ask one; nothing when this one answers itself. */
  standbyFor(_collection: string, _query: Query): SqlStore | undefined {
    return undefined;
  }

  /** Notes a change for those who follow. */
  note(collection: string, id: string, before: Stored | undefined, after: Stored | undefined): void {
    this.recent?.written(collection, id, after);
    this.#written.push(new OwnChange(collection, id, before, after));
  }

  completeWith(listener: ChangesListener): () => void {
    this.#completing.add(listener);
    return () => this.#completing.delete(listener);
  }

  get live(): LiveQueries {
    if (!this.#live) {
      const live = new LiveQueries({
        find: (collection, query) => this.open(collection).find(query),
        order: (collection, id) => this.open(collection).order(id),
      });
      this.follow((changes) => live.apply(changes));
      this.#live = live;
    }
    return this.#live;
  }

  /** Whether each change of this collection has its document read. */
  protected isFollowing(collection: string): boolean {
    return this.#live?.isFollowing(collection) ?? false;
  }

  /** The answer of a query that somebody follows, unless it may lack what this process has just written. */
  known(collection: string, query: Query): readonly Document[] | undefined {
    if (!this.#live || this.#live.isApplying || this.inTransaction) return undefined;
    return this.#live.answer(collection, query);
  }

  aggregate(collection: string, pipeline: readonly Selector[]): Fields[] {
    const { selector, stages } = plan(pipeline);
    const rows = this.open(collection).find({ selector });
    return aggregate(rows, stages, (name, wanted) => this.open(name).find({ selector: wanted }));
  }

  mark(name: string): number | undefined {
    const row = this.engine.first("SELECT position FROM marks WHERE name = ?", [name]);
    return row && Number(row[0]);
  }

  setMark(name: string, position: number | undefined): void {
    writeMark(this.engine, name, position);
  }

  async close(): Promise<void> {
    await this.#local?.close();
  }
}
