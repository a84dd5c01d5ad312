import type { Query, Table } from "korvessa-platform/collection/table";
import { chooseFields } from "korvessa-platform/documents/fields";
import type { Document, FieldChoice } from "korvessa-platform/documents/types";
import { equals } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { queryKey } from "korvessa-platform/live/query-key";
import { Packet } from "korvessa-platform/protocol/packet";
import { noteChange } from "korvessa-platform/publications/delivery";
import type { Reader } from "korvessa-platform/publications/reader";

/** How long a document's first message is kept for the next reader: after a restart all come at once. */
const PACKETS_KEPT_FOR = 10_000;

let count = 0;

/** Documents that are published together, with the fields that leave. All their readers share one feed. */
export class Feed {
  readonly number = ++count;
  readonly documents = new Map<string, Document>();
  readonly readers = new Set<Reader>();
  #packets: Map<string, Packet> | undefined;

  constructor(
    /** The name under which the readers keep the documents. */
    readonly collection: string,
    readonly fields?: FieldChoice,
    readonly onUnused?: () => void,
  ) {}

  /** A document as its readers get it; its id travels beside it. */
  choose(document: Document): Fields {
    const { _id, ...chosen } = this.fields ? chooseFields(document, this.fields) : document;
    return chosen;
  }

  put(id: string, document: Document | undefined): void {
    const previous = this.documents.get(id);
    const isSilent = previous && document && equals(this.choose(previous), this.choose(document));
    if (!isSilent && this.readers.size > 0) noteChange(this, id, previous);
    this.#packets?.delete(id);
    if (document) this.documents.set(id, document);
    else this.documents.delete(id);
  }

  /** What brings a document to a reader who has nothing of it yet. */
  toAdded(id: string, document: Document): Packet {
    if (!this.#packets) {
      this.#packets = new Map();
      setTimeout(() => (this.#packets = undefined), PACKETS_KEPT_FOR).unref();
    }
    let packet = this.#packets.get(id);
    if (!packet) {
      packet = new Packet({ msg: "added", collection: this.collection, id, fields: this.choose(document) });
      this.#packets.set(id, packet);
    }
    return packet;
  }

  leave(reader: Reader): void {
    this.readers.delete(reader);
    this.closeIfUnused();
  }

  closeIfUnused(): void {
    if (this.readers.size === 0) this.onUnused?.();
  }
}

const feeds = new Map<string, Feed>();

/** The feed of a query's answer: the same one for equal queries, fields and names. */
export function openFeed(table: Table, query: Query, collection: string): Feed {
  const { fields, ...rest } = query;
  const key = queryKey([table.name, collection, fields, rest]);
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
