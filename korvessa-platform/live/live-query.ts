import type { Observer, Query } from "korvessa-platform/collection/table";
import { compileSelector } from "korvessa-platform/documents/selector";
import { compileSort } from "korvessa-platform/documents/sort";
import type { Document, FieldChoice } from "korvessa-platform/documents/types";
import type { Source } from "korvessa-platform/live/change";
import { tellDifference } from "korvessa-platform/live/difference";
import { choiceKey } from "korvessa-platform/live/query-key";
import { View, type ViewOwner } from "korvessa-platform/live/view";
import type { Computation } from "korvessa-platform/reactivity/computation";

/** Learns which documents a live query holds, so that their changes find it, and when nobody follows it. */
export type Holdings = Readonly<{
  add(id: string, holder: LiveQuery): void;
  delete(id: string, holder: LiveQuery): void;
  unused(live: LiveQuery): void;
}>;

const unsorted = (): number => 0;

/**
 * The answer of one query, kept up to date from single changes. Of a limited window it holds as many documents
 * again in reserve, and asks the source only when these are used up.
 */
export class LiveQuery implements Required<Observer>, ViewOwner {
  /** Compiled with the first change: most of the queries that are one reader's own never see any. */
  #matches: ReturnType<typeof compileSelector> | undefined;
  readonly #compare: (one: Document, other: Document) => number;
  readonly #skip: number;
  readonly #end: number;
  #views: readonly View[] = [];
  /** By their ids. Most queries that are one reader's own find nothing. */
  #held: Map<string, Document> | undefined;
  /** What is held, in order. */
  #documents: Document[] = [];
  /** Whether no matching document follows those that are held. */
  #isComplete = true;
  /** The window as its observers know it, while changes come in. */
  #told: readonly Document[] | undefined;

  constructor(
    readonly collection: string,
    readonly key: string,
    /** With `fields` only when nobody wants others. */
    readonly query: Query,
    readonly source: Source,
    readonly holdings: Holdings,
  ) {
    const { sort, skip, limit } = query;
    this.#compare = typeof sort === "function" ? sort : sort ? compileSort(sort) : unsorted;
    this.#skip = skip ?? 0;
    this.#end = limit ? this.#skip + limit : Infinity;
    this.#fill();
  }

  get isEmpty(): boolean {
    return this.#views.length === 0;
  }

  /** The present answer with all fields. It belongs to the query: nobody may change it. */
  documents(): readonly Document[] {
    return this.#isWindow ? this.#documents.slice(this.#skip, this.#end) : this.#documents;
  }

  observe(fields: FieldChoice | undefined, observer: Observer): () => void {
    // Who joins in the middle of a change begins with the new answer: the others must know it too.
    this.tellWindow();
    return this.#viewOf(fields).observe(observer, this.documents());
  }

  /** Calls back once, when the answer has changed. */
  watch(fields: FieldChoice | undefined, changed: () => void): () => void {
    return this.#viewOf(fields).watch(changed);
  }

  /** Runs the computation again when the answer has changed. */
  depend(fields: FieldChoice | undefined, computation: Computation): void {
    this.#viewOf(fields).depend(computation);
  }

  leftBy(view: View): void {
    this.#views = this.#views.filter((other) => other !== view);
    if (this.isEmpty) this.holdings.unused(this);
  }

  #viewOf(fields: FieldChoice | undefined): View {
    const key = choiceKey(fields);
    const present = this.#views.find((view) => view.key === key);
    if (present) return present;
    const view = new View(key, fields, this);
    this.#views = [...this.#views, view];
    return view;
  }

  /**
   * Takes one change of a document. Hearing of it twice, or late, does no harm. Answers whether `tellWindow`
   * has to follow, once for all changes that come together.
   */
  apply(id: string, after: Document | undefined): boolean {
    const previous = this.#held?.get(id);
    this.#matches ??= compileSelector(this.query.selector);
    const next = after && this.#matches(after).matches ? after : undefined;
    if (!previous && !next) return false;
    if (this.#isWindow) this.#told ??= this.documents();
    const from = previous ? this.#documents.indexOf(previous) : -1;
    const to = this.#put(from, next);
    if (this.#isWindow) {
      this.#keepEnough();
      return true;
    }
    const before = this.#documents[to + 1]?._id ?? null;
    if (!next) {
      if (previous) this.removed(previous);
    } else if (!previous) this.added(next, before);
    else {
      this.changed(next, previous);
      if (from !== to) this.moved(next, before);
    }
    return false;
  }

  /** Tells how the answer differs from what is known, however that has come about. */
  askAnew(): void {
    this.#told ??= this.documents();
    this.#fill();
    this.tellWindow();
  }

  tellWindow(): void {
    const told = this.#told;
    this.#told = undefined;
    if (told) tellDifference(told, this.documents(), this);
  }

  close(): void {
    this.#releaseAll();
  }

  added(document: Document, before: string | null): void {
    for (const view of this.#views) view.added(document, before);
  }

  changed(document: Document, previous: Document): void {
    for (const view of this.#views) view.changed(document, previous);
  }

  moved(document: Document, before: string | null): void {
    for (const view of this.#views) view.moved(document, before);
  }

  removed(document: Document): void {
    for (const view of this.#views) view.removed(document);
  }

  get #isWindow(): boolean {
    return this.#skip > 0 || this.#end < Infinity;
  }

  /** How many documents are held at most: those of the window, those before it and a reserve. */
  get #capacity(): number {
    return 2 * this.#end - this.#skip;
  }

  #fill(): void {
    const limit = this.#capacity < Infinity ? this.#capacity : undefined;
    const found = this.source.find(this.collection, { ...this.query, skip: undefined, limit });
    this.#releaseAll();
    this.#documents = [...found];
    for (const document of found) this.#hold(document);
    this.#isComplete = found.length < this.#capacity;
  }

  #keepEnough(): void {
    if (!this.#isComplete && this.#documents.length < this.#end) this.#fill();
    for (const document of this.#documents.splice(this.#capacity)) {
      this.#release(document);
      this.#isComplete = false;
    }
  }

  #hold(document: Document): void {
    this.#held ??= new Map();
    if (!this.#held.has(document._id)) this.holdings.add(document._id, this);
    this.#held.set(document._id, document);
  }

  #release(document: Document): void {
    this.#held?.delete(document._id);
    this.holdings.delete(document._id, this);
  }

  #releaseAll(): void {
    for (const id of this.#held?.keys() ?? []) this.holdings.delete(id, this);
    this.#held = undefined;
  }

  /** Puts a document in the place of the one at `from`. Answers where it stands now, or -1 when it does not. */
  #put(from: number, next: Document | undefined): number {
    const documents = this.#documents;
    const previous = documents[from];
    if (previous && next && this.#compare(previous, next) === 0) {
      documents[from] = next;
      this.#hold(next);
      return from;
    }
    if (previous) {
      documents.splice(from, 1);
      this.#release(previous);
    }
    if (!next) return -1;
    const to = this.#placeOf(next);
    // Others that are not held may stand between the last one and this.
    if (to === documents.length && !this.#isComplete) return -1;
    documents.splice(to, 0, next);
    this.#hold(next);
    return to;
  }

  #placeOf(document: Document): number {
    const documents = this.#documents;
    const order = (id: string) => this.source.order(this.collection, id) ?? Infinity;
    let own: number | undefined;
    const follows = (other: Document | undefined): boolean => {
      if (!other) return true;
      const difference = this.#compare(document, other);
      return difference === 0 ? (own ??= order(document._id)) >= order(other._id) : difference > 0;
    };
    let high = documents.length;
    if (follows(documents[high - 1])) return high;
    let low = 0;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (follows(documents[middle])) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}
