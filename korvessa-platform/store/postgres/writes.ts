import { randomId } from "korvessa-platform/random";
import type { Row } from "korvessa-platform/store/engine";
import { UnreachableError } from "korvessa-platform/store/postgres/engine";
import { LastingConnection } from "korvessa-platform/store/postgres/lasting-connection";
import { ask } from "korvessa-platform/store/postgres/session";

/**
 * The database empties such a table when it comes back without what had not reached its disk, also on another machine.
 * So its only row names the present life of the database, of which nothing was lost.
 */
export const LIFE_SQL =
  "CREATE UNLOGGED TABLE IF NOT EXISTS life (number integer PRIMARY KEY, name text NOT NULL)";

/** Names the present life, if nobody has yet, and answers its name. What it writes to the log is the last thing there. */
const ASK_SQL = `
  WITH born AS (
    INSERT INTO life SELECT 1, $1 WHERE NOT EXISTS (SELECT FROM life)
    ON CONFLICT (number) DO UPDATE SET number = 1 RETURNING name)
  SELECT name, pg_logical_emit_message(true, 'korvessa', '') FROM (SELECT name FROM born UNION ALL SELECT name FROM life) AS life`;

/** The question for the present life, for whoever asks it on a connection of their own. */
export const askForLife = (): Readonly<{ text: string; values: [string] }> => ({
  text: ASK_SQL,
  values: [randomId()],
});

/**
 * Says which writes of this process are safe. Commits do not wait for the disk. Those who must know that theirs is safe
 * share one that does: it writes the log up to its own place in it, and reaches the standby machines that the database is
 * told to wait for.
 */
export class SafeWrites {
  readonly #way: LastingConnection;
  #running: Promise<void> | undefined;
  #next: Promise<void> | undefined;
  #isDone = true;
  /** The life of the database in which all was safe that had been written. */
  #life: string | undefined;

  constructor(url: string) {
    this.#way = new LastingConnection(url, (client) => client.query("SET synchronous_commit = on"));
  }

  /** Says that there is something new. */
  written(): void {
    this.#isDone = false;
  }

  /** Resolves when all that was written before would survive the end of the database, if it was written in this life. */
  async wait(life: string): Promise<void> {
    await this.#confirmed(life);
    if (this.#life !== life) throw new UnreachableError("it has ended before these writes were safe");
  }

  #confirmed(life: string): Promise<void> {
    if (this.#next) return this.#next;
    if (this.#running) {
      this.#next = this.#running.catch(() => {}).then(() => this.#start());
      return this.#next;
    }
    return this.#isDone && this.#life === life ? Promise.resolve() : this.#start();
  }

  #start(): Promise<void> {
    this.#next = undefined;
    const running = this.#confirm().finally(() => {
      if (this.#running === running) this.#running = undefined;
    });
    return (this.#running = running);
  }

  async #confirm(): Promise<void> {
    // The calls that came in together are all answered before it begins.
    await new Promise((resolve) => setImmediate(resolve));
    this.#isDone = true;
    try {
      // A connection that nobody has used for a while may be gone without a word: this can be asked twice.
      const [row] = await this.#ask().catch(() => this.#ask());
      this.#life = String(row?.[0]);
    } catch (error) {
      // Whoever asks later about the same writes hears no better.
      this.#isDone = false;
      if (error instanceof UnreachableError) throw error;
      throw new UnreachableError(error instanceof Error ? error.message : String(error));
    }
  }

  async #ask(): Promise<readonly Row[]> {
    const client = await this.#way.get();
    return ask(client, { name: "confirm", ...askForLife() });
  }

  async close(): Promise<void> {
    await this.#running?.catch(() => {});
    await this.#way.close();
  }
}
