/*
 * Serves reads from maps in the process's own memory. A write or clear changes these maps first,
 * then goes to Redis, from which a starting process loads, and as a message to the running
 * processes, which apply it to their own maps. No caller waits for the server: a command that
 * fails is logged, and the local change stays. `connect` has to end before the entries of others
 * can be counted on.
 */
import { parse, stringify } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import type { CacheEntries, CacheOptions } from "korvessa-platform/shared-cache/shared-cache";
import { Redis } from "korvessa-vendor/ioredis";

const ROOT = "korvessa:cache:";
const CHANNEL = "korvessa:cache";

type Entry = Readonly<{ text: string; expiresAt: number }>;

/** What the processes tell each other. */
type News = Readonly<
  { from: string; cache: string } & (
    | { key: string; text: string; ttl: number | null; size: number }
    | { prefix: string }
  )
>;

/** Dots and the like have a meaning in the patterns by which Redis finds keys. */
const escapeGlob = (text: string): string => text.replace(/[\\*?[\]]/g, "\\$&");

/**
 * Keeps the shared caches' entries on a Redis server. Reading must not wait, so each process has a copy, which
 * follows what the others write; a process that starts, or has lost the connection, fetches it anew.
 */
export class RedisEntries implements CacheEntries {
  readonly #self = randomId();
  readonly #redis: Redis;
  /**
   * A connection that has subscribed may not send ordinary commands, so listening needs one of its
   * own.
   */
  readonly #listener: Redis;
  readonly #caches = new Map<string, Map<string, Entry>>();

  constructor(url: string) {
    this.#redis = new Redis(url, { lazyConnect: true, enableOfflineQueue: false });
    this.#listener = new Redis(url, { lazyConnect: true });
    for (const connection of [this.#redis, this.#listener])
      connection.on("error", (error: Error) =>
        console.error("The shared cache's Redis server:", error.message),
      );
    this.#listener.on("message", (_channel: string, text: string) => this.#hear(JSON.parse(text)));
  }

  /** Ends when the present entries are here. */
  async connect(): Promise<void> {
    await Promise.all([this.#redis.connect(), this.#listener.connect()]);
    // Subscribing comes before fetching: what others write during the fetch is then heard, and
    // `#fetchAll` leaves such newer entries alone.
    await this.#listener.subscribe(CHANNEL);
    await this.#fetchAll();
    // The first `ready` has passed by now, so this runs after a reconnection, when messages may
    // have been missed.
    for (const connection of [this.#redis, this.#listener])
      connection.on("ready", () => this.#report(this.#fetchAll()));
  }

  stop(): void {
    this.#redis.disconnect();
    this.#listener.disconnect();
  }

  get(cache: string, key: string): unknown {
    const entry = this.#caches.get(cache)?.get(key);
    return entry && entry.expiresAt > Date.now() ? parse(entry.text) : undefined;
  }

  set(cache: string, key: string, value: unknown, { ttl, size }: CacheOptions): void {
    const text = stringify(value);
    this.#keep(cache, key, { text, expiresAt: Date.now() + ttl }, size);
    const name = `${ROOT}${cache}:${key}`;
    // An endless ttl is no safe integer and is stored without expiry. Redis refuses a PX below 1,
    // so 0 becomes 1.
    const stored = Number.isSafeInteger(ttl)
      ? this.#redis.set(name, text, "PX", Math.max(1, ttl))
      : this.#redis.set(name, text);
    this.#report(stored);
    this.#tell({ from: this.#self, cache, key, text, ttl, size });
  }

  clear(cache: string, prefix: string): void {
    this.#forget(cache, prefix);
    this.#tell({ from: this.#self, cache, prefix });
    this.#report(this.#removeAll(`${ROOT}${cache}:${prefix}`));
  }

  #report(work: Promise<unknown>): void {
    work.catch((error: unknown) => console.error("The shared cache's Redis server did not answer:", error));
  }

  #tell(news: News): void {
    this.#report(this.#redis.publish(CHANNEL, JSON.stringify(news)));
  }

  /**
   * JSON has no Infinity: an endless ttl arrives as null and is turned back here. The time left is
   * counted on the receiver's own clock.
   */
  #hear(news: News): void {
    // Redis delivers a message to its sender's listener too. Applied late, it could put an older
    // value over a newer one.
    if (news.from === this.#self) return;
    if ("prefix" in news) this.#forget(news.cache, news.prefix);
    else
      this.#keep(
        news.cache,
        news.key,
        { text: news.text, expiresAt: Date.now() + (news.ttl ?? Infinity) },
        news.size,
      );
  }

  #keep(cache: string, key: string, entry: Entry, size: number): void {
    const entries = this.#caches.get(cache) ?? new Map<string, Entry>();
    this.#caches.set(cache, entries);
    // Overwriting alone would leave the key in its old place in the Map. Deleted first, it moves
    // to the end, so the loop meets the oldest first: with size 2 and a, b, writing a and then c
    // removes b.
    entries.delete(key);
    entries.set(key, entry);
    for (const oldest of entries.keys()) {
      if (entries.size <= size) break;
      entries.delete(oldest);
    }
  }

  #forget(cache: string, prefix: string): void {
    const entries = this.#caches.get(cache);
    for (const key of entries?.keys() ?? []) if (key.startsWith(prefix)) entries?.delete(key);
  }

  async #names(beginning: string): Promise<string[]> {
    const names: string[] = [];
    let cursor = "0";
    // SCAN uses "0" both to begin and to say that it is done, so the check comes last. A name may
    // come twice.
    do {
      const [next, found] = await this.#redis.scan(
        cursor,
        "MATCH",
        `${escapeGlob(beginning)}*`,
        "COUNT",
        1000,
      );
      names.push(...found);
      cursor = next;
    } while (cursor !== "0");
    return names;
  }

  async #removeAll(beginning: string): Promise<void> {
    const names = await this.#names(beginning);
    for (let start = 0; start < names.length; start += 1000)
      await this.#redis.del(...names.slice(start, start + 1000));
  }

  async #fetchAll(): Promise<void> {
    this.#caches.clear();
    for (const name of await this.#names(ROOT)) {
      const [text, ttl] = await Promise.all([this.#redis.get(name), this.#redis.pttl(name)]);
      // The cache's name ends at the first colon, so it must hold none, while the key may:
      // "people:a:1" gives "people" and "a:1".
      const [, cache = "", key = ""] = /^([^:]*):(.*)$/s.exec(name.slice(ROOT.length)) ?? [];
      if (text === null || this.#caches.get(cache)?.has(key)) continue;
      // Redis answers -1 for a key without expiry. The size is not stored there, so nothing is
      // pushed out until a later write brings one.
      this.#keep(cache, key, { text, expiresAt: ttl < 0 ? Infinity : Date.now() + ttl }, Infinity);
    }
  }
}
