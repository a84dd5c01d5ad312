import { Cursor } from "korvessa-platform/collection/cursor";
import type { Fields } from "korvessa-platform/ejson";
import type { Caller, Connection } from "korvessa-platform/methods/invocation";
import { Channel } from "korvessa-platform/publications/channel";
import { openDerivedFeed } from "korvessa-platform/publications/derived-feed";
import { Feed, openFeed } from "korvessa-platform/publications/feed";
import { openFollowingFeed } from "korvessa-platform/publications/following-feed";
import type { Published, PublishedPart } from "korvessa-platform/publications/publish";
import { runAll } from "korvessa-platform/run-all";

/** Whoever keeps a subscription hears of it. */
export type Keeper = Readonly<{
  entered(subscription: Subscription, feed: Feed): void;
  ready(subscription: Subscription): void;
  stopped(error?: unknown): void;
  event(event: unknown): void;
}>;

function toParts(published: Exclude<Published, void>): readonly PublishedPart[] {
  if (!published) return [];
  return "length" in published ? published : [published];
}

/** What a publication's body sees as `this`, anew for each run. */
export class Subscription implements Caller {
  userId: string | null;
  readonly connection: Connection | null;
  readonly realm: string | undefined;
  readonly feeds: Feed[] = [];
  isReady = false;
  isOver = false;
  readonly #keeper: Keeper;
  /** The documents that the body itself has added, by collection. */
  #own: Map<string, Feed> | undefined;
  #cleanups: (() => void)[] | undefined;

  constructor({ userId, connection, realm }: Caller, keeper: Keeper) {
    this.userId = userId;
    this.connection = connection;
    this.realm = realm;
    this.#keeper = keeper;
  }

  added(collection: string, id: string, fields: Fields): void {
    if (!this.isOver) this.#ownFeed(collection).put(id, { ...fields, _id: id });
  }

  /** A field that is present but undefined is removed. */
  changed(collection: string, id: string, fields: Fields): void {
    if (this.isOver) return;
    const document = this.#own?.get(collection)?.documents.get(id);
    if (!document) throw new Error(`This subscription has not added "${id}" to ${collection}`);
    this.added(collection, id, { ...document, ...fields });
  }

  removed(collection: string, id: string): void {
    if (!this.isOver) this.#ownFeed(collection).put(id, undefined);
  }

  /** Says that everything the subscriber gets at first has been added. */
  ready(): void {
    if (this.isReady || this.isOver) return;
    this.isReady = true;
    this.#keeper.ready(this);
  }

  /** Ends the subscription; its documents leave the subscriber. */
  stop(): void {
    if (!this.isOver) this.#keeper.stopped();
  }

  /** Ends the subscription with an error that the subscriber gets. */
  error(error: unknown): void {
    if (!this.isOver) this.#keeper.stopped(error);
  }

  /** Runs when the subscription ends, or when what a later run of the body brings takes the place of this one's. */
  onStop(callback: () => void): void {
    if (this.isOver) callback();
    else (this.#cleanups ??= []).push(callback);
  }

  /** Subscriptions never keep others waiting. */
  unblock(): void {}

  /** Takes what the body has returned. */
  publish(published: Published): void {
    if (this.isOver || published === undefined) return;
    for (const part of toParts(published)) this.#follow(part);
    this.ready();
  }

  end(): void {
    this.isOver = true;
    const cleanups = this.#cleanups ?? [];
    this.#cleanups = undefined;
    runAll(cleanups, "What follows a subscription's end");
  }

  #follow(part: PublishedPart): void {
    if (part instanceof Channel) {
      this.onStop(part.listen((event) => this.#keeper.event(event)));
      return;
    }
    if ("derive" in part) {
      this.#enter(openDerivedFeed(part));
      return;
    }
    if ("values" in part) {
      this.#enter(openFollowingFeed(part));
      return;
    }
    const { cursor, collectionName, fields } = part instanceof Cursor ? { cursor: part } : part;
    const query = fields ? { ...cursor.query, fields } : cursor.query;
    this.#enter(openFeed(cursor.table, query, collectionName ?? cursor.table.name));
  }

  #enter(feed: Feed): void {
    this.feeds.push(feed);
    this.#keeper.entered(this, feed);
  }

  #ownFeed(collection: string): Feed {
    this.#own ??= new Map();
    let feed = this.#own.get(collection);
    if (!feed) {
      this.#own.set(collection, (feed = new Feed(collection)));
      this.#enter(feed);
    }
    return feed;
  }
}
