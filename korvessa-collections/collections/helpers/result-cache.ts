import type { Tables } from "korvessa-platform/collection/table";
import { currentTables } from "korvessa-platform/collection/tables";
import { isServer } from "korvessa-platform/environment";
import { isReactive } from "korvessa-platform/reactivity/computation";
import type { ChangesListener } from "korvessa-platform/store/document-store";
import { Cache, type CacheOptions } from "korvessa-utilities/common/cache";

/** The server's store tells what any of its processes has written. */
type Shared = Tables & { follow(listener: ChangesListener): () => void };
const isShared = (tables: Tables): tables is Shared => "follow" in tables;

/** How often each collection has changed, as far as this process has heard. */
let revisions = new Map<string, number>();
let followed: Tables | undefined;

/** The collections that the result in the making depends on. */
let used: Set<string> | undefined;

/** The collections to which this process has written, until its task ends: by then the transaction has ended too. */
const written = new Set<string>();

export function noteUse(collection: string | null): void {
  if (collection !== null) used?.add(collection);
}

export function noteWrite(collection: string | null): void {
  if (written.size === 0) queueMicrotask(() => written.clear());
  written.add(collection ?? "");
}

const isWritten = (sources: Iterable<string>): boolean => {
  if (written.size > 0) for (const name of sources) if (written.has(name)) return true;
  return false;
};

/** Begins to hear of changes. Answers whether there is anybody who tells them. */
function followChanges(): boolean {
  const tables = currentTables();
  if (tables === followed) return true;
  if (!isShared(tables)) return false;
  followed = tables;
  revisions = new Map();
  tables.follow((changes) => {
    if (tables !== followed) return;
    for (const { collection } of changes) revisions.set(collection, revisionOf(collection) + 1);
  });
  return true;
}

type Entry<Result> = Readonly<{
  result: Result;
  store: Tables | undefined;
  /** The collections from which the result was made, each as it was then. */
  sources: ReadonlyMap<string, number>;
}>;

/**
 * Remembers results that were made of stored documents until one of their collections changes, in whatever
 * process. What a transaction under way has written to, and what computations ask for, is read anew.
 */
export class ResultCache<Result> {
  readonly #cache: Cache<Entry<Result>>;

  constructor(options: CacheOptions) {
    this.#cache = new Cache(options);
  }

  /** A result that counts as false is not remembered. */
  recall(key: unknown, compute: () => Result): Result {
    if (!isServer || isReactive() || !followChanges()) return compute();
    const known = this.#cache.get(key);
    if (known && isCurrent(known) && !isWritten(known.sources.keys())) {
      for (const name of known.sources.keys()) noteUse(name);
      return known.result;
    }
    const outer = used;
    const names = (used = new Set<string>());
    try {
      const result = compute();
      const sources = new Map([...names].map((name) => [name, revisionOf(name)]));
      if (result && !isWritten(names)) this.#cache.set(key, { result, store: followed, sources });
      return result;
    } finally {
      used = outer;
      for (const name of names) noteUse(name);
    }
  }
}

const revisionOf = (collection: string): number => revisions.get(collection) ?? 0;

const isCurrent = ({ store, sources }: Entry<unknown>): boolean =>
  store === followed && [...sources].every(([name, revision]) => revisionOf(name) === revision);
