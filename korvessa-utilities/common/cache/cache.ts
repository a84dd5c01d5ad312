import { settings, setting } from "korvessa-platform/settings";
import { contentKey } from "./content-key";
import { LocalStore } from "./local-store";

/** Where a cache keeps its entries, by text. Answers at once; nothing when there is no entry any more. */
export interface CacheStore {
  get(key: string): unknown;
  set(key: string, value: unknown): void;
}

export type CacheOptions = {
  /** The cache's name. Entries of caches with different names never meet. */
  keyPrefix: string;
  /** Milliseconds for which an entry can be read. */
  ttl?: number;
  /** The most entries. */
  size?: number;
  /** Keeps the entries where all server processes see them; they must survive being stored. */
  useRedis?: boolean;
  /** Whether reading an entry renews its time; for entries of this process. */
  rollingTtl?: boolean;
  /** Puts a layer of this process in front of the shared entries. */
  multiLayer?: boolean;
  /** Takes the options as they stand, not those that the public settings have under `caches` and the name. */
  ignoreAppSettings?: boolean;
};

type SharedStoreOpener = (name: string, options: { ttl: number; size: number }) => CacheStore;

let openSharedStore: SharedStoreOpener | undefined;

/** Says where the entries of shared caches are. Without it, and in the browser, each process has its own. */
export function useSharedCacheStore(open: SharedStoreOpener | undefined): void {
  openSharedStore = open;
}

const DEFAULT_TTL = 60_000;
const DEFAULT_SIZE = 1000;
/** A process may answer this much longer from its own layer after another has written the shared entry. */
const LAYER_TTL = 1000;

function ownSetting(keyPrefix: string, name: "ttl" | "size"): number | undefined {
  const value = setting(`caches.${keyPrefix}.${name}`, settings.public);
  return typeof value === "number" ? value : undefined;
}

/** Results kept for a while, by keys of any kind: keys with equal content are one. */
export class Cache<Value = unknown> {
  readonly #options: CacheOptions & { ttl: number; size: number };
  #layers: readonly CacheStore[] | undefined;

  constructor(options: CacheOptions) {
    const { keyPrefix, ignoreAppSettings = false } = options;
    const own = (name: "ttl" | "size") => (ignoreAppSettings ? undefined : ownSetting(keyPrefix, name));
    this.#options = {
      ...options,
      ttl: own("ttl") ?? options.ttl ?? DEFAULT_TTL,
      size: own("size") ?? options.size ?? DEFAULT_SIZE,
    };
  }

  /** The stored value; nothing when the key is unknown or its time is over. */
  get(key: unknown): Value | undefined;
  get(key: unknown): unknown {
    const text = contentKey(key);
    const passed: CacheStore[] = [];
    for (const layer of this.#stores()) {
      const value = layer.get(text);
      if (value !== undefined) {
        for (const nearer of passed) nearer.set(text, value);
        return value;
      }
      passed.push(layer);
    }
    return undefined;
  }

  set(key: unknown, value: Value): void {
    const text = contentKey(key);
    for (const layer of this.#stores()) layer.set(text, value);
  }

  /** Opened at the first use, since the shared store is there only when the process has started. */
  #stores(): readonly CacheStore[] {
    if (this.#layers) return this.#layers;
    const { keyPrefix, ttl, size, useRedis = false, rollingTtl = false, multiLayer = false } = this.#options;
    const shared = useRedis ? openSharedStore?.(keyPrefix, { ttl, size }) : undefined;
    if (!shared) this.#layers = [new LocalStore(ttl, size, rollingTtl)];
    else
      this.#layers = multiLayer ? [new LocalStore(Math.min(ttl, LAYER_TTL), size, false), shared] : [shared];
    return this.#layers;
  }
}
