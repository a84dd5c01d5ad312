import { CachedTable } from "korvessa-platform/cache/cached-table";
import { CacheReplica } from "korvessa-platform/cache/replica";
import type { Replicas } from "korvessa-platform/client/replica";
import type { Indexes, Tables } from "korvessa-platform/collection/table";
import { LiveQueries } from "korvessa-platform/live/live-queries";

/**
 * The browser's documents: what the subscriptions brought and what simulated calls made of it. Nothing here
 * needs a browser.
 */
export class Cache implements Tables {
  readonly #tables = new Map<string, CachedTable>();
  readonly #concerned = new Set<CachedTable>();
  readonly #told = new Set<CachedTable>();
  #undo: (() => void)[] = [];
  #transactions = 0;
  #pauses = 0;
  #telling = 0;

  readonly live = new LiveQueries({
    find: (collection, query) => this.open(collection).select(query),
    order: (collection, id) => this.open(collection).order(id),
  });

  /** Where the connection writes what the server sends. */
  readonly replicas: Replicas = {
    open: (collection) => this.replica(collection),
    names: () => this.#tables.keys(),
  };

  open(name: string, indexes?: Indexes): CachedTable {
    let table = this.#tables.get(name);
    if (!table) this.#tables.set(name, (table = new CachedTable(name, this)));
    if (indexes) table.unique = indexes.unique ?? [];
    return table;
  }

  replica(name: string): CacheReplica {
    return new CacheReplica(this.open(name), this);
  }

  /** Observers hear of what the function writes when it is done, and of nothing when it fails. */
  atomic<Result>(work: () => Result): Result {
    const start = this.#undo.length;
    this.#transactions++;
    try {
      const result = work();
      if (result instanceof Promise) throw new TypeError("What happens as a whole cannot wait for a promise");
      return result;
    } catch (error) {
      for (const undo of this.#undo.splice(start).reverse()) undo();
      throw error;
    } finally {
      this.#transactions--;
      if (this.#transactions === 0) this.#undo = [];
      this.#tell();
    }
  }

  /** Keeps observers waiting until `resume` was called as often. */
  pause(): void {
    this.#pauses++;
  }

  resume(): void {
    this.#pauses--;
    this.#tell();
  }

  /** Whether live queries know of everything that was written. */
  get isSettled(): boolean {
    return this.#transactions + this.#pauses + this.#telling === 0;
  }

  /** Notes how a write is taken back, should what it belongs to fail. */
  remember(undo: () => void): void {
    if (this.#transactions > 0) this.#undo.push(undo);
  }

  /** Tells the table's observers what has changed, at once or when the present batch is complete. */
  announce(table: CachedTable): void {
    this.#concerned.add(table);
    this.#tell();
  }

  #tell(): void {
    if (this.#transactions + this.#pauses > 0 || this.#concerned.size === 0) return;
    const changes = [...this.#concerned].flatMap((table) => table.takeChanges());
    for (const table of this.#concerned) this.#told.add(table);
    this.#concerned.clear();
    this.#telling++;
    try {
      this.live.apply(changes);
    } finally {
      this.#telling--;
    }
    // An observer that writes is told in between: its changes wait until the earlier ones are through.
    if (this.#telling > 0) return;
    for (const table of this.#told) table.settle();
    this.#told.clear();
  }
}
