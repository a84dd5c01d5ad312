import type { Change } from "korvessa-platform/live/change";
import type { Document } from "korvessa-platform/documents/types";
import { randomId } from "korvessa-platform/random";
import { isAlive } from "korvessa-platform/store/alive";
import type { ChangesListener } from "korvessa-platform/store/document-store";
import type { Engine } from "korvessa-platform/store/engine";
import type { Stored } from "korvessa-platform/store/recent-reads";

/**
 * How often this process looks whether another one has written: while there are changes, and when there were none for
 * a while. Each look wakes the process, so that an idle one would spend 5 % of a processor on the shorter pause alone.
 */
const LOOK_EVERY = 4;
const LOOK_EVERY_WHEN_QUIET = 50;
const QUIET_AFTER = 5000;
const MINUTE = 60_000;
/** A process that has not been heard of for so long is looked for. */
const SILENT = 10 * MINUTE;
const TRIMMED_AT_ONCE = 2000;

export const CHANGES_SQL = `
  CREATE TABLE IF NOT EXISTS changes (number INTEGER PRIMARY KEY, written TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS followers (
    name TEXT PRIMARY KEY,
    process INTEGER NOT NULL,
    seen INTEGER NOT NULL,
    heard INTEGER NOT NULL
  ) WITHOUT ROWID`;

/** A write of this process. Its documents are read from their texts when somebody wants them. */
export class OwnChange implements Change {
  constructor(
    readonly collection: string,
    readonly id: string,
    readonly storedBefore: Stored | undefined,
    readonly storedAfter: Stored | undefined,
  ) {}

  get before(): Document | undefined {
    return this.storedBefore?.document;
  }

  get after(): Document | undefined {
    return this.storedAfter?.document;
  }
}

/** A write that somebody else has made or taken back: the document as it is when somebody first wants it. */
export class UnreadChange implements Change {
  #after: Document | undefined;
  #isRead = false;

  constructor(
    readonly collection: string,
    readonly id: string,
    readonly read: (collection: string, id: string) => Document | undefined,
  ) {}

  get after(): Document | undefined {
    if (!this.#isRead) this.#after = this.read(this.collection, this.id);
    this.#isRead = true;
    return this.#after;
  }
}

/** The changes that a row of the table of changes names. */
export function readNoted(written: string, read: UnreadChange["read"]): UnreadChange[] {
  const names: unknown = JSON.parse(written);
  const changes: UnreadChange[] = [];
  if (Array.isArray(names))
    for (let index = 0; index < names.length; index += 2)
      changes.push(new UnreadChange(String(names[index]), String(names[index + 1]), read));
  return changes;
}

/** How that row is written. */
export const writeNoted = (changes: readonly OwnChange[]): string =>
  JSON.stringify(changes.flatMap(({ collection, id }) => [collection, id]));

/** Those of this process who follow the store. They hear of each change in turn. */
export class ChangeListeners {
  readonly #listeners = new Set<ChangesListener>();
  readonly #waiting: (readonly Change[])[] = [];
  #isTelling = false;

  add(listener: ChangesListener): () => void {
    // Who follows with the same function twice hears everything twice.
    const own: ChangesListener = (changes) => listener(changes);
    this.#listeners.add(own);
    return () => this.#listeners.delete(own);
  }

  /** A listener that writes makes the queue longer; it hears of its own write when all know the present one. */
  tell(changes: readonly Change[]): void {
    this.#waiting.push(changes);
    if (this.#isTelling) return;
    this.#isTelling = true;
    try {
      for (let next = this.#waiting.shift(); next; next = this.#waiting.shift())
        for (const listener of this.#listeners) guard(listener, next);
    } finally {
      this.#isTelling = false;
    }
  }

  get isTelling(): boolean {
    return this.#isTelling;
  }

  clear(): void {
    this.#listeners.clear();
  }
}

/**
 * The table in which every transaction notes what it has written, and those of this process who follow it: own
 * transactions at once, others' a few milliseconds later, each once and in the order of their numbers.
 */
export class ChangeLog {
  readonly #name = randomId();
  readonly #followers = new ChangeListeners();
  #seen = 0;
  #version: unknown;
  #changedAt = 0;
  #timer: NodeJS.Timeout | undefined;
  #isClosed = false;

  constructor(
    readonly engine: Engine,
    readonly read: (collection: string, id: string) => Document | undefined,
  ) {}

  /** Notes what a transaction has written, before it ends. Answers its number. */
  note(changes: readonly OwnChange[]): number {
    return this.engine.run("INSERT INTO changes (written) VALUES (?)", [writeNoted(changes)]).number;
  }

  /** Tells what a transaction of this process has written, after it has ended. */
  committed(number: number, changes: readonly OwnChange[]): void {
    if (!this.#timer) return;
    // What others have written in between comes first.
    if (number > this.#seen + 1) this.#catchUp(number - 1);
    this.#seen = number;
    this.#followers.tell(changes);
  }

  /** Whether all listeners know what was written up to a version of the data. */
  hasTold(version: unknown): boolean {
    return version === this.#version && !this.#followers.isTelling;
  }

  /** Calls back with every change from now on. Answers the function that ends it. */
  follow(listener: ChangesListener): () => void {
    if (!this.#timer && !this.#isClosed) this.#start();
    return this.#followers.add(listener);
  }

  #start(): void {
    this.#version = this.engine.dataVersion();
    this.#seen = Number(this.engine.first("SELECT ifnull(max(number), 0) FROM changes")?.[0]);
    this.#lookAgain();
    this.#report();
  }

  #lookAgain(): void {
    const isQuiet = performance.now() - this.#changedAt > QUIET_AFTER;
    this.#timer = setTimeout(
      () => {
        this.#lookAgain();
        this.look();
      },
      isQuiet ? LOOK_EVERY_WHEN_QUIET : LOOK_EVERY,
    ).unref();
  }

  /** Tells what other processes have written since the last look. */
  look(): void {
    const version = this.engine.dataVersion();
    if (version === this.#version) return;
    this.#version = version;
    this.#changedAt = performance.now();
    this.#catchUp(Number.MAX_SAFE_INTEGER);
  }

  #catchUp(last: number): void {
    const rows = this.engine.all(
      "SELECT number, written FROM changes WHERE number > ? AND number <= ? ORDER BY number",
      [this.#seen, last],
    );
    for (const [number, written] of rows) {
      // A listener that wrote has caught up meanwhile.
      if (Number(number) <= this.#seen) continue;
      if (Number(number) !== this.#seen + 1)
        console.error(
          `Changes ${this.#seen + 1} to ${Number(number) - 1} were removed before this process saw them`,
        );
      this.#seen = Number(number);
      this.#followers.tell(readNoted(String(written), this.read));
    }
  }

  /** Says how far this process has come: nobody removes what it has not seen. */
  #report(): void {
    this.engine.run("INSERT OR REPLACE INTO followers (name, process, seen, heard) VALUES (?, ?, ?, ?)", [
      this.#name,
      process.pid,
      this.#seen,
      Date.now(),
    ]);
  }

  /** Removes what everybody has seen. Answers whether there is more. */
  trim(): boolean {
    const { engine } = this;
    if (this.#timer) this.#report();
    const silent = engine.all("SELECT name, process FROM followers WHERE heard < ?", [Date.now() - SILENT]);
    for (const [name, follower] of silent)
      if (!isAlive(Number(follower))) engine.run("DELETE FROM followers WHERE name = ?", [String(name)]);
    // The last one stays, so that numbers go on.
    const { changes } = engine.run(
      `DELETE FROM changes WHERE number IN (
         SELECT number FROM changes
         WHERE number < (SELECT max(number) FROM changes)
           AND number <= (SELECT ifnull(min(seen), number) FROM followers)
         ORDER BY number LIMIT ${TRIMMED_AT_ONCE})`,
    );
    return changes === TRIMMED_AT_ONCE;
  }

  close(): void {
    this.#isClosed = true;
    if (this.#timer) this.engine.run("DELETE FROM followers WHERE name = ?", [this.#name]);
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#followers.clear();
  }
}

/** The write is done and others wait for its news: a failing listener is reported and passed over. */
function guard(listener: ChangesListener, changes: readonly Change[]): void {
  try {
    listener(changes);
  } catch (error) {
    console.error("Whoever follows the store failed to take a change:", error);
  }
}
