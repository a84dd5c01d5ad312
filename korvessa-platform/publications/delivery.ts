import type { Document } from "korvessa-platform/documents/types";
import { Bundle } from "korvessa-platform/protocol/packet";
import type { Frames, Packet } from "korvessa-platform/protocol/packet";
import { toPacket, unite } from "korvessa-platform/publications/document-packet";
import type { Feed } from "korvessa-platform/publications/feed";
import { holdersIn } from "korvessa-platform/publications/holdings";
import type { Reader } from "korvessa-platform/publications/reader";
import { MANY, Rounds } from "korvessa-platform/publications/rounds";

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
export type News = {
  readonly collection: string;
  readonly id: string;
  /** Oldest first. There are several when some readers were told before all others were. */
  stands: Stand[];
};

/** By collection and id. */
const waiting = new Map<string, Map<string, News>>();
let count = 0;

/** The last change that some reader has heard of. */
let toldAhead = 0;

/** The feeds that many read, with the news of documents that they have or had. */
const crowds = new Map<Feed, Set<News>>();

/** What a reader gets who has heard of the changes up to a number, by the feeds of `crowds` that they read. */
const ready = new Map<number, Fork>();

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
    news = { collection, id, stands: [] };
    documents.set(id, news);
    rounds.announce(news);
  }
  let last = news.stands.at(-1);
  if (!last || last.number <= toldAhead) {
    last = { number: ++count, before: new Map(), packets: new Map() };
    news.stands.push(last);
  }
  if (!last.before.has(feed)) last.before.set(feed, previous);
  // What was made ready brings the document as it has been until now.
  for (const { packets } of news.stands) packets.clear();
  ready.clear();
  concern(feed, news);
}

/**
 * What many read is the same for all of them, except for those who have the document also from feeds that few read:
 * these readers are remembered one by one.
 */
function concern(feed: Feed, news: News): void {
  const isForMany = feed.readers.size >= MANY;
  const concerned = isForMany ? new Set([feed, ...holdersIn(feed.collection).of(news.id)]) : [feed];
  for (const each of concerned) {
    if (each.readers.size < MANY) {
      for (const reader of each.readers) if (!isForMany || feed.readers.has(reader)) reader.expect(news);
      continue;
    }
    const present = crowds.get(each);
    if (present) present.add(news);
    else crowds.set(each, new Set([news]));
  }
}

/** The feeds that have changed a document. */
const feedsOf = ({ stands }: News): ReadonlySet<Feed> =>
  new Set(stands.flatMap(({ before }) => [...before.keys()]));

const rounds = new Rounds<News>({
  feedsOf,
  lastChange: () => count,
  tell(reader) {
    for (const frames of takeNews(reader)) reader.way.say(frames);
  },
  told: forget,
});

/** Everybody has heard of the changes up to a number. What has changed since is told in another round. */
function forget(news: News, until: number): void {
  const { collection, id } = news;
  news.stands = news.stands.filter(({ number }) => number > until);
  if (news.stands.length > 0) {
    rounds.announce(news);
    return;
  }
  waiting.get(collection)?.delete(id);
  for (const [feed, ofFeed] of crowds) {
    ofFeed.delete(news);
    if (ofFeed.size === 0) crowds.delete(feed);
  }
  ready.clear();
}

/** Tells one reader all that waits for them, now: an answer to them must not overtake it. */
export function catchUp(reader: Reader): void {
  for (const frames of takeNews(reader)) reader.way.send(frames);
}

const NOTHING: readonly Frames[] = [];

/** All that a reader has not heard of yet. From now on they have. */
function takeNews(reader: Reader): readonly Frames[] {
  if (reader.told === count) return NOTHING;
  const frames = reader.news ? putTogether(reader) : newsForMany(reader);
  reader.news = undefined;
  reader.told = toldAhead = count;
  return frames;
}

/** Readers part by whether they read a feed. Those who read the same ones get the same. */
class Fork {
  #yes: Fork | undefined;
  #no: Fork | undefined;
  frames: readonly Frames[] | undefined;

  to(isReading: boolean): Fork {
    return isReading ? (this.#yes ??= new Fork()) : (this.#no ??= new Fork());
  }
}

/** What a reader gets who has nothing from other feeds to go with it. */
function newsForMany(reader: Reader): readonly Frames[] {
  let fork = ready.get(reader.told);
  if (!fork) ready.set(reader.told, (fork = new Fork()));
  for (const { readers } of crowds.keys()) fork = fork.to(readers.has(reader));
  return (fork.frames ??= putTogether(reader));
}

function putTogether(reader: Reader): readonly Frames[] {
  const all = new Set(reader.news);
  for (const [feed, news] of crowds) if (feed.readers.has(reader)) for (const each of news) all.add(each);
  const packets = [...all].flatMap((news) => packetFor(reader, news) ?? []);
  const frames: Frames[] = [];
  for (let place = 0; place < packets.length; place += LONGEST_BUNDLE) {
    const [first, ...others] = packets.slice(place, place + LONGEST_BUNDLE);
    if (first) frames.push(others.length > 0 ? new Bundle([first, ...others]) : first);
  }
  return frames;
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
const concerns = ({ id, stands }: News, feed: Feed): boolean =>
  feed.documents.has(id) || stands.some(({ before }) => before.has(feed));
