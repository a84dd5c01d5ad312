import { AsyncLocalStorage } from "node:async_hooks";
import { mkdirSync } from "node:fs";
import type { AtomicOptions, Indexes, Query, ReadPreference } from "korvessa-platform/collection/table";
import type { Selector } from "korvessa-platform/documents/types";
import { randomId } from "korvessa-platform/random";
import { type OwnChange, readNoted, writeNoted } from "korvessa-platform/store/changes";
import type { ChangesListener } from "korvessa-platform/store/document-store";
import { IN_MEMORY } from "korvessa-platform/store/engine";
import type { TableLayout } from "korvessa-platform/store/plan";
import { CHANGES_SQL, ChangeFeed, LAST_SQL, NOTIFY_SQL } from "korvessa-platform/store/postgres/change-feed";
import { PostgresEngine, UnreachableError } from "korvessa-platform/store/postgres/engine";
import { COLLECTIONS_SQL, PostgresLayout, openPostgresLayout } from "korvessa-platform/store/postgres/layout";
import { Memory } from "korvessa-platform/store/postgres/memory";
import { connectionProgram } from "korvessa-platform/store/postgres/programs";
import { ReadSet } from "korvessa-platform/store/postgres/read-set";
import { ReadingStore } from "korvessa-platform/store/postgres/reading-store";
import { connect } from "korvessa-platform/store/postgres/session";
import { SafeWrites } from "korvessa-platform/store/postgres/writes";
import { ReaderThread } from "korvessa-platform/store/reader-thread";
import { type SlowListener, SqlStore, WORK_SQL } from "korvessa-platform/store/sql-store";
import { Store, type StoreOptions } from "korvessa-platform/store/store";

export type PostgresOptions = StoreOptions &
  Readonly<{
    /** The address of the database: postgresql://user:password@host/name. */
    databaseUrl: string;
    /** A standby machine that follows it: what may be a moment old is read there. */
    replicaUrl?: string;
  }>;

/** The locks of this program among all that the database may know. */
const LOCKS = 1_265_988_179;
const lock = (kind: "setup" | "order" | "steps" | "writing"): string =>
  `${LOCKS}, ${["setup", "order", "steps", "writing"].indexOf(kind)}`;

/**
 * Transactions that run beside each other share the lock of writing, and one that must be alone has it for itself: so it
 * never waits for a document that somebody holds who waits for it. Whoever shares it gets a place in the order of
 * changes at the end, and holds that lock no longer than it takes to look back and commit.
 */
const WRITE_ALONE_SQL = `SELECT pg_advisory_xact_lock(${lock("writing")})`;
const WRITE_BESIDE_SQL = `SELECT pg_advisory_xact_lock_shared(${lock("writing")})`;
const TAKE_PLACE_SQL = `SELECT pg_advisory_xact_lock(${lock("order")})`;

/** The number of the last change to any layout, and that of the last change to documents. */
const STATE_SQL = `SELECT (SELECT last_value FROM layouts), (${LAST_SQL})`;
const NOTE_SQL = "INSERT INTO changes (writer, written) VALUES (?, ?) RETURNING number";

/** In milliseconds. Two that want each other's documents wait no longer, and begin anew. */
const GIVE_WAY_SQL = "SET LOCAL lock_timeout = 2000";

/** How often work runs beside that of others before these have to wait for it. */
const MOST_TRIES = 2;

/** Which try a piece of code belongs to, also after it has waited for something. */
const attempts = new AsyncLocalStorage<{ isOver: boolean }>();

/** With these preferences a query goes to the standby machine: its answer may be a moment old. */
const ON_STANDBY: readonly ReadPreference[] = ["secondary", "secondaryPreferred"];

/** In milliseconds, between two clocks. */
const LARGEST_DIFFERENCE = 2000;

/** For so long nobody waits for a standby machine that did not answer. */
const STANDBY_AWAY = 10_000;

const MINUTE = 60_000;

/** For so many milliseconds the last try to write says whether the store can be written. */
const TRIED_LATELY = 1000;
/** After a failure whoever asks learns soon that the database is back. */
const TRY_AGAIN_AFTER = 250;

/** The documents of servers on several machines, in a PostgreSQL database that all of them name. */
export class PostgresStore extends SqlStore {
  readonly engine: PostgresEngine;
  readonly reader: ReaderThread;
  readonly #writer = randomId();
  readonly #feed: ChangeFeed;
  readonly #safe: SafeWrites;
  readonly #timer: NodeJS.Timeout;
  readonly #memory = new Memory();
  #standby: ReadingStore | undefined;
  #standbyAwayUntil = 0;
  #layouts: unknown;
  #reads: ReadSet | undefined;
  #tried = { at: -Infinity, succeeded: true };

  constructor(readonly options: PostgresOptions) {
    super();
    const { databaseUrl, replicaUrl = databaseUrl, folder } = options;
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    this.engine = new PostgresEngine(databaseUrl, connectionProgram());
    this.engine.begin(`SELECT pg_advisory_xact_lock(${lock("setup")})`);
    this.engine.execute([COLLECTIONS_SQL, CHANGES_SQL, WORK_SQL].join(";"));
    this.engine.commit();
    this.#compareClocks();
    this.reader = new ReaderThread(this, { folder, databaseUrl: replicaUrl });
    this.#safe = new SafeWrites(databaseUrl);
    this.#feed = new ChangeFeed(
      databaseUrl,
      this.#writer,
      () => Number(this.engine.first(LAST_SQL)?.[0]),
      (collection, id) => this.open(collection).read(id),
      () => this.#beginAnew(),
    );
    // It hears of each change before anybody who might read the document.
    this.follow((changes) => {
      for (const { collection, id } of changes) this.#memory.drop(collection, id);
    });
    this.#timer = setInterval(() => this.#trim(), MINUTE).unref();
  }

  /** Servers tell by the time whether another one still works at something. */
  #compareClocks(): void {
    const start = Date.now();
    const [time] = this.engine.first("SELECT extract(epoch FROM clock_timestamp()) * 1000") ?? [];
    const patience = (Date.now() - start) / 2;
    const difference = Math.abs(Number(time) - start - patience);
    if (difference > LARGEST_DIFFERENCE + patience)
      throw new Error(
        `This machine's clock and the database's differ by ${Math.round(difference / 1000)} seconds: have both follow a time server`,
      );
  }

  get folder(): string {
    return this.options.folder;
  }

  get onSlow(): SlowListener | undefined {
    return this.options.onSlow;
  }

  /** A transaction reads where it writes, and so does everybody while the standby machine is away. */
  override standbyFor(collection: string, { readPreference = "primary" }: Query): SqlStore | undefined {
    const { replicaUrl, folder } = this.options;
    if (!replicaUrl || this.engine.inTransaction || !ON_STANDBY.includes(readPreference)) return undefined;
    if (performance.now() < this.#standbyAwayUntil && readPreference !== "secondary") return undefined;
    try {
      this.#standby ??= new ReadingStore(replicaUrl, folder);
      this.#standby.engine.first("SELECT 1");
      // A new collection may not have come there yet.
      this.#standby.open(collection);
      return this.#standby;
    } catch (error) {
      if (readPreference === "secondary") throw error;
      this.#standbyAwayUntil = performance.now() + STANDBY_AWAY;
      return undefined;
    }
  }

  /** Whoever waits for the lock of writing stands in a queue, and gets it as soon as it is free. */
  get othersWait(): boolean {
    return false;
  }

  protected openLocal(): Store {
    return new Store({ folder: IN_MEMORY });
  }

  readLayout(name: string): TableLayout | undefined {
    return PostgresLayout.read(this.engine, name);
  }

  openLayout(name: string, indexes: Indexes | undefined): TableLayout {
    return openPostgresLayout(this.engine, name, indexes);
  }

  /**
   * What a transaction has checked still holds when it is stored. One that can only run once has all others wait from
   * its beginning. One that may repeat waits for nobody until its end, and begins anew when others have written
   * meanwhile what it had read.
   */
  protected transact<Result>(work: () => Result, { mayRepeat = false }: AtomicOptions = {}): Result {
    if (attempts.getStore()?.isOver)
      throw new Error("This call was begun anew: what remains of it writes nothing");
    for (let tries = mayRepeat ? MOST_TRIES : 0; tries > 0; tries--) {
      const attempt = { isOver: false };
      const outcome = attempts.run(attempt, () => this.#tryBeside(work));
      if ("result" in outcome) return outcome.result;
      attempt.isOver = true;
      // Where many want the same, a queue is faster than trying.
      if (outcome.isCrowded) break;
    }
    return this.#transactAlone(work);
  }

  #transactAlone<Result>(work: () => Result): Result {
    const { engine } = this;
    engine.begin(`${WRITE_ALONE_SQL}; ${STATE_SQL}`, ([layouts]) => this.#checkLayouts(layouts));
    let result: Result;
    let number: number | undefined;
    try {
      const done = this.carryOut(work);
      result = done.result;
      const noted = engine.commit(done.written.length > 0 ? this.#note(done.written) : undefined);
      number = noted && Number(noted.rows[0]?.[0]);
    } catch (error) {
      this.#takeBack();
      throw error;
    }
    this.#tell(number);
    return result;
  }

  /** Answers nothing when the work has to begin anew. */
  #tryBeside<Result>(work: () => Result): Readonly<{ result: Result }> | Readonly<{ isCrowded: boolean }> {
    const { engine } = this;
    const reads = new ReadSet();
    // What is remembered holds for the last change that was told.
    let since = this.#feed.told;
    this.#reads = reads;
    engine.begin(`${GIVE_WAY_SQL}; ${WRITE_BESIDE_SQL}; ${STATE_SQL}`, ([layouts, last]) => {
      this.#checkLayouts(layouts);
      since ??= Number(last);
    });
    const isLate = () => since !== undefined && this.#hasChanged(reads, since);
    let result: Result;
    let number: number | undefined;
    try {
      const done = this.carryOut(work);
      result = done.result;
      if (done.written.length > 0) {
        this.#reads = undefined;
        engine.sendAhead(TAKE_PLACE_SQL);
        if (isLate()) {
          this.#takeBack();
          return { isCrowded: false };
        }
        const noted = engine.commit(this.#note(done.written));
        number = noted && Number(noted.rows[0]?.[0]);
      } else engine.commit();
    } catch (error) {
      const isCrowded = engine.wasInterrupted;
      const isToRepeat = isCrowded || (!engine.hasFailed && isLate());
      this.#takeBack();
      if (isToRepeat) return { isCrowded };
      throw error;
    } finally {
      this.#reads = undefined;
    }
    this.#tell(number);
    return { result };
  }

  /** Whether other processes have written since then what this transaction has read. */
  #hasChanged(reads: ReadSet, since: number): boolean {
    this.#reads = undefined;
    const rows = this.engine.all("SELECT written FROM changes WHERE number > ? AND writer <> ?", [
      since,
      this.#writer,
    ]);
    const changes = rows.flatMap(([written]) => readNoted(String(written), () => undefined));
    return reads.areTouchedBy(changes, (collection, ids) =>
      this.open(collection).find({ selector: { _id: { $in: ids } } }),
    );
  }

  /** A transaction that cannot repeat reads past the memory, and so does one that has written. */
  get #canRemember(): boolean {
    return (
      this.#feed.told !== undefined && (!this.engine.inTransaction || (this.notesReads && !this.hasWritten))
    );
  }

  override recall(collection: string, id: string): string | undefined {
    const isTrue = this.#feed.told !== undefined && (!this.engine.inTransaction || this.notesReads);
    return isTrue ? this.#memory.find(collection, id) : undefined;
  }

  override remember(collection: string, id: string, text: unknown): void {
    if (typeof text === "string" && this.#canRemember) this.#memory.keep(collection, id, text);
  }

  override note(collection: string, id: string, before: string | undefined, after: string | undefined): void {
    this.#memory.drop(collection, id);
    super.note(collection, id, before, after);
  }

  override get notesReads(): boolean {
    return this.#reads !== undefined;
  }

  override noteRead(collection: string, selector: Selector | undefined, ids: readonly string[]): void {
    this.#reads?.add(collection, selector, ids);
  }

  /** What a transaction says last. */
  #note(written: readonly OwnChange[]) {
    return { sql: NOTE_SQL, values: [this.#writer, writeNoted(written)], closing: NOTIFY_SQL };
  }

  #takeBack(): void {
    this.#reads = undefined;
    this.takeBack();
    this.engine.rollback();
    this.#tellUndone();
  }

  /** The transaction is committed: whoever follows hears of it. */
  #tell(number: number | undefined): void {
    this.#safe.written(number);
    const written = this.takeWritten();
    if (written.length > 0) this.#feed.committed(written);
    this.#tellUndone();
  }

  /** Another process may have changed how documents lie in their tables. */
  #checkLayouts(present: unknown): void {
    if (present === this.#layouts) return;
    this.#layouts = present;
    this.forgetLayouts();
  }

  /** Without a connection nobody can read what holds now; with the next one all live queries begin anew. */
  #tellUndone(): void {
    try {
      this.tellUndone();
    } catch (error) {
      if (!(error instanceof UnreachableError)) throw error;
    }
  }

  /** After a lost connection: what this process knows may have changed, or may never have reached the disk. */
  #beginAnew(): void {
    if (this.isClosed) return;
    try {
      this.engine.first("SELECT 1");
    } catch {
      // The feed's connection was faster than this one.
      setTimeout(() => this.#beginAnew(), TRY_AGAIN_AFTER).unref();
      return;
    }
    this.#memory.clear();
    // Whoever keeps something that follows from a collection forgets it with any change there.
    this.#feed.committed(this.askAnew().map((collection) => ({ collection, id: "" })));
  }

  get isWritable(): boolean {
    const at = performance.now();
    if (at - this.#tried.at < (this.#tried.succeeded ? TRIED_LATELY : TRY_AGAIN_AFTER))
      return this.#tried.succeeded;
    const { succeeded: hasWorked } = this.#tried;
    this.#tried = { at, succeeded: false };
    try {
      this.write(() => this.setMark("health", Date.now()));
      this.#tried = { at, succeeded: true };
      if (!hasWorked) console.log("The store can be written again");
    } catch (error) {
      if (hasWorked) console.error("The store cannot be written:", error);
    }
    return this.#tried.succeeded;
  }

  durable(): Promise<void> {
    return this.#safe.wait();
  }

  follow(listener: ChangesListener): () => void {
    return this.#feed.follow(listener);
  }

  /** The lock is the connection's: it goes with the process that holds it. */
  async alone(work: () => Promise<void>): Promise<void> {
    const client = await connect(this.options.databaseUrl);
    try {
      await client.query(`SET lock_timeout = 0; SELECT pg_advisory_lock(${lock("steps")})`);
      await work();
    } finally {
      await client.end();
    }
  }

  /** Who runs the database backs it up: this program cannot know how. */
  backUpFirst(): Promise<void> {
    console.log("Stored data will be changed for this version. Backups are those of the database.");
    return Promise.resolve();
  }

  maintain(): never {
    throw new Error("A PostgreSQL database looks after its own files");
  }

  #trim(): void {
    if (this.isClosed) return;
    // No change is forgotten before it is safe.
    this.durable()
      .then(() => {
        const old = this.isClosed ? 0 : this.#feed.age();
        if (old > 0) this.engine.run("DELETE FROM changes WHERE number < ?", [old]);
      })
      .catch((error: unknown) => console.error("Old changes could not be removed:", error));
  }

  override async close(): Promise<void> {
    if (this.isClosed) return;
    this.isClosed = true;
    clearInterval(this.#timer);
    await this.#feed.close();
    await super.close();
    await this.reader.close();
    await this.#standby?.close();
    await this.#safe.wait();
    await this.#safe.close();
    await this.engine.close();
  }
}
