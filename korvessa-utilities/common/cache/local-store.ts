import type { CacheStore } from "./cache";

type Entry = { value: unknown; expiresAt: number };

/** Entries of this process. When there are too many, the one that was used longest ago goes first. */
export class LocalStore implements CacheStore {
  readonly #entries = new Map<string, Entry>();

  constructor(
    readonly ttl: number,
    readonly size: number,
    readonly rollingTtl: boolean,
  ) {}

  get(key: string): unknown {
    const entry = this.#entries.get(key);
    if (!entry) return undefined;
    this.#entries.delete(key);
    const now = Date.now();
    if (entry.expiresAt <= now) return undefined;
    if (this.rollingTtl) entry.expiresAt = now + this.ttl;
    this.#entries.set(key, entry);
    return entry.value;
  }

  set(key: string, value: unknown): void {
    this.#entries.delete(key);
    this.#entries.set(key, { value, expiresAt: Date.now() + this.ttl });
    for (const oldest of this.#entries.keys()) {
      if (this.#entries.size <= this.size) return;
      this.#entries.delete(oldest);
    }
  }
}
