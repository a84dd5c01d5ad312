import type { Row } from "korvessa-platform/store/engine";
import { UnreachableError } from "korvessa-platform/store/postgres/engine";
import { LastingConnection } from "korvessa-platform/store/postgres/lasting-connection";
import { ask } from "korvessa-platform/store/postgres/session";

/**
 * Commits do not wait for the disk. Those who must know that theirs is safe share one that does: it writes the log
 * up to its own place in it, and reaches the standby machines that the database is told to wait for.
 */
const CONFIRM =
  "SELECT pg_logical_emit_message(true, 'korvessa', ''), $1 = 0 OR EXISTS (SELECT FROM changes WHERE number = $1)";

/** Says which writes of this process are safe. */
export class SafeWrites {
  readonly #way: LastingConnection;
  #running: Promise<void> | undefined;
  #next: Promise<void> | undefined;
  /** The number of the last change that this process has committed, until it is safe. */
  #last = 0;
  #isDone = true;
  /** The database came back without it. */
  #isLost = false;

  constructor(url: string) {
    this.#way = new LastingConnection(url, (client) => client.query("SET synchronous_commit = on"));
  }

  /** Says that there is something new; its number, if documents were written. */
  written(number: number | undefined): void {
    this.#last = number ?? (this.#isLost ? 0 : this.#last);
    this.#isLost = false;
    this.#isDone = false;
  }

  /** Resolves when all that was written before would survive the end of the database. */
  wait(): Promise<void> {
    if (this.#next) return this.#next;
    if (this.#running) {
      this.#next = this.#running.catch(() => {}).then(() => this.#start());
      return this.#next;
    }
    return this.#isDone ? Promise.resolve() : this.#start();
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
    const last = this.#last;
    try {
      // A connection that nobody has used for a while may be gone without a word: this can be asked twice.
      const rows = await this.#ask(last).catch(() => this.#ask(last));
      // The database may have ended meanwhile, and come back without what had not reached its disk.
      const isSafe = rows[0]?.[1] === "t";
      if (this.#last === last) {
        this.#isLost = !isSafe;
        // Nobody looks for it again: its note goes with the old ones some day.
        if (isSafe) this.#last = 0;
      }
      if (!isSafe) throw new UnreachableError("it has ended before these writes were safe");
    } catch (error) {
      // Whoever asks later about the same writes hears no better.
      this.#isDone = false;
      if (error instanceof UnreachableError) throw error;
      throw new UnreachableError(error instanceof Error ? error.message : String(error));
    }
  }

  async #ask(last: number): Promise<readonly Row[]> {
    const client = await this.#way.get();
    return ask(client, { name: "confirm", text: CONFIRM, values: [last] });
  }

  async close(): Promise<void> {
    await this.#running?.catch(() => {});
    await this.#way.close();
  }
}
