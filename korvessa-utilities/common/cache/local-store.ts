import type { CacheStore } from "./cache";

type Entry = { value: unknown; expiresAt: number };

/** Keys repeat what was asked, which may come from outside. In characters. */
const MOST_TEXT = 500_000;

/** Entries of this process. When there are too many, the one that was used longest ago goes first. */
export class LocalStore implements CacheStore {
  readonly #entries = new Map<string, Entry>();
  #text = 0;

  constructor(
    readonly ttl: number,
    readonly size: number,
    readonly rollingTtl: boolean,
  ) {}

  get(key: string): unknown {
    const entry = this.#entries.get(key);
    if (!entry) return undefined;
    this.#delete(key);
    const now = Date.now();
    if (entry.expiresAt <= now) return undefined;
    if (this.rollingTtl) entry.expiresAt = now + this.ttl;
    this.#put(key, entry);
    return entry.value;
  }

  set(key: string, value: unknown): void {
    this.#delete(key);
    this.#put(key, { value, expiresAt: Date.now() + this.ttl });
    for (const oldest of this.#entries.keys()) {
      if (this.#entries.size <= this.size && this.#text <= MOST_TEXT) return;
      this.#delete(oldest);
    }
  }

  #put(key: string, entry: Entry): void {
    this.#entries.set(key, entry);
    this.#text += key.length;
  }

  #delete(key: string): void {
    if (this.#entries.delete(key)) this.#text -= key.length;
  }
}
