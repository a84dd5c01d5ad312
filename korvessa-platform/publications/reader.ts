import type { Frames } from "korvessa-platform/protocol/packet";
import { catchUp, type News } from "korvessa-platform/publications/delivery";
import type { Feed } from "korvessa-platform/publications/feed";
import { transition } from "korvessa-platform/publications/transition";

const NONE: readonly Feed[] = [];

/** The way out to a client. */
export type Way = Readonly<{
  /** Sends soon, together with what follows. */
  send(frames: Frames): void;
  /** Sends at once. */
  say(frames: Frames): void;
}>;

/**
 * What one connection holds: references to feeds, never copies of documents. It gets each document once, with
 * the fields of all its feeds together, and loses it with the last of them.
 */
export class Reader {
  /** By collection. A feed that two subscriptions bring stands there twice. */
  readonly #feeds = new Map<string, readonly Feed[]>();

  /** The number of the last change that they have heard of, if it concerned them. */
  told = 0;

  /** What waits for this connection beside the news for many. */
  news: Set<News> | undefined;

  constructor(readonly way: Way) {}

  feeds(collection: string): readonly Feed[] {
    return this.#feeds.get(collection) ?? NONE;
  }

  /** Remembers that a document has changed which the connection has from a feed that few others read. */
  expect(news: News): void {
    this.news ??= new Set();
    this.news.add(news);
  }

  /** How many documents are kept for this connection alone. */
  get ownDocuments(): number {
    const own = new Set<Feed>();
    for (const feeds of this.#feeds.values())
      for (const feed of feeds) if (feed.readers.size === 1) own.add(feed);
    let documents = 0;
    for (const feed of own) documents += feed.documents.size;
    return documents;
  }

  /** Puts feeds in the place of others and sends only the difference. */
  replace(leaving: readonly Feed[], entering: readonly Feed[]): void {
    // News that still waits is told by what the reader has had until now.
    catchUp(this);
    for (const collection of new Set([...leaving, ...entering].map((feed) => feed.collection))) {
      const isHere = (feed: Feed) => feed.collection === collection;
      this.#replaceIn(collection, leaving.filter(isHere), entering.filter(isHere));
    }
  }

  /** Lets go of everything without a word. */
  close(): void {
    const all = new Set([...this.#feeds.values()].flat());
    this.#feeds.clear();
    for (const feed of all) feed.leave(this);
  }

  #replaceIn(collection: string, leaving: readonly Feed[], entering: readonly Feed[]): void {
    const before = this.feeds(collection);
    const after = [...before];
    for (const feed of leaving) after.splice(after.indexOf(feed), 1);
    after.push(...entering);
    if (after.length > 0) this.#feeds.set(collection, after);
    else this.#feeds.delete(collection);

    const news = transition(collection, before, after);
    if (news) this.way.send(news);
    const gone = before.filter((feed) => !after.includes(feed));
    const fresh = after.filter((feed) => !before.includes(feed));
    for (const feed of fresh) feed.readers.add(this);
    for (const feed of new Set(gone)) feed.leave(this);
  }
}
