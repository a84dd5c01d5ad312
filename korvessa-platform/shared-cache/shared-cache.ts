import { StoreEntries } from "korvessa-platform/shared-cache/store-entries";

/** Where the entries of all shared caches are kept. Answers at once, wherever that is. */
export interface CacheEntries {
  get(cache: string, key: string): unknown;
  set(cache: string, key: string, value: unknown, options: CacheOptions): void;
  clear(cache: string, prefix: string): void;
}

export type CacheOptions = Readonly<{
  /** Milliseconds for which an entry can be read. */
  ttl: number;
  /** The most entries of this cache; the oldest give way, though not at once. */
  size: number;
}>;

let entries: CacheEntries | undefined;

/** Keeps the entries elsewhere than in the store. Called before the first cache is used. */
export function useCacheEntries(other: CacheEntries | undefined): void {
  entries = other;
}

const kept = (): CacheEntries => (entries ??= new StoreEntries());

/** Values that all server processes share: one computes, the others read. They survive as extended JSON does. */
export class SharedCache {
  readonly #options: CacheOptions;

  /** Caches with different names never see each other's entries. */
  constructor(
    readonly name: string,
    { ttl = 200_000, size = 5000 }: Partial<CacheOptions> = {},
  ) {
    this.#options = { ttl, size };
  }

  /** The stored value, or nothing when there is none or its time is over. */
  get(key: string): unknown {
    return kept().get(this.name, key);
  }

  set(key: string, value: unknown, ttl = this.#options.ttl): void {
    kept().set(this.name, key, value, { ...this.#options, ttl });
  }

  /** Forgets all entries whose keys begin with the prefix, in every process. */
  clear(prefix = ""): void {
    kept().clear(this.name, prefix);
  }
}
