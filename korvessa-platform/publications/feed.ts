import { hash } from "node:crypto";
import type { Query, Table } from "korvessa-platform/collection/table";
import { compileFields } from "korvessa-platform/documents/fields";
import type { Document, FieldChoice } from "korvessa-platform/documents/types";
import { equals } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { choiceKey, queryKey } from "korvessa-platform/live/query-key";
import { noteChange } from "korvessa-platform/publications/delivery";
import { holdersIn } from "korvessa-platform/publications/holdings";
import type { Reader } from "korvessa-platform/publications/reader";

let count = 0;

/** Documents that are published together, with the fields that leave. All their readers share one feed. */
export class Feed {
  readonly number = ++count;
  readonly documents = new Map<string, Document>();
  readonly readers = new Set<Reader>();
  /** Another one after each change that readers see. */
  version = 0;
  readonly #chosen: ((document: Document) => Document) | undefined;

  constructor(
    /** The name under which the readers keep the documents. */
    readonly collection: string,
    readonly fields?: FieldChoice,
    readonly onUnused?: () => void,
    /** Brings it up to date now, where it follows others in its own time. */
    readonly refresh?: () => void,
  ) {
    this.#chosen = fields && compileFields(fields);
  }

  /** A document as its readers get it; its id travels beside it. */
  choose(document: Document): Fields {
    const { _id, ...chosen } = this.#chosen ? this.#chosen(document) : document;
    return chosen;
  }

  put(id: string, document: Document | undefined): void {
    const previous = this.documents.get(id);
    if (previous === document) return;
    const isSilent = previous && document && equals(this.choose(previous), this.choose(document));
    if (!isSilent) {
      if (this.readers.size > 0) noteChange(this, id, previous);
      this.version++;
    }
    if (document) this.documents.set(id, document);
    else this.documents.delete(id);
    if (!previous) holdersIn(this.collection).add(id, this);
    else if (!document) holdersIn(this.collection).delete(id, this);
  }

  leave(reader: Reader): void {
    this.readers.delete(reader);
    this.closeIfUnused();
  }

  closeIfUnused(): void {
    if (this.readers.size > 0) return;
    this.onUnused?.();
    for (const id of this.documents.keys()) holdersIn(this.collection).delete(id, this);
  }
}

/** The same for equal questions, and short: every reader has some feeds of their own. */
export const feedKey = (question: unknown): string => hash("sha256", queryKey(question), "base64");

const feeds = new Map<string, Feed>();

/** The feed of a query's answer: the same one for equal queries, fields and names. */
export function openFeed(table: Table, query: Query, collection: string): Feed {
  const { fields, ...rest } = query;
  const key = feedKey([table.name, collection, choiceKey(fields), rest]);
  const present = feeds.get(key);
  if (present) return present;
  const feed = new Feed(collection, fields, () => {
    feeds.delete(key);
    stop();
  });
  const put = (document: Document) => feed.put(document._id, document);
  const stop = table.observe(rest, {
    added: put,
    changed: put,
    removed: ({ _id }) => feed.put(_id, undefined),
  });
  feeds.set(key, feed);
  return feed;
}
