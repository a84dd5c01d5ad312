import { setTimeout as wait } from "node:timers/promises";
import type { Client } from "korvessa-vendor/pg";
import type { Change } from "korvessa-platform/live/change";
import { Tidings, readNoted } from "korvessa-platform/store/changes";
import type { ChangesListener } from "korvessa-platform/store/document-store";
import { LISTEN_SQL } from "korvessa-platform/store/postgres/notices";
import { connect } from "korvessa-platform/store/postgres/session";

/**
 * The table in which every transaction notes what it has written. Its numbers are drawn while a lock
 * is held, which goes when the transaction can be seen: so nobody sees a number before a lower one.
 */
export const CHANGES_SQL = `
  CREATE TABLE IF NOT EXISTS changes (
    number bigint GENERATED ALWAYS AS IDENTITY PRIMARY KEY,
    writer text NOT NULL,
    written text NOT NULL,
    traits bigint[]);
  ALTER TABLE changes ADD COLUMN IF NOT EXISTS traits bigint[]`;

export const LAST_SQL = "SELECT coalesce(max(number), 0) FROM changes";

const READ_AT_ONCE = 500;
const TRY_AGAIN_AFTER = 250;
/** So often it looks without having been notified: a connection that has silently gone shows then. */
const HEARTBEAT = 5000;

/** Changes are kept for so many minutes. Who was away for longer begins anew, as after each lost connection. */
const KEPT_MINUTES = 10;

/** Tells those of this process who follow the store: own transactions at once, others' when the database notifies. */
export class ChangeFeed {
  readonly #tidings = new Tidings();
  readonly #history: number[] = [];
  #seen: number | undefined;
  #client: Client | undefined;
  #isLooking = false;
  #isNotified = false;
  #isClosed = false;
  #connecting: Promise<void> | undefined;
  #heartbeat: NodeJS.Timeout | undefined;

  constructor(
    readonly url: string,
    readonly writer: string,
    readonly first: () => number,
    readonly read: (collection: string, id: string) => Change["after"],
    /** Hears of each number before anybody who may read the documents. Own changes have no traits for it. */
    readonly heard: (number: number, traits: unknown) => void,
    /** Gets what is told next, before anybody hears of it. */
    readonly prepare: (client: Client, changes: readonly Change[]) => Promise<void>,
    /** Called when the database was away: what this process remembers may no longer be true. */
    readonly onReturn: () => void,
  ) {}

  /** Calls back with every change from now on. Answers the function that ends it. */
  follow(listener: ChangesListener): () => void {
    if (this.#seen === undefined && !this.#isClosed) {
      this.#seen = this.first();
      this.#connecting = this.#stayConnected();
    }
    return this.#tidings.add(listener);
  }

  /** The number of the last change that was told, while none can be missed. */
  get told(): number | undefined {
    return this.#client ? this.#seen : undefined;
  }

  committed(changes: readonly Change[]): void {
    if (this.#seen !== undefined) this.#tidings.tell(changes);
  }

  async #stayConnected(wasAway = false): Promise<void> {
    for (let isBack = wasAway; !this.#isClosed && !this.#client; isBack = true) {
      try {
        const client = await connect(this.url, (ended) => this.#lose(ended));
        client.on("notification", () => void this.#look());
        await client.query(LISTEN_SQL);
        // What had changed before it listened is told before anybody relies on it.
        await this.#catchUp(client);
        this.#client = client;
        if (this.#isClosed) return;
        if (isBack) this.onReturn();
        this.#heartbeat ??= setInterval(() => void this.#look(), HEARTBEAT).unref();
        void this.#look();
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

  /** Tells what other processes have written since the last look. */
  async #look(): Promise<void> {
    this.#isNotified = true;
    if (this.#isLooking) return;
    this.#isLooking = true;
    try {
      while (this.#isNotified && this.#client && !this.#isClosed) {
        this.#isNotified = false;
        await this.#catchUp(this.#client);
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
      const { rows } = await client.query<[string, string, string, string | null]>({
        name: "changes",
        text: `SELECT number, writer, written, traits FROM changes WHERE number > $1 ORDER BY number LIMIT ${READ_AT_ONCE}`,
        values: [this.#seen],
        rowMode: "array",
      });
      count = rows.length;
      const news = rows.map(([number, writer, written, traits]) => {
        const isOwn = writer === this.writer;
        this.heard(Number(number), isOwn ? "{}" : traits);
        return { number: Number(number), changes: isOwn ? [] : readNoted(written, this.read) };
      });
      await this.prepare(
        client,
        news.flatMap(({ changes }) => changes),
      );
      for (const { number, changes } of news) {
        this.#seen = number;
        if (changes.length > 0) this.#tidings.tell(changes);
      }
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
    this.#tidings.clear();
    await this.#connecting;
    await this.#client?.end();
  }
}
