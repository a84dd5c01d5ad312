import { AsyncLocalStorage } from "node:async_hooks";
import {
  type AtomicOptions,
  BeginAnewError,
  type Indexes,
  type Query,
  type ReadPreference,
} from "korvessa-platform/collection/table";
import { randomId } from "korvessa-platform/random";
import type { Change } from "korvessa-platform/live/change";
import { makeDataFolder } from "korvessa-platform/store/access";
import type { ChangesListener } from "korvessa-platform/store/document-store";
import { IN_MEMORY, isMissingTable } from "korvessa-platform/store/engine";
import type { TableLayout } from "korvessa-platform/store/plan";
import { Answers } from "korvessa-platform/store/postgres/answers";
import {
  CHANGES_SQL,
  ChangeFeed,
  IS_OLD_SQL,
  LAST_SQL,
  RENEW_SQL,
} from "korvessa-platform/store/postgres/change-feed";
import { PostgresEngine, UnreachableError } from "korvessa-platform/store/postgres/engine";
import {
  COLLECTIONS_SQL,
  PostgresLayout,
  lockTable,
  openPostgresLayout,
} from "korvessa-platform/store/postgres/layout";
import { PostgresTable } from "korvessa-platform/store/postgres/postgres-table";
import { connectionProgram } from "korvessa-platform/store/postgres/programs";
import { Sending, WRITE_ALONE_SQL, lock } from "korvessa-platform/store/postgres/sending";
import { ReadingStore } from "korvessa-platform/store/postgres/reading-store";
import { ask, connect, leave } from "korvessa-platform/store/postgres/session";
import { LIFE_SQL, SafeWrites, askForLife } from "korvessa-platform/store/postgres/writes";
import { ReaderThread } from "korvessa-platform/store/reader-thread";
import { type SlowListener, SqlStore, WORK_SQL } from "korvessa-platform/store/sql-store";
import { Store, type StoreOptions } from "korvessa-platform/store/store";
import { groupBy } from "korvessa-vendor/lodash";
import type { Client } from "korvessa-vendor/pg";

export type PostgresOptions = StoreOptions &
  Readonly<{
    /** The address of the database: postgresql://user:password@host/name. */
    databaseUrl: string;
    /** A standby machine that follows it: what may be a moment old is read there. */
    replicaUrl?: string;
  }>;

/** The number of the last change to any layout. */
const LAYOUTS_SQL = "SELECT last_value FROM layouts";

type Way = Readonly<{ isAnew: boolean; othersWait: boolean }>;

/** How work that may repeat is done, until nobody else was faster. The last time nobody can be. */
const WAYS: readonly Way[] = [
  { isAnew: false, othersWait: false },
  { isAnew: true, othersWait: false },
  { isAnew: true, othersWait: true },
];

type Try = { isOver: boolean; readonly isAnew: boolean };

/** Which try a piece of code belongs to, also after it has waited for something. */
const tries = new AsyncLocalStorage<Try | undefined>();

/** What goes on of work that was taken back writes nothing any more. */
function runTry<Outcome extends object>(isAnew: boolean, work: () => Outcome): Outcome {
  const current: Try = { isOver: false, isAnew };
  try {
    const outcome = tries.run(current, work);
    current.isOver = !("result" in outcome);
    return outcome;
  } catch (error) {
    current.isOver = true;
    throw error;
  }
}

/** With these preferences a query goes to the standby machine: its answer may be a moment old. */
const ON_STANDBY: readonly ReadPreference[] = ["secondary", "secondaryPreferred"];

/** In milliseconds, between two clocks. */
const LARGEST_DIFFERENCE = 2000;

/** When this process began, by the present clock: it changes when somebody sets that. */
const timeOfStart = (): number => Date.now() - performance.now();

/** For so long nobody waits for a standby machine that did not answer. */
const STANDBY_AWAY = 10_000;

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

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
  readonly #answers: Answers;
  readonly #sending: Sending;
  readonly #own = new Map<string, PostgresTable>();
  #standby: ReadingStore | undefined;
  #standbyAwayUntil = 0;
  #layouts: unknown;
  #life: string | undefined;
  #tried = { at: -Infinity, succeeded: true };
  #clock = { ahead: 0, start: 0 };

  constructor(readonly options: PostgresOptions) {
    super();
    const { databaseUrl, replicaUrl = databaseUrl, folder } = options;
    makeDataFolder(folder);
    this.engine = new PostgresEngine(databaseUrl, connectionProgram(), this.#writer);
    this.#answers = new Answers(
      this.engine,
      this.#writer,
      () => this.#feed.last,
      (since, news) => this.#feed.take(since, news),
    );
    this.#sending = new Sending(this.#answers, (collection) => this.#table(collection));
    this.engine.onConnection = () => {
      this.#life = undefined;
      this.#answers.clear();
    };
    this.engine.onWrite = () => this.#refuseWriteBeside();
    // Nobody makes these again when the database ends before they have reached its disk.
    this.engine.begin([
      "SET LOCAL synchronous_commit = on",
      `SELECT pg_advisory_xact_lock(${lock("setup")})`,
    ]);
    for (const sql of [COLLECTIONS_SQL, CHANGES_SQL, WORK_SQL, LIFE_SQL].join(";").split(";"))
      this.engine.execute(sql);
    if (this.engine.first(IS_OLD_SQL)) {
      lockTable(this.engine, "changes");
      this.engine.execute(RENEW_SQL);
    }
    this.engine.commit();
    const fault = this.#compareClocks();
    if (fault) {
      void this.engine.close();
      throw new Error(fault);
    }
    this.reader = new ReaderThread(this, { folder, databaseUrl: replicaUrl });
    this.#safe = new SafeWrites(databaseUrl);
    this.#feed = new ChangeFeed(
      databaseUrl,
      this.#writer,
      () => Number(this.engine.first(LAST_SQL)?.[0]),
      (collection, id) => this.open(collection).read(id),
      (news) => void this.#answers.hear(news),
      (client, changes) => this.#foresee(client, changes),
      () => this.#beginAnew(),
    );
    this.#timer = setInterval(() => this.#lookAfter(), MINUTE).unref();
  }

  /** Servers tell by the time whether another one still works at something. Answers what is wrong with it. */
  #compareClocks(): string | undefined {
    const start = Date.now();
    const [time] = this.engine.first("SELECT extract(epoch FROM clock_timestamp()) * 1000") ?? [];
    const patience = (Date.now() - start) / 2;
    const ahead = start + patience - Number(time);
    const isWrong = Math.abs(ahead) > LARGEST_DIFFERENCE + patience;
    this.#clock = { ahead: isWrong ? ahead : 0, start: timeOfStart() };
    if (!isWrong) return undefined;
    return `This machine's clock and the database's differ by ${Math.round(Math.abs(ahead) / 1000)} seconds: have both follow a time server`;
  }

  get clockAhead(): number {
    // Who sets a clock is noticed at once; one that runs too fast or too slow, within a minute.
    if (Math.abs(timeOfStart() - this.#clock.start) > LARGEST_DIFFERENCE / 2) this.#lookAtClock();
    return this.#clock.ahead;
  }

  #lookAtClock(): void {
    const wasRight = this.#clock.ahead === 0;
    try {
      const fault = this.#compareClocks();
      if (fault && wasRight) console.error(`${fault}. Until then this server takes no jobs`);
      if (!fault && !wasRight) console.log("This machine's clock is right again");
    } catch (error) {
      // Without its database the server does nothing that depends on the time.
      if (!(error instanceof UnreachableError)) throw error;
    }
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
    if (!replicaUrl || this.inTransaction || !ON_STANDBY.includes(readPreference)) return undefined;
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

  protected override createTable(name: string, indexes: Indexes | undefined): PostgresTable {
    const table = new PostgresTable(name, this, this.engine, indexes, this.#answers);
    this.#own.set(name, table);
    return table;
  }

  protected override get inTransaction(): boolean {
    return this.engine.inTransaction || this.#answers.attempt !== undefined;
  }

  protected override part<Result>(work: () => Result): Result {
    if (this.#answers.attempt) return this.#answers.attempt.drafts.part(work);
    const before = this.engine.definitions;
    try {
      return super.part(work);
    } catch (error) {
      // A table that was made or changed in this part has gone with it.
      if (this.engine.definitions !== before) this.forgetLayouts();
      throw error;
    }
  }

  /** What changes more than documents needs a transaction of the database. */
  #refuseWriteBeside(): void {
    const { attempt } = this.#answers;
    if (!attempt) return;
    attempt.isToBeAlone = true;
    throw new BeginAnewError("This can only be written while others wait");
  }

  /**
   * What a transaction has checked still holds when it is stored. One that can only run once has all others wait from
   * its beginning. One that may repeat waits for nobody: it is sent at its end, and begins anew when others have written
   * meanwhile what it had read. Where many write the same document these wait in the end until it is stored. By then it knows
   * most of what it reads, so that each gets a short turn.
   */
  protected transact<Result>(work: () => Result, { mayRepeat = false }: AtomicOptions = {}): Result {
    if (tries.getStore()?.isOver)
      throw new Error("This call was taken back: what remains of it writes nothing");
    for (const way of mayRepeat ? WAYS : []) {
      const outcome = runTry(way.isAnew, () => this.#tryBeside(work, way));
      if ("result" in outcome) return outcome.result;
      if (outcome.isToBeAlone) break;
    }
    return runTry(false, () => ({ result: this.#transactAlone(work) })).result;
  }

  get isAnew(): boolean {
    return this.inTransaction && tries.getStore()?.isAnew === true;
  }

  /** The second time it is known, or asked for. */
  supposeNone(collection: string, id: string): boolean {
    return this.#answers.attempt !== undefined && !this.isAnew && this.#table(collection).supposeNone(id);
  }

  #transactAlone<Result>(work: () => Result): Result {
    const { engine } = this;
    engine.begin([WRITE_ALONE_SQL, LAYOUTS_SQL], ([layouts]) => this.#checkLayouts(layouts));
    let result: Result;
    try {
      const done = this.carryOut(work);
      result = done.result;
      if (done.written.length > 0) this.#sending.commit(done.written);
      else engine.commit();
    } catch (error) {
      const undone = this.takeBack();
      engine.rollback();
      this.#tellUndone(error, undone);
      throw error;
    }
    this.#tell();
    return result;
  }

  /** Answers nothing of the work when it has to begin anew. */
  #tryBeside<Result>(
    work: () => Result,
    { isAnew, othersWait }: Way,
  ): Readonly<{ result: Result }> | Readonly<{ isToBeAlone: boolean }> {
    if (othersWait) this.engine.begin([WRITE_ALONE_SQL]);
    const attempt = this.#answers.begin();
    let result: Result;
    try {
      // It may have no question any more with which it would hear what others have written.
      if (isAnew) this.engine.first("SELECT 1");
      const done = this.carryOut(work);
      result = done.result;
      if (attempt.isToBeAlone || attempt.isMistaken || attempt.drafts.isInDoubt) throw new BeginAnewError();
      if (!attempt.drafts.isEmpty) this.#sending.send(attempt, done.written);
      else if (othersWait) this.engine.rollback();
    } catch (error) {
      this.#answers.attempt = undefined;
      if (othersWait) this.engine.rollback();
      this.#tellUndone(error, this.takeBack());
      if (error instanceof UnreachableError) throw error;
      if (isMissingTable(error)) this.forgetLayouts();
      const isToBeAlone = attempt.isToBeAlone || attempt.drafts.isInDoubt;
      if (!isToBeAlone && error instanceof BeginAnewError) this.#answers.lose(attempt);
      if (isToBeAlone || error instanceof BeginAnewError) return { isToBeAlone };
      // The database might have refused what was written before, and then this error would not have come.
      if (!attempt.drafts.isEmpty) return { isToBeAlone: true };
      if (this.#sending.isLate(attempt)) return { isToBeAlone: false };
      throw error;
    }
    this.#answers.attempt = undefined;
    this.#tell();
    return { result };
  }

  override mark(name: string): number | undefined {
    const marks = this.#answers.attempt?.drafts.marks;
    return marks?.has(name) ? marks.get(name) : super.mark(name);
  }

  override setMark(name: string, position: number | undefined): void {
    const { attempt } = this.#answers;
    if (attempt) attempt.drafts.setMark(name, position);
    else super.setMark(name, position);
  }

  #table(collection: string): PostgresTable {
    const table = this.#own.get(collection);
    if (!table) throw new Error(`Nobody has opened ${collection}`);
    return table;
  }

  /** The transaction is committed: whoever follows hears of it. */
  #tell(): void {
    this.#safe.written();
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
  #tellUndone(error?: unknown, undone: readonly Change[] = []): void {
    // It may be stored all the same: whoever keeps something that follows from these collections forgets it.
    if (error instanceof UnreachableError)
      this.#feed.committed(undone.map(({ collection }) => ({ collection, id: "" })));
    try {
      // Whoever hears of it goes on when the work that was taken back does not.
      tries.run(undefined, () => this.tellUndone());
    } catch (failure) {
      if (!(failure instanceof UnreachableError)) throw failure;
    }
  }

  /** Whoever follows documents reads each one that has changed: together they come without anybody waiting. */
  async #foresee(client: Client, changes: readonly Change[]): Promise<void> {
    const followed = changes.filter(({ collection }) => this.isFollowing(collection));
    await Promise.all(
      Object.entries(groupBy(followed, "collection")).map(async ([collection, some]) =>
        this.#own.get(collection)?.foresee(client, [...new Set(some.map(({ id }) => id))]),
      ),
    ).catch(() => {
      // They are read one by one then, and whoever does hears what is wrong.
    });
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
    this.#answers.clear();
    // Whoever keeps something that follows from a collection forgets it with any change there.
    this.#feed.committed(this.askAnew().map((collection) => ({ collection, id: "" })));
  }

  get isWritable(): boolean {
    if (this.clockAhead !== 0) return false;
    const at = performance.now();
    if (at - this.#tried.at < (this.#tried.succeeded ? TRIED_LATELY : TRY_AGAIN_AFTER))
      return this.#tried.succeeded;
    const { succeeded: hasWorked } = this.#tried;
    this.#tried = { at, succeeded: false };
    try {
      this.write(() => this.setMark("health", Date.now()), { mayRepeat: true });
      this.#tried = { at, succeeded: true };
      if (!hasWorked) console.warn("The store can be written again");
    } catch (error) {
      if (hasWorked) console.error("The store cannot be written:", error);
    }
    return this.#tried.succeeded;
  }

  /** The one in which the last answer came. */
  override get life(): string {
    if (this.#life !== undefined) return this.#life;
    const { text, values } = askForLife();
    const life = String(this.engine.first(text, values)?.[0]);
    // A name that is given within a transaction may go with it.
    if (!this.engine.inTransaction) this.#life = life;
    return life;
  }

  async durable(): Promise<void> {
    await this.#safe.wait(this.life);
  }

  follow(listener: ChangesListener): () => void {
    return this.#feed.follow(listener);
  }

  /** The lock is the connection's: it goes with the process that holds it. Nobody is served yet. */
  async alone(work: () => Promise<void>): Promise<void> {
    const client = await connect(this.options.databaseUrl, undefined, { answerWithin: DAY });
    try {
      const text = `SELECT set_config('lock_timeout', '0', false), pg_advisory_lock(${lock("steps")})`;
      await ask(client, { text }, false);
      this.engine.isServing = false;
      await work();
    } finally {
      this.engine.isServing = true;
      await leave(client);
    }
  }

  /** Who runs the database backs it up: this program cannot know how. */
  backUpFirst(): Promise<void> {
    // A new database holds no more than what the first server says of itself.
    if (this.engine.first("SELECT 1 FROM steps LIMIT 1"))
      console.warn("Stored data will be changed for this version. Backups are those of the database.");
    return Promise.resolve();
  }

  maintain(): never {
    throw new Error("A PostgreSQL database looks after its own files");
  }

  #lookAfter(): void {
    if (this.isClosed) return;
    this.#lookAtClock();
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
    try {
      await this.durable();
    } finally {
      await this.#safe.close();
      await this.engine.close();
    }
  }
}
