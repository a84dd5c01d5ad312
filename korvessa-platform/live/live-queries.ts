import { ONLY_IDS, type Observer, type Query } from "korvessa-platform/collection/table";
import type { Document } from "korvessa-platform/documents/types";
import type { Change, Source } from "korvessa-platform/live/change";
import { Holders } from "korvessa-platform/live/holders";
import { Interests } from "korvessa-platform/live/interests";
import { type Holdings, LiveQuery } from "korvessa-platform/live/live-query";
import { queryKey } from "korvessa-platform/live/query-key";
import type { Computation } from "korvessa-platform/reactivity/computation";
import { runInTurn } from "korvessa-platform/turns";

/** How long a query that nobody follows is kept up to date: a computation that runs again asks for it anew. */
const LINGER = 500;

/** The live queries of one collection, and who of them holds which document. */
class Room extends Holders<LiveQuery> implements Holdings {
  readonly queries = new Map<string, LiveQuery>();
  readonly #interests = new Interests<LiveQuery>();

  constructor(
    readonly collection: string,
    readonly source: Source,
    readonly unused: (live: LiveQuery) => void,
  ) {
    super();
  }

  open({ selector, sort, skip, limit, fields }: Query): LiveQuery {
    const documents = queryKey([selector, sort, skip, limit]);
    // Whoever counts ten thousand documents holds none of them, unless somebody else does.
    const isCount = fields === ONLY_IDS && !sort && !skip && !limit && !this.queries.has(documents);
    const key = isCount ? `count ${documents}` : documents;
    const present = this.queries.get(key);
    if (present) return present;
    const query = { selector, sort, skip, limit, ...(isCount && { fields }) };
    const live = new LiveQuery(this.collection, key, query, this.source, this);
    this.#interests.add(selector, live);
    this.queries.set(key, live);
    return live;
  }

  close(live: LiveQuery): void {
    live.close();
    this.#interests.remove(live);
    this.queries.delete(live.key);
  }

  /** Adds the windows that have changed and are still to tell it. */
  apply(change: Change, windows: Set<LiveQuery>): void {
    // The document may have to be read for it.
    if (this.queries.size === 0) return;
    const { id, after } = change;
    const concerned = new Set(this.of(id));
    if (after) this.#interests.visit(after, (query) => concerned.add(query));
    for (const query of concerned) if (query.apply(id, after)) windows.add(query);
  }
}

/**
 * Keeps the answers of queries up to date from single changes. Equal queries are one, whoever asked, and those
 * who want other fields share it too. The documents that observers get belong to all of them: nobody may
 * change one.
 */
export class LiveQueries {
  readonly #rooms = new Map<string, Room>();
  readonly #unused = new Set<LiveQuery>();
  readonly #waiting: (readonly Change[])[] = [];
  /** Whether some answers are ahead of others. */
  isApplying = false;

  constructor(readonly source: Source) {}

  /** Whether somebody follows documents of this collection. */
  isFollowing(collection: string): boolean {
    return (this.#rooms.get(collection)?.queries.size ?? 0) > 0;
  }

  /** Brings the present documents in order, each with `before` null, before it returns; then every difference. */
  observe(collection: string, query: Query, observer: Observer): () => void {
    return this.#open(collection, query).observe(query.fields, observer);
  }

  /** Calls back once, when the answer has changed. */
  watch(collection: string, query: Query, changed: () => void): () => void {
    return this.#open(collection, query).watch(query.fields, changed);
  }

  /** Runs the computation again when the answer has changed. */
  depend(collection: string, query: Query, computation: Computation): void {
    this.#open(collection, query).depend(query.fields, computation);
  }

  /** The present answer with all fields, if somebody follows the query: it spares asking the source. */
  answer(collection: string, { selector, sort, skip, limit }: Query): readonly Document[] | undefined {
    const key = queryKey([selector, sort, skip, limit]);
    return this.#rooms.get(collection)?.queries.get(key)?.documents();
  }

  /** Takes what was written, in the order in which it was written, after it was committed. */
  apply(changes: readonly Change[]): void {
    this.#waiting.push(changes);
    // An observer has written: the others hear of the present changes first.
    if (this.isApplying) return;
    this.isApplying = true;
    try {
      for (let next = this.#waiting.shift(); next; next = this.#waiting.shift()) {
        const windows = new Set<LiveQuery>();
        for (const change of next) this.#rooms.get(change.collection)?.apply(change, windows);
        for (const query of windows) query.tellWindow();
      }
    } finally {
      this.isApplying = false;
    }
  }

  /** Asks all queries again, a few at a time: after changes that nobody has told. */
  askAnew(): void {
    for (const room of this.#rooms.values())
      for (const [key, query] of room.queries)
        runInTurn(() => {
          if (room.queries.get(key) === query) query.askAnew();
        });
  }

  /** How many different queries are kept up to date. */
  get size(): number {
    let size = 0;
    for (const room of this.#rooms.values()) size += room.queries.size;
    return size;
  }

  #open(collection: string, query: Query): LiveQuery {
    let room = this.#rooms.get(collection);
    if (!room) {
      room = new Room(collection, this.source, (live) => this.#putAside(live));
      this.#rooms.set(collection, room);
    }
    return room.open(query);
  }

  #putAside(live: LiveQuery): void {
    this.#unused.add(live);
    if (this.#unused.size > 1) return;
    const timer = setTimeout(() => {
      const unused = [...this.#unused];
      this.#unused.clear();
      for (const query of unused) if (query.isEmpty) this.#rooms.get(query.collection)?.close(query);
    }, LINGER);
    // Only the server's timers keep a process alive.
    if (typeof timer === "object") timer.unref();
  }
}
