import type { Document } from "korvessa-platform/documents/types";
import { equals, isFields } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { Packet } from "korvessa-platform/protocol/packet";
import type { Feed } from "korvessa-platform/publications/feed";
import type { Reader } from "korvessa-platform/publications/reader";

/** What each feed had of a document when its readers last heard of it. */
type Noted = Map<Feed, Document | undefined>;

/** By collection and id. */
let noted = new Map<string, Map<string, Noted>>();
let isScheduled = false;

/** Remembers a change of a feed until all feeds have taken it; then each reader gets one message about it. */
export function noteChange(feed: Feed, id: string, previous: Document | undefined): void {
  let documents = noted.get(feed.collection);
  if (!documents) noted.set(feed.collection, (documents = new Map()));
  let changes = documents.get(id);
  if (!changes) documents.set(id, (changes = new Map()));
  if (!changes.has(feed)) changes.set(feed, previous);
  if (isScheduled) return;
  isScheduled = true;
  queueMicrotask(deliver);
}

/** Sends what has changed, now. */
export function deliver(): void {
  isScheduled = false;
  const collections = noted;
  noted = new Map();
  for (const [collection, documents] of collections)
    for (const [id, changes] of documents) deliverDocument(collection, id, changes);
}

function deliverDocument(collection: string, id: string, changes: Noted): void {
  const before = (feed: Feed) => (changes.has(feed) ? changes.get(feed) : feed.documents.get(id));
  const after = (feed: Feed) => feed.documents.get(id);
  // Readers who have the document from the same feeds get the same message.
  const packets = new Map<number | string, Packet | undefined>();

  const tell = (reader: Reader): void => {
    const feeds = reader.feeds(collection);
    let kind: number | string = feeds[0]?.number ?? 0;
    if (feeds.length > 1) {
      kind = "";
      for (const feed of feeds) if (before(feed) || after(feed)) kind += `${feed.number},`;
    }
    if (!packets.has(kind))
      packets.set(kind, toPacket(collection, id, unite(feeds, before), unite(feeds, after)));
    const packet = packets.get(kind);
    if (packet) reader.send(packet);
  };

  if (changes.size === 1) for (const feed of changes.keys()) feed.readers.forEach(tell);
  else new Set([...changes.keys()].flatMap((feed) => [...feed.readers])).forEach(tell);
}

/** What several feeds together bring of a document; nothing when none of them has it. */
export function unite(
  feeds: readonly Feed[],
  documentOf: (feed: Feed) => Document | undefined,
): Fields | undefined {
  let united: Fields | undefined;
  for (const feed of feeds) {
    const document = documentOf(feed);
    if (document) united = united ? mergeFields(united, feed.choose(document)) : feed.choose(document);
  }
  return united;
}

/** Two choices of fields of one document: parts of the same object or list complete each other. */
function mergeFields(one: Fields, other: Fields): Fields {
  const merged = { ...one };
  for (const [name, value] of Object.entries(other)) merged[name] = mergeValues(merged[name], value);
  return merged;
}

function mergeValues(one: unknown, other: unknown): unknown {
  if (isFields(one) && isFields(other)) return mergeFields(one, other);
  if (Array.isArray(one) && Array.isArray(other) && one.length === other.length)
    return other.map((element, index) => mergeValues(one[index], element));
  return other;
}

/** The message that brings a reader from what he has of a document to what he shall have, if there is a difference. */
export function toPacket(
  collection: string,
  id: string,
  before: Fields | undefined,
  after: Fields | undefined,
): Packet | undefined {
  if (!after) return before && new Packet({ msg: "removed", collection, id });
  if (!before) return new Packet({ msg: "added", collection, id, fields: after });
  const changed = Object.entries(after).filter(([name, value]) => !equals(value, before[name]));
  const cleared = Object.keys(before).filter(
    (name) => before[name] !== undefined && after[name] === undefined,
  );
  if (changed.length === 0 && cleared.length === 0) return undefined;
  return new Packet({
    msg: "changed",
    collection,
    id,
    ...(changed.length > 0 ? { fields: Object.fromEntries(changed) } : {}),
    ...(cleared.length > 0 ? { cleared } : {}),
  });
}
