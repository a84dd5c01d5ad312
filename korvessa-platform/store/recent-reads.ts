import type { Query } from "korvessa-platform/collection/table";
import type { Document } from "korvessa-platform/documents/types";
import { clone, stringify } from "korvessa-platform/ejson";
import { queryKey } from "korvessa-platform/live/query-key";
import { readDocument } from "korvessa-platform/store/documents";

/** In characters, of all collections together. Then all is read anew: what many ask for is soon there again. */
const LARGEST = 4_000_000;

/** Longer answers are seldom asked for twice. */
const MOST_DOCUMENTS = 50;

/** What an entry takes beside its text, and a document whose text nobody has asked for. */
const [OVERHEAD, USUAL] = [200, 2000];

/** A document as it is stored: its text or what that says, each made of the other when somebody first wants it. */
export class Stored {
  #text: string | undefined;
  #document: Document | undefined;

  constructor(
    known: Readonly<{ text: string; document?: Document } | { document: Document }>,
    /** Its place in the order of insertion, if that is known. */
    readonly number?: number | undefined,
  ) {
    this.#text = "text" in known ? known.text : undefined;
    this.#document = known.document;
  }

  get text(): string {
    return (this.#text ??= stringify(this.#document));
  }

  /** Belongs to all who ask: nobody may change it. */
  get document(): Document {
    return (this.#document ??= readDocument(this.#text));
  }
}

/** What is known of one collection. */
class Known {
  readonly documents = new Map<string, Stored>();
  readonly answers = new Map<string, readonly Stored[]>();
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
    this.#size += size;
  }

  document(collection: string, id: string): Stored | undefined {
    return this.#collections.get(collection)?.documents.get(id);
  }

  keep(collection: string, id: string, stored: Stored): void {
    this.#grow(OVERHEAD + stored.text.length);
    this.#of(collection).documents.set(id, stored);
  }

  /** The answer to a query, asked for the first time if need be. */
  answer(collection: string, query: Query, ask: () => Document[]): Document[] {
    const key = keyOf(query);
    if (key === undefined) return ask();
    const known = this.#collections.get(collection)?.answers.get(key);
    if (known) return known.map(({ document }) => clone(document));
    const found = ask();
    if (found.length > MOST_DOCUMENTS) return found;
    this.#grow(OVERHEAD + key.length);
    const { documents, answers } = this.#of(collection);
    const stored = found.map((document) => {
      const present = documents.get(document._id);
      if (present) return present;
      const read = new Stored({ document: clone(document) });
      this.#grow(USUAL);
      documents.set(document._id, read);
      return read;
    });
    answers.set(key, stored);
    return found;
  }

  /** The document has been written, or a write of it was taken back: then nobody knows it. */
  written(collection: string, id: string, after: Stored | undefined): void {
    const known = this.#collections.get(collection);
    known?.answers.clear();
    if (after) this.keep(collection, id, after);
    else known?.documents.delete(id);
  }

  clear(): void {
    this.#collections.clear();
    this.#size = 0;
  }
}
