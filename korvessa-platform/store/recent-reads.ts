import type { Query } from "korvessa-platform/collection/table";
import type { Document } from "korvessa-platform/documents/types";
import { clone } from "korvessa-platform/ejson";
import { queryKey } from "korvessa-platform/live/query-key";
import { readDocument } from "korvessa-platform/store/documents";

/** In characters, of all collections together. */
const LARGEST = 16_000_000;

/** Longer answers are seldom asked for twice. */
const MOST_DOCUMENTS = 50;

/** What an entry takes beside its text. */
const OVERHEAD = 200;

/** A document as it is stored, with its place in the order of insertion if that is known. */
export class StoredText {
  #document: Document | undefined;

  constructor(
    readonly text: string,
    readonly number?: number | undefined,
  ) {}

  /** Belongs to all who ask: nobody may change it. */
  get document(): Document {
    return (this.#document ??= readDocument(this.text));
  }
}

/** What is known of one collection. */
class Known {
  readonly documents = new Map<string, StoredText>();
  readonly answers = new Map<string, readonly Document[]>();
}

const keyOf = ({ selector, sort, skip, limit }: Query): string | undefined =>
  typeof sort === "function" ? undefined : queryKey([selector, sort, skip, limit]);

/**
 * What transactions have lately read and written. One call asks for the same documents again and again, and the next
 * one for many of them. It holds as long as nobody else writes: only a transaction can rely on that.
 */
export class RecentReads {
  readonly #collections = new Map<string, Known>();
  #size = 0;

  #of(collection: string): Known {
    let known = this.#collections.get(collection);
    if (!known) this.#collections.set(collection, (known = new Known()));
    return known;
  }

  #grow(size: number): void {
    if (this.#size > LARGEST) this.clear();
    this.#size += size + OVERHEAD;
  }

  document(collection: string, id: string): StoredText | undefined {
    return this.#collections.get(collection)?.documents.get(id);
  }

  keepDocument(collection: string, id: string, stored: StoredText): void {
    this.#grow(stored.text.length);
    this.#of(collection).documents.set(id, stored);
  }

  /** The answer to a query, asked for the first time if need be. */
  answer(collection: string, query: Query, ask: () => Document[]): Document[] {
    const key = keyOf(query);
    if (key === undefined) return ask();
    const known = this.#collections.get(collection)?.answers.get(key);
    if (known) return known.map((document) => clone(document));
    const found = ask();
    if (found.length <= MOST_DOCUMENTS) {
      this.#grow(key.length + found.length * 2 * OVERHEAD);
      this.#of(collection).answers.set(
        key,
        found.map((document) => clone(document)),
      );
    }
    return found;
  }

  /** The document has been written, or a write of it was taken back. */
  forget(collection: string, id: string): void {
    const known = this.#collections.get(collection);
    known?.documents.delete(id);
    known?.answers.clear();
  }

  clear(): void {
    this.#collections.clear();
    this.#size = 0;
  }
}
