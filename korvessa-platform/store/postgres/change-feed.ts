import { setTimeout as wait } from "node:timers/promises";
import type { Client } from "korvessa-vendor/pg";
import { afterwards } from "korvessa-platform/afterwards";
import type { Change } from "korvessa-platform/live/change";
import { ChangeListeners, readNoted } from "korvessa-platform/store/changes";
import type { ChangesListener } from "korvessa-platform/store/document-store";
import type { Row } from "korvessa-platform/store/engine";
import { LISTEN_SQL, LOOKS_FOR } from "korvessa-platform/store/postgres/notices";
import { ask, connect, leave } from "korvessa-platform/store/postgres/session";

/**
 * The table in which every transaction notes what it has written. Its numbers are drawn while a lock
 * is held, which goes when the transaction can be seen: so nobody sees a number before a lower one.
 */
export const CHANGES_SQL = `
  CREATE TABLE IF NOT EXISTS changes (
    number bigint GENERATED ALWAYS AS IDENTITY PRIMARY KEY,
    writer text NOT NULL,
    written text NOT NULL,
    traits bigint[],
    documents text)`;

/**
 * What a table from before these columns still needs. Only there: it waits for whoever reads the table, such as a backup of
 * the database, and everybody else waits behind it.
 */
export const IS_OLD_SQL = `
  SELECT 1 WHERE NOT EXISTS (
    SELECT FROM pg_attribute WHERE attrelid = to_regclass('changes') AND attname = 'documents')`;
export const RENEW_SQL =
  "ALTER TABLE changes ADD COLUMN IF NOT EXISTS traits bigint[], ADD COLUMN IF NOT EXISTS documents text";

export const LAST_SQL = "SELECT coalesce(max(number), 0) FROM changes";

/**
 * The changes that follow one: what others have written, with its traits and the documents as they are now, and the bare
 * numbers of one's own.
 */
export const newsSql = (writer: string, last: string): string => {
  const others = (column: string, own = "NULL") =>
    `CASE WHEN writer = ${writer} THEN ${own} ELSE ${column} END`;
  return `SELECT number, ${others("written")}, ${others("traits", "'{}'")}, ${others("documents")}
    FROM changes WHERE number > ${last} ORDER BY number`;
};

const READ_AT_ONCE = 500;
const TRY_AGAIN_AFTER = 250;
/** In milliseconds: how often it looks and tells while there is always something new. */
const LOOK_EVERY = 10;
/** So often it looks without having been notified: a connection that has silently gone shows then. */
const HEARTBEAT = 5000;

/** Changes are kept for so many minutes. Who was away for longer begins anew, as after each lost connection. */
const KEPT_MINUTES = 10;

/**
 * Tells those of this process who follow the store: own transactions at once, and others' soon. A busy server reads these
 * with its transactions. A quiet one is notified, and then looks by itself for as long as others rely on that.
 */
export class ChangeFeed {
  readonly #followers = new ChangeListeners();
  readonly #history: number[] = [];
  /** The last change of which this process knows, with all before it. */
  #known: number | undefined;
  #knownAt = -Infinity;
  /** Those of others that nobody here was told yet. */
  #untold: Change[][] = [];
  #client: Client | undefined;
  #looksUntil = -Infinity;
  #isLooking = false;
  #isClosed = false;
  #connecting: Promise<void> | undefined;
  #heartbeat: NodeJS.Timeout | undefined;

  constructor(
    readonly url: string,
    readonly writer: string,
    readonly first: () => number,
    readonly read: (collection: string, id: string) => Change["after"],
    /** Hears of each number before anybody who may read the documents. Own changes have no traits for it. */
    readonly heard: (news: Row) => void,
    /** Gets what is told next, before anybody hears of it. */
    readonly prepare: (client: Client, changes: readonly Change[]) => Promise<void>,
    /** Called when the database was away: what this process remembers may no longer be true. */
    readonly onReturn: () => void,
  ) {}

  /** Calls back with every change from now on. Answers the function that ends it. */
  follow(listener: ChangesListener): () => void {
    if (this.#known === undefined && !this.#isClosed) {
      this.#known = this.first();
      // It goes on for long after the call that was the first to follow.
      afterwards(() => void (this.#connecting = this.#stayConnected()));
    }
    return this.#followers.add(listener);
  }

  /** The number of the last change that is known, while none can be missed. */
  get last(): number | undefined {
    return this.#client ? this.#known : undefined;
  }

  committed(changes: readonly Change[]): void {
    if (this.#known !== undefined) this.#followers.tell(changes);
  }

  async #stayConnected(wasAway = false): Promise<void> {
    for (let isBack = wasAway; !this.#isClosed && !this.#client; isBack = true) {
      try {
        const client = await connect(this.url, (ended) => this.#lose(ended));
        client.on("notification", ({ payload }) => payload !== this.writer && this.#notified());
        await ask(client, { text: LISTEN_SQL });
        // What had changed before it listened is told before anybody relies on it.
        await this.#catchUp(client);
        await this.#tellAll(client);
        this.#client = client;
        if (this.#isClosed) return;
        if (isBack) this.onReturn();
        this.#heartbeat ??= setInterval(() => void this.#look(), HEARTBEAT).unref();
        this.#notified();
      } catch {
        // Whoever writes is told that the database is away; this one only comes back with it.
        await wait(TRY_AGAIN_AFTER, undefined, { ref: false });
      }
    }
  }

  #lose(client: Client): void {
    if (this.#client !== client || this.#isClosed) return;
    this.#client = undefined;
    this.#connecting = this.#stayConnected(true);
  }

  #notified(): void {
    this.#looksUntil = performance.now() + LOOKS_FOR;
    void this.#look();
  }

  /** Tells what other processes have written, as long as there may be more. */
  async #look(): Promise<void> {
    if (this.#isLooking) return;
    this.#isLooking = true;
    try {
      for (let hasSeenAll = false; !hasSeenAll && this.#client && !this.#isClosed;) {
        const start = performance.now();
        hasSeenAll = start >= this.#looksUntil;
        if (hasSeenAll || start >= this.#knownAt + LOOK_EVERY) await this.#catchUp(this.#client);
        await this.#tellAll(this.#client);
        await wait(start + LOOK_EVERY - performance.now(), undefined, { ref: false });
        hasSeenAll &&= start >= this.#looksUntil && this.#untold.length === 0;
      }
    } catch (error) {
      // With a new connection it looks again.
      if (this.#client) console.error("The changes of other processes could not be read:", error);
    } finally {
      this.#isLooking = false;
    }
  }

  async #catchUp(client: Client): Promise<void> {
    for (let count = READ_AT_ONCE; count === READ_AT_ONCE;) {
      const since = this.#known ?? 0;
      const rows = await ask(client, {
        name: "changes",
        text: `${newsSql("$1", "$2")} LIMIT ${READ_AT_ONCE}`,
        values: [this.writer, since],
      });
      count = rows.length;
      for (const row of rows) this.heard(row);
      this.take(since, rows);
    }
  }

  /** Takes all changes that follow one, whoever has read them. */
  take(since: number, rows: readonly Row[]): void {
    if (this.#known === undefined || since > this.#known) return;
    this.#knownAt = performance.now();
    for (const [number, written] of rows) {
      if (Number(number) <= this.#known) continue;
      this.#known = Number(number);
      if (typeof written === "string") this.#untold.push(readNoted(written, this.read));
    }
  }

  async #tellAll(client: Client): Promise<void> {
    while (this.#untold.length > 0) {
      const news = this.#untold;
      this.#untold = [];
      await this.prepare(client, news.flat());
      for (const changes of news) this.#followers.tell(changes);
    }
  }

  /** Called once a minute: the number up to which changes can be forgotten. */
  age(): number {
    this.#history.push(this.first());
    return (this.#history.length > KEPT_MINUTES ? this.#history.shift() : undefined) ?? 0;
  }

  async close(): Promise<void> {
    this.#isClosed = true;
    clearInterval(this.#heartbeat);
    this.#followers.clear();
    await this.#connecting;
    if (this.#client) await leave(this.#client);
  }
}
