import { join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import type { Indexes } from "korvessa-platform/collection/table";
import { setting } from "korvessa-platform/settings";
import { keepPrivate, makeDataFolder } from "korvessa-platform/store/access";
import { backUp } from "korvessa-platform/store/backup";
import { CHANGES_SQL, ChangeLog } from "korvessa-platform/store/changes";
import type { ChangesListener } from "korvessa-platform/store/document-store";
import { Engine, IN_MEMORY, codeOf, isBusy } from "korvessa-platform/store/engine";
import { Flush } from "korvessa-platform/store/flush";
import { COLLECTIONS_SQL, Layout, openLayout } from "korvessa-platform/store/layout";
import { ReaderThread } from "korvessa-platform/store/reader-thread";
import type { Upkeep } from "korvessa-platform/store/reading";
import { RecentReads } from "korvessa-platform/store/recent-reads";
import { type SlowListener, SqlStore, WORK_SQL } from "korvessa-platform/store/sql-store";

/** The database file of a folder. */
export const storeFile = (folder: string): string =>
  folder === IN_MEMORY ? IN_MEMORY : join(folder, "store.db");

export type StoreOptions = Readonly<{
  /** Where the data lies. ":memory:" keeps it in this process, for as long as that lives. */
  folder: string;
  onSlow?: SlowListener;
}>;

const SETUP_SQL = `
  ${COLLECTIONS_SQL};
  ${CHANGES_SQL};
  ${WORK_SQL}`;

const MINUTE = 60_000;

/** So many transactions of this process make it worth emptying the write-ahead log. */
const LONG_LOG = 1000;

/** For so many milliseconds the last try to write says whether the store can be written. */
const TRIED_LATELY = 5000;

/** Pages in that log after which a commit empties it itself, should the reading thread not come to it. */
const LONGEST_LOG = 32_000;

/** Pages in it that make it worth stopping writers for a moment. */
const WORTH_A_PAUSE = 16_000;

const LOCK_FILE = "steps.lock";
const TRY_EVERY = 100;

/** The server's documents, in one embedded database file that several processes may share. */
export class Store extends SqlStore {
  readonly engine: Engine;
  readonly reader: ReaderThread;
  readonly #log: ChangeLog;
  readonly #flush: Flush | undefined;
  readonly #timer: NodeJS.Timeout;
  #commits = 0;
  #shortening: Promise<void> | undefined;
  #tried = { at: -Infinity, succeeded: true };
  readonly #reads = new RecentReads();
  #version: unknown;

  constructor(readonly options: StoreOptions) {
    super();
    const { folder } = options;
    if (folder !== IN_MEMORY) {
      makeDataFolder(folder);
      keepPrivate(storeFile(folder));
    }
    this.engine = new Engine(storeFile(folder));
    this.reader = new ReaderThread(this, { folder });
    this.engine.share(this.reader.isBuilt ? LONGEST_LOG : undefined);
    this.engine.begin();
    this.engine.execute(SETUP_SQL);
    this.engine.commit();
    this.#log = new ChangeLog(this.engine, (collection, id) => this.open(collection).read(id));
    this.#flush = folder === IN_MEMORY ? undefined : new Flush(storeFile(folder));
    this.#timer = setInterval(() => this.#trim(), MINUTE).unref();
  }

  get folder(): string {
    return this.options.folder;
  }

  get onSlow(): SlowListener | undefined {
    return this.options.onSlow;
  }

  get othersWait(): boolean {
    return this.engine.othersWait;
  }

  protected openLocal(): Store | undefined {
    return this.folder === IN_MEMORY ? undefined : new Store({ folder: IN_MEMORY });
  }

  readLayout(name: string): Layout | undefined {
    return Layout.read(this.engine, name);
  }

  openLayout(name: string, indexes: Indexes | undefined): Layout {
    return openLayout(this.engine, name, indexes);
  }

  protected transact<Result>(work: () => Result): Result {
    this.engine.begin();
    let result: Result;
    let number = 0;
    try {
      this.#recall();
      const done = this.carryOut(work);
      result = done.result;
      if (done.written.length > 0) number = this.#log.note(done.written);
      this.engine.commit();
    } catch (error) {
      this.takeBack();
      this.engine.rollback();
      this.recent = undefined;
      this.tellUndone();
      throw error;
    }
    this.recent = undefined;
    if (++this.#commits >= LONG_LOG) this.#shortenLog();
    this.#flush?.written();
    const written = this.takeWritten();
    if (written.length > 0) this.#log.committed(number, written);
    this.tellUndone();
    return result;
  }

  /** Until the transaction ends nobody else writes. What was read before holds if nobody has written since. */
  #recall(): void {
    const version = this.engine.dataVersion();
    if (version !== this.#version) this.#reads.clear();
    this.#version = version;
    this.recent = this.#reads;
  }

  override get hasToldAll(): boolean {
    return this.recent !== undefined && !this.hasWritten && this.#log.hasTold(this.#version);
  }

  get isWritable(): boolean {
    const at = performance.now();
    if (at - this.#tried.at < TRIED_LATELY) return this.#tried.succeeded;
    this.#tried = { at, succeeded: false };
    try {
      this.write(() => this.setMark("health", Date.now()));
      this.#tried = { at, succeeded: true };
    } catch (error) {
      console.error("The store cannot be written:", error);
    }
    return this.#tried.succeeded;
  }

  durable(): Promise<void> {
    return this.#flush?.wait() ?? Promise.resolve();
  }

  follow(listener: ChangesListener): () => void {
    return this.#log.follow(listener);
  }

  /** The lock is the system's: it goes with the process that holds it. */
  async alone(work: () => Promise<void>): Promise<void> {
    if (this.folder === IN_MEMORY) return work();
    const lock = new Engine(join(this.folder, LOCK_FILE), 0);
    try {
      for (let isHeld = false; !isHeld;) {
        try {
          lock.begin();
          isHeld = true;
        } catch (error) {
          if (!isBusy(error)) throw error;
          await wait(TRY_EVERY);
        }
      }
      await work();
    } finally {
      lock.rollback();
      lock.close();
    }
  }

  async backUpFirst(): Promise<void> {
    if (this.folder !== IN_MEMORY) await backUp(this);
  }

  maintain(task: Upkeep): void {
    if (task.task === "copy") {
      this.engine.run("VACUUM INTO ?", [task.file]);
      return;
    }
    const [, pages] = this.engine.first("PRAGMA wal_checkpoint(PASSIVE)") ?? [];
    // Writers begin the log anew when they find it empty. Without a pause it never is: then they are held up.
    if (Number(pages) > WORTH_A_PAUSE) this.engine.restartLog();
  }

  #trim(): void {
    if (this.isClosed) return;
    try {
      // Keeps the figures by which the database chooses between indexes.
      this.engine.execute("PRAGMA optimize");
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

  override async close(): Promise<void> {
    if (this.isClosed) return;
    this.isClosed = true;
    clearInterval(this.#timer);
    this.#log.close();
    await super.close();
    await this.#shortening;
    await this.reader.close();
    await this.#flush?.close();
    try {
      // Whoever copies the file of a stopped server gets all data, and the log holds nothing that was deleted.
      this.engine.first("PRAGMA wal_checkpoint(TRUNCATE)");
    } catch (error) {
      // On a full disk it stays in the log, where the next process finds it.
      if (codeOf(error) !== "SQLITE_FULL") throw error;
    } finally {
      this.engine.close();
    }
  }
}

/** A search for many alternatives says the same again and again. In characters. */
const LONGEST_SHAPE = 500;

const logged = new Set<string>();

function logSlow(collection: string, shape: string, duration: number): void {
  const search = `${collection} for ${shape.length > LONGEST_SHAPE ? `${shape.slice(0, LONGEST_SHAPE)} …` : shape}`;
  if (logged.has(search)) return;
  logged.add(search);
  console.warn(`Searching ${search} took ${duration} ms: an index may be missing`);
}

/** In development slow searches are logged, each once. */
export const slowListener = (): Pick<StoreOptions, "onSlow"> =>
  setting("public.environment") === "development" ? { onSlow: logSlow } : {};

/** Opens the data in a folder, creating it when it is new. */
export const openStore = (options: StoreOptions): Store => new Store({ ...slowListener(), ...options });
