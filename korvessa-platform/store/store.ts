import { mkdirSync } from "node:fs";
import { join } from "node:path";
import type { Indexes, Query, Tables } from "korvessa-platform/collection/table";
import { aggregate, plan } from "korvessa-platform/documents/aggregate";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { LiveQueries } from "korvessa-platform/live/live-queries";
import { setting } from "korvessa-platform/settings";
import { CHANGES_SQL, ChangeLog, type ChangesListener, OwnChange } from "korvessa-platform/store/changes";
import { Engine, IN_MEMORY } from "korvessa-platform/store/engine";
import { Flush } from "korvessa-platform/store/flush";
import { COLLECTIONS_SQL } from "korvessa-platform/store/layout";
import { ReaderThread } from "korvessa-platform/store/reader-thread";
import { StoredTable } from "korvessa-platform/store/stored-table";

/** The database file of a folder. */
export const storeFile = (folder: string): string =>
  folder === IN_MEMORY ? IN_MEMORY : join(folder, "store.db");

export { IN_MEMORY };

export type StoreOptions = Readonly<{
  /** Where the data lies. ":memory:" keeps it in this process, for as long as that lives. */
  folder: string;
  /** Hears of a search that took long: in which collection, the selector's shape, the milliseconds. */
  onSlow?: (collection: string, shape: string, duration: number) => void;
}>;

const SETUP_SQL = `
  ${COLLECTIONS_SQL};
  ${CHANGES_SQL};
  CREATE TABLE IF NOT EXISTS marks (name TEXT PRIMARY KEY, position INTEGER NOT NULL) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS steps (number INTEGER PRIMARY KEY, name TEXT NOT NULL, done INTEGER NOT NULL)`;

/** Collections without a name of their own begin so. They live as long as the process. */
const LOCAL = "local-";

const MINUTE = 60_000;

/** For so many milliseconds older documents are indexed before anybody is served. */
const INDEXED_AT_ONCE = 20;

/** So many transactions of this process make it worth emptying the write-ahead log. */
const LONG_LOG = 1000;

/** For so many milliseconds the last try to write says whether the store can be written. */
const TRIED_LATELY = 5000;

/** Pages in that log after which a commit empties it itself, should the reading thread not come to it. */
const LONGEST_LOG = 32_000;

function refusePromise<Result>(result: Result): Result {
  if (typeof result === "object" && result !== null && "then" in result && typeof result.then === "function")
    throw new TypeError("A transaction cannot wait: its function must not answer a promise");
  return result;
}

/** The server's documents, in one embedded database file that several processes may share. */
export class Store implements Tables {
  readonly #engine: Engine;
  readonly #tables = new Map<string, StoredTable>();
  readonly #log: ChangeLog;
  readonly #flush: Flush | undefined;
  readonly #timer: NodeJS.Timeout;
  readonly reader: ReaderThread;
  #live: LiveQueries | undefined;
  #local: Store | undefined;
  readonly #completing = new Set<ChangesListener>();
  #written: OwnChange[] = [];
  #undone: OwnChange[] = [];
  #commits = 0;
  #shortening: Promise<void> | undefined;
  #isClosed = false;
  #tried = { at: -Infinity, succeeded: true };

  constructor(readonly options: StoreOptions) {
    const { folder } = options;
    if (folder !== IN_MEMORY) mkdirSync(folder, { recursive: true, mode: 0o700 });
    this.#engine = new Engine(storeFile(folder));
    this.reader = new ReaderThread(this);
    this.#engine.share(this.reader.isBuilt ? LONGEST_LOG : undefined);
    this.#engine.begin();
    this.#engine.execute(SETUP_SQL);
    this.#engine.commit();
    this.#log = new ChangeLog(this.#engine, (collection, id) => this.open(collection).read(id));
    this.#flush = folder === IN_MEMORY ? undefined : new Flush(storeFile(folder));
    this.#timer = setInterval(() => this.#trim(), MINUTE).unref();
  }

  /** The database itself, for the modules of this folder. */
  get engine(): Engine {
    return this.#engine;
  }

  open(name: string, indexes?: Indexes): StoredTable {
    if (name.startsWith(LOCAL) && this.options.folder !== IN_MEMORY) {
      this.#local ??= new Store({ folder: IN_MEMORY });
      return this.#local.open(name, indexes);
    }
    const present = this.#tables.get(name);
    if (present && (!indexes || present.indexes === indexes)) return present;
    const table = new StoredTable(name, this, this.#engine, indexes);
    this.#tables.set(name, table);
    this.#fillIndexes(table);
    return table;
  }

  /** Small collections have their indexes at once, others a little later. */
  #fillIndexes(table: StoredTable): void {
    const end = performance.now() + INDEXED_AT_ONCE;
    while (!this.#isClosed && table.isFilling) {
      if (performance.now() > end) {
        setImmediate(() => this.#fillIndexes(table));
        return;
      }
      table.fillIndexes();
    }
  }

  /** What the function reads and writes happens as a whole or not at all; within another call it can fail alone. */
  atomic<Result>(work: () => Result): Result {
    if (this.#engine.inTransaction) return this.#within(work);
    this.#engine.begin();
    let result: Result;
    let number = 0;
    try {
      result = refusePromise(work());
      const changes = [...this.#written];
      if (changes.length > 0) for (const complete of this.#completing) complete(changes);
      if (this.#written.length > 0) number = this.#log.note(this.#written);
      this.#engine.commit();
    } catch (error) {
      this.#undone.push(...this.#written.splice(0));
      this.#engine.rollback();
      this.#tellUndone();
      throw error;
    }
    if (++this.#commits >= LONG_LOG) this.#shortenLog();
    this.#flush?.written();
    const written = this.#written;
    this.#written = [];
    if (written.length > 0) this.#log.committed(number, written);
    this.#tellUndone();
    return result;
  }

  /** A live query that began within a transaction may have seen what was then taken back. */
  #tellUndone(): void {
    if (this.#undone.length === 0) return;
    const undone = this.#undone.splice(0);
    this.#live?.apply(
      undone.map(({ collection, id }) => ({ collection, id, after: this.open(collection).read(id) })),
    );
  }

  #within<Result>(work: () => Result): Result {
    const before = this.#written.length;
    try {
      return this.#engine.savepoint(() => refusePromise(work()));
    } catch (error) {
      this.#undone.push(...this.#written.splice(before));
      throw error;
    }
  }

  /** Runs a write in the present transaction, or in one of its own. */
  write<Result>(work: () => Result): Result {
    return this.#engine.inTransaction ? work() : this.atomic(work);
  }

  /** Whether something can be written: a full or broken disk still lets everybody read. */
  get isWritable(): boolean {
    const at = performance.now();
    if (at - this.#tried.at < TRIED_LATELY) return this.#tried.succeeded;
    this.#tried = { at, succeeded: false };
    try {
      this.write(() => {
        const now = [Date.now()];
        this.#engine.run("INSERT OR REPLACE INTO marks (name, position) VALUES ('health', ?)", now);
      });
      this.#tried = { at, succeeded: true };
    } catch (error) {
      console.error("The store cannot be written:", error);
    }
    return this.#tried.succeeded;
  }

  /** Notes a change for those who follow. The texts are the document's before and after. */
  note(collection: string, id: string, before: string | undefined, after: string | undefined): void {
    this.#written.push(new OwnChange(collection, id, before, after));
  }

  /** Resolves when everything that this process has written so far would survive a power cut. */
  durable(): Promise<void> {
    return this.#flush?.wait() ?? Promise.resolve();
  }

  /**
   * Calls back at the end of each transaction of this process with what it has written. What is written then is stored
   * with the rest or not at all. Answers the function that ends it.
   */
  completeWith(listener: ChangesListener): () => void {
    this.#completing.add(listener);
    return () => this.#completing.delete(listener);
  }

  /** Calls back with every committed change from now on, whichever process made it. */
  follow(listener: ChangesListener): () => void {
    return this.#log.follow(listener);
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

  /** The answer of a query that somebody follows, unless it may lack what this process has just written. */
  known(collection: string, query: Query): readonly Document[] | undefined {
    if (!this.#live || this.#live.isApplying || this.#engine.inTransaction) return undefined;
    return this.#live.answer(collection, query);
  }

  aggregate(collection: string, pipeline: readonly Selector[]): Fields[] {
    const { selector, stages } = plan(pipeline);
    const rows = this.open(collection).find({ selector });
    return aggregate(rows, stages, (name, wanted) => this.open(name).find({ selector: wanted }));
  }

  #trim(): void {
    if (this.#isClosed) return;
    try {
      // Keeps the figures by which the database chooses between indexes.
      this.#engine.execute("PRAGMA optimize");
      if (this.atomic(() => this.#log.trim())) setImmediate(() => this.#trim());
    } catch (error) {
      // Nobody's work depends on it, and the next minute tries again.
      console.error("Old changes could not be removed:", error);
    }
  }

  /** The reading thread moves what is written into the database file, so that no commit has to. */
  #shortenLog(): void {
    this.#commits = 0;
    if (!this.reader.isBuilt || this.#shortening) return;
    this.#shortening = this.reader
      .shortenLog()
      .catch((error: unknown) => console.error("The log could not be shortened:", error))
      .finally(() => (this.#shortening = undefined));
  }

  async close(): Promise<void> {
    if (this.#isClosed) return;
    this.#isClosed = true;
    clearInterval(this.#timer);
    this.#log.close();
    await this.#local?.close();
    await this.#shortening;
    await this.reader.close();
    await this.#flush?.close();
    // Whoever copies the file of a stopped server gets all data.
    this.#engine.first("PRAGMA wal_checkpoint(PASSIVE)");
    this.#engine.close();
  }
}

const logSlow = (collection: string, shape: string, duration: number): void =>
  console.warn(`Searching ${collection} for ${shape} took ${duration} ms: an index may be missing`);

/** Opens the data in a folder, creating it when it is new. */
export function openStore(options: StoreOptions): Store {
  const isDevelopment = setting("public.environment") === "development";
  return new Store({ ...(isDevelopment ? { onSlow: logSlow } : {}), ...options });
}
