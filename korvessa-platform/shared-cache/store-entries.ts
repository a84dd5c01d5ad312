import type { Table } from "korvessa-platform/collection/table";
import { currentTables } from "korvessa-platform/collection/tables";
import type { Document } from "korvessa-platform/documents/types";
import type { CacheEntries, CacheOptions } from "korvessa-platform/shared-cache/shared-cache";

const TABLE = "sharedCache";

/** How many entries go at once, so that no single write takes long. */
const MOST_REMOVED = 500;

/** Tidying after each write would cost more than the few entries too many. */
const TIDY_EVERY = 100;

const escapePattern = (text: string): string => text.replace(/[\\^$.*+?()[\]{}|]/g, "\\$&");

/** Keeps the shared caches' entries in the store, which all processes of one installation have in common. */
export class StoreEntries implements CacheEntries {
  readonly #tables = currentTables();
  readonly #table: Table = this.#tables.open(TABLE, { value: [["cache", "storedAt"], ["expiresAt"]] });
  #writes = 0;

  get(cache: string, key: string): unknown {
    const [entry] = this.#table.find({ selector: { _id: `${cache} ${key}` } });
    const expiresAt = entry?.["expiresAt"];
    return typeof expiresAt === "number" && expiresAt > Date.now() ? entry?.["value"] : undefined;
  }

  set(cache: string, key: string, value: unknown, { ttl, size }: CacheOptions): void {
    const now = Date.now();
    const _id = `${cache} ${key}`;
    // A time that never comes must still be a number that can be stored.
    const expiresAt = Math.min(now + ttl, Number.MAX_SAFE_INTEGER);
    this.#tables.atomic(
      () => {
        this.#table.remove({ _id });
        this.#table.insert({ _id, cache, key, value, storedAt: now, expiresAt });
      },
      { mayRepeat: true },
    );
    if (this.#writes++ % TIDY_EVERY === 0) this.#tidy(cache, size);
  }

  clear(cache: string, prefix: string): void {
    const within = prefix === "" ? {} : { key: { $regex: `^${escapePattern(prefix)}` } };
    this.#table.remove({ cache, ...within });
  }

  #tidy(cache: string, size: number): void {
    const fields = { _id: 1 } as const;
    this.#removeAll(
      this.#table.find({ selector: { expiresAt: { $lte: Date.now() } }, limit: MOST_REMOVED, fields }),
    );
    const tooMany = this.#table.count({ selector: { cache } }) - size;
    if (tooMany <= 0) return;
    const limit = Math.min(tooMany, MOST_REMOVED);
    this.#removeAll(this.#table.find({ selector: { cache }, sort: { storedAt: 1 }, limit, fields }));
  }

  #removeAll(entries: readonly Document[]): void {
    if (entries.length > 0) this.#table.remove({ _id: { $in: entries.map(({ _id }) => _id) } });
  }
}
