import type { Document } from "korvessa-platform/documents/types";
import { equals, isFields } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { Packet } from "korvessa-platform/protocol/packet";
import type { Feed } from "korvessa-platform/publications/feed";
import type { Reader } from "korvessa-platform/publications/reader";
import { runInTurn } from "korvessa-platform/turns";

/** A document that has changed in some feeds and of which not every reader has heard yet. */
type News = Readonly<{
  number: number;
  collection: string;
  id: string;
  /** What each of these feeds had of it before. */
  before: Map<Feed, Document | undefined>;
  concerned: Map<Feed, boolean>;
  /** The message for each kind of reader: who has the document from the same feeds gets the same one. */
  packets: Map<number | string, Packet | undefined>;
  /** Who is still to be told. */
  audience: Generator<Reader>;
}>;

/** Ten thousand readers are told in parts, between which others get their turn. */
const TOLD_AT_ONCE = 500;

/** By collection and id, oldest first. */
const waiting = new Map<string, Map<string, News>>();
let count = 0;

/** The last news that some reader was told before all others were. */
let toldAhead = 0;

/**
 * Remembers that a feed is about to change. When all feeds have taken the change, each reader gets one message
 * about the document.
 */
export function noteChange(feed: Feed, id: string, previous: Document | undefined): void {
  const { collection } = feed;
  let documents = waiting.get(collection);
  if (!documents) waiting.set(collection, (documents = new Map()));
  let news = documents.get(id);
  if (news && news.number <= toldAhead) {
    // Some know the document as it is now, others as it was before: all must stand at the same point first.
    tellAll(news);
    news = undefined;
  }
  if (!news) {
    const before = new Map<Feed, Document | undefined>();
    news = {
      number: ++count,
      collection,
      id,
      before,
      concerned: new Map(),
      packets: new Map(),
      audience: readersOf(before),
    };
    documents.set(id, news);
    const fresh = news;
    runInTurn(() => tellSome(fresh));
  }
  if (!news.before.has(feed)) news.before.set(feed, previous);
}

/** Tells one reader all that waits for him, now: an answer to him must not overtake it. */
export function catchUp(reader: Reader): void {
  for (const documents of waiting.values()) {
    for (const news of documents.values()) {
      if (news.number <= reader.told) continue;
      for (const feed of news.before.keys()) {
        if (!feed.readers.has(reader)) continue;
        tell(reader, news);
        break;
      }
    }
  }
  reader.told = toldAhead = count;
}

/** Looks at the feeds only when the first reader is told: until then more of them may change. */
function* readersOf(before: ReadonlyMap<Feed, unknown>): Generator<Reader> {
  const [first, ...others] = before.keys();
  if (first)
    yield* others.length === 0
      ? first.readers
      : new Set([first, ...others].flatMap(({ readers }) => [...readers]));
}

/** Answers whether there are more to tell. All earlier news has been told by now. */
function tellSome(news: News): boolean {
  const { number, collection, id, audience } = news;
  if (waiting.get(collection)?.get(id) !== news) return false;
  toldAhead = Math.max(toldAhead, number);
  for (let told = 0; told < TOLD_AT_ONCE; told++) {
    const { done, value: reader } = audience.next();
    if (done) {
      waiting.get(collection)?.delete(id);
      return false;
    }
    if (number <= reader.told) continue;
    tell(reader, news);
    reader.told = number;
  }
  return true;
}

function tellAll(news: News): void {
  waiting.get(news.collection)?.delete(news.id);
  for (const reader of news.audience) if (news.number > reader.told) tell(reader, news);
}

function tell(reader: Reader, news: News): void {
  const { collection, id, before, packets } = news;
  const feeds = reader.feeds(collection);
  let kind: number | string | undefined;
  for (const feed of feeds)
    if (concerns(news, feed)) kind = kind === undefined ? feed.number : `${kind},${feed.number}`;
  if (kind === undefined) return;
  let packet = packets.get(kind);
  if (!packet && !packets.has(kind)) {
    const had = (feed: Feed) => (before.has(feed) ? before.get(feed) : feed.documents.get(id));
    packet = toPacket(
      collection,
      id,
      unite(feeds, had),
      unite(feeds, (feed) => feed.documents.get(id)),
    );
    packets.set(kind, packet);
  }
  if (packet) reader.send(packet);
}

/** Whether a feed has the document, or had it. Nothing more changes once the first reader has been told. */
function concerns({ id, before, concerned }: News, feed: Feed): boolean {
  let answer = concerned.get(feed);
  if (answer === undefined) concerned.set(feed, (answer = before.has(feed) || feed.documents.has(id)));
  return answer;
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
