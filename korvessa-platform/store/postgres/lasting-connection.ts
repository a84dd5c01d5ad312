import { setTimeout as wait } from "node:timers/promises";
import {
  REACH_WITHIN,
  SilentError,
  connect,
  endFormer,
  leave,
} from "korvessa-platform/store/postgres/session";
import type { Client } from "korvessa-vendor/pg";

/** In milliseconds. */
const TRY_AGAIN_AFTER = 250;

/** A connection that comes back when it was lost. While the database is away nobody waits for the next try. */
export class LastingConnection {
  #client: Client | undefined;
  #trying: Promise<Client> | undefined;
  /** Why there is no way to the database. */
  #away: Error | undefined;
  /** The last one that was lost: what it was doing may not be over. */
  #former: Client | undefined;
  #isClosed = false;

  constructor(
    readonly url: string,
    /** Called with each new connection, before anybody gets it. */
    readonly begin: (client: Client) => unknown,
    readonly options: Parameters<typeof connect>[2] = {},
  ) {}

  /** The connection, while there is one. */
  get present(): Client | undefined {
    return this.#client;
  }

  async get(): Promise<Client> {
    if (this.#client) return this.#client;
    // The next try is on its way.
    if (this.#away) throw this.#away;
    const trying = (this.#trying ??= this.#open());
    // Before the first one nobody is served yet.
    return this.#former ? Promise.race([trying, this.#losePatience(trying)]) : trying;
  }

  /** A busy database may still answer: whoever comes later finds the connection, and until then nobody waits. */
  async #losePatience(trying: Promise<Client>): Promise<never> {
    await wait(REACH_WITHIN, undefined, { ref: false });
    const error = new SilentError(`no answer for ${REACH_WITHIN / 1000} seconds`);
    if (this.#trying === trying) this.#away ??= error;
    throw error;
  }

  async #open(): Promise<Client> {
    let client: Client | undefined;
    try {
      client = await connect(this.url, (ended, error) => this.#forget(ended, error), this.options);
      if (this.#former) await endFormer(client, this.#former);
      await this.begin(client);
      if (this.#isClosed) await leave(client);
      this.#former = undefined;
      this.#away = undefined;
      return (this.#client = client);
    } catch (error) {
      if (client) void leave(client);
      this.#comeBackFrom(error instanceof Error ? error : new Error(String(error)));
      throw error;
    } finally {
      this.#trying = undefined;
    }
  }

  #comeBackFrom(error: Error): void {
    this.#away = error;
    const tryAgain = () => {
      if (this.#isClosed) return;
      this.#trying = this.#open();
      this.#trying.catch(() => {});
    };
    setTimeout(tryAgain, TRY_AGAIN_AFTER).unref();
  }

  #forget(ended: Client, error?: Error): void {
    if (this.#client !== ended) return;
    this.#former = ended;
    this.#client = undefined;
    if (error instanceof SilentError) this.#comeBackFrom(error);
  }

  /** Gives the connection up, with all that it may still be doing. */
  drop(): void {
    const client = this.#client;
    if (!client) return;
    this.#forget(client);
    client.connection.stream.destroy();
  }

  async close(): Promise<void> {
    this.#isClosed = true;
    if (this.#client) await leave(this.#client);
  }
}
