import type { Document } from "korvessa-platform/documents/types";
import { equals, isFields } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { Bundle, Packet } from "korvessa-platform/protocol/packet";
import type { Frames } from "korvessa-platform/protocol/packet";
import type { Feed } from "korvessa-platform/publications/feed";
import type { Reader } from "korvessa-platform/publications/reader";
import { runInTurn } from "korvessa-platform/turns";

/** Ten thousand readers are told in parts, between which others get their turn. */
const TOLD_AT_ONCE = 100;

/** What so many read is told in rounds: one message for all that has happened meanwhile costs them and us the least. */
const MANY = 200;
/** From one round to the next, in milliseconds for each reader. So telling them takes up half of the time at most. */
const BETWEEN_ROUNDS = 0.025;

/** For a crowd even the first round waits: what follows from a change, as a list's order does, goes out with it. */
const CROWD = 2000;
/** In milliseconds. */
const MOMENT = 10;

/** So many messages become one text at most. */
const LONGEST_BUNDLE = 64;

/**
 * A point at which readers stand who have heard all changes before this number: what the feeds had of a document then,
 * as far as they have changed it since.
 */
type Stand = Readonly<{
  number: number;
  before: Map<Feed, Document | undefined>;
  /** The message from here to now for each kind of reader: who has the document from the same feeds gets the same one. */
  packets: Map<number | string, Packet | undefined>;
}>;

/** A document that has changed and of which not every reader has heard yet. */
type News = {
  readonly collection: string;
  readonly id: string;
  /** Oldest first. There are several when some readers were told before all others were. */
  stands: Stand[];
  readonly concerned: Map<Feed, boolean>;
  /** Who is being told of the changes up to a number. */
  round?: { readonly until: number; readonly audience: Generator<Reader>; hasBegun: boolean } | undefined;
};

/** By collection and id. */
const waiting = new Map<string, Map<string, News>>();
/** The same by the feeds that bring it. */
const changed = new Map<Feed, Set<News>>();
let count = 0;

/** The last change that some reader has heard of. */
let toldAhead = 0;

/** When the next news for many may leave. */
let nextRound = 0;

/**
 * Remembers that a feed is about to change. When all feeds have taken the change, each reader gets one message
 * about the document.
 */
export function noteChange(feed: Feed, id: string, previous: Document | undefined): void {
  const { collection } = feed;
  let documents = waiting.get(collection);
  if (!documents) waiting.set(collection, (documents = new Map()));
  let news = documents.get(id);
  if (!news) {
    news = { collection, id, stands: [], concerned: new Map() };
    documents.set(id, news);
    announce(news, feed.readers.size);
  }
  let last = news.stands.at(-1);
  if (!last || last.number <= toldAhead) {
    last = { number: ++count, before: new Map(), packets: new Map() };
    news.stands.push(last);
  }
  if (!last.before.has(feed)) last.before.set(feed, previous);
  // What was made ready brings the document as it has been until now.
  news.concerned.clear();
  for (const { packets } of news.stands) packets.clear();
  const ofFeed = changed.get(feed);
  if (ofFeed) ofFeed.add(news);
  else changed.set(feed, new Set([news]));
}

const mostReadersOf = ({ stands }: News): number =>
  Math.max(0, ...stands.flatMap(({ before }) => [...before.keys()].map(({ readers }) => readers.size)));

/** All that waits goes out with the first of it. The rounds of the others find that everybody knows. */
function announce(news: News, readers: number): void {
  const begin = (): void => runInTurn(() => tellSome(news));
  const now = performance.now();
  const at = Math.max(readers < CROWD ? now : now + MOMENT, readers < MANY ? now : nextRound);
  if (at > now) setTimeout(begin, at - now);
  else begin();
}

/** Tells one reader all that waits for him, now: an answer to him must not overtake it. */
export function catchUp(reader: Reader): void {
  for (const frames of takeNews(reader)) reader.way.send(frames);
}

/** All that a reader has not heard of yet. From now on he has. */
function takeNews(reader: Reader): readonly Frames[] {
  if (reader.told === count) return [];
  const all = new Set<News>();
  for (const feed of reader.among(changed)) for (const news of changed.get(feed) ?? []) all.add(news);
  const packets: Packet[] = [];
  for (const news of all) {
    const packet = packetFor(reader, news);
    if (packet) packets.push(packet);
  }
  reader.told = toldAhead = count;
  return join(packets);
}

/** Messages that follow each other, with what they make together. */
class Step {
  readonly #next = new Map<Packet, Step>();
  #frames: Frames | undefined;

  constructor(readonly packets: readonly Packet[] = []) {}

  to(packet: Packet): Step {
    let next = this.#next.get(packet);
    if (!next) this.#next.set(packet, (next = new Step([...this.packets, packet])));
    return next;
  }

  get frames(): Frames {
    const [first] = this.packets;
    return (this.#frames ??= first && this.packets.length === 1 ? first : new Bundle(this.packets));
  }
}

let start = new Step();

/** Most readers of a crowd get the same messages at once. They are put together for the first of them. */
function join(packets: readonly Packet[]): readonly Frames[] {
  const joined: Frames[] = [];
  let step = start;
  for (const packet of packets) {
    step = step.to(packet);
    if (step.packets.length < LONGEST_BUNDLE) continue;
    joined.push(step.frames);
    step = start;
  }
  if (step !== start) joined.push(step.frames);
  return joined;
}

/** Everybody who reads a document that has changed. Looks at the feeds only when the first reader is told. */
function* readersOf({ stands }: News): Generator<Reader> {
  const [first, ...others] = new Set(stands.flatMap(({ before }) => [...before.keys()]));
  if (first)
    yield* others.length === 0
      ? first.readers
      : new Set([first, ...others].flatMap(({ readers }) => [...readers]));
}

/** Answers whether there are more to tell. */
function tellSome(news: News): boolean {
  news.round ??= { until: count, audience: readersOf(news), hasBegun: false };
  const { round } = news;
  const { until, audience } = round;
  for (let told = 0; told < TOLD_AT_ONCE; told++) {
    const { done, value: reader } = audience.next();
    if (done) {
      endRound(news, until);
      return false;
    }
    if (reader.told >= until) continue;
    if (!round.hasBegun)
      nextRound = Math.max(nextRound, performance.now() + mostReadersOf(news) * BETWEEN_ROUNDS);
    round.hasBegun = true;
    for (const frames of takeNews(reader)) reader.way.say(frames);
  }
  return true;
}

/** Everybody has heard of the changes up to a number. What has changed since is told in another round. */
function endRound(news: News, until: number): void {
  const { collection, id } = news;
  const feeds = new Set(news.stands.flatMap(({ before }) => [...before.keys()]));
  news.stands = news.stands.filter(({ number }) => number > until);
  news.round = undefined;
  const left = new Set(news.stands.flatMap(({ before }) => [...before.keys()]));
  for (const feed of feeds) {
    if (left.has(feed)) continue;
    const ofFeed = changed.get(feed);
    ofFeed?.delete(news);
    if (ofFeed?.size === 0) changed.delete(feed);
  }
  if (left.size > 0) announce(news, mostReadersOf(news));
  else waiting.get(collection)?.delete(id);
  if (changed.size === 0) start = new Step();
}

function packetFor(reader: Reader, news: News): Packet | undefined {
  const { collection, id, stands } = news;
  const place = stands.findIndex(({ number }) => number > reader.told);
  const stand = stands[place];
  if (!stand) return undefined;
  const feeds = reader.feeds(collection);
  let kind: number | string | undefined;
  for (const feed of feeds)
    if (concerns(news, feed)) kind = kind === undefined ? feed.number : `${kind},${feed.number}`;
  if (kind === undefined) return undefined;
  let packet = stand.packets.get(kind);
  if (!packet && !stand.packets.has(kind)) {
    const since = stands.slice(place);
    const had = (feed: Feed): Document | undefined => {
      const first = since.find(({ before }) => before.has(feed));
      return first ? first.before.get(feed) : feed.documents.get(id);
    };
    packet = toPacket(
      collection,
      id,
      unite(feeds, had),
      unite(feeds, (feed) => feed.documents.get(id)),
    );
    stand.packets.set(kind, packet);
  }
  return packet;
}

/** Whether a feed has the document, or had it. */
function concerns({ id, stands, concerned }: News, feed: Feed): boolean {
  let answer = concerned.get(feed);
  if (answer === undefined) {
    answer = feed.documents.has(id) || stands.some(({ before }) => before.has(feed));
    concerned.set(feed, answer);
  }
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
