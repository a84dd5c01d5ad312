/*
 * Keeps a feed filled with the documents that a changing set of values leads to. A computation
 * reads the values again and compares them with the groups at hand: values not covered yet share
 * one new live query, and groups no longer wanted are stopped. A document leaves the feed once no
 * group holds its id.
 */
import type { Document } from "korvessa-platform/documents/types";
import { choiceKey } from "korvessa-platform/live/query-key";
import { Feed, feedKey } from "korvessa-platform/publications/feed";
import type { Followed } from "korvessa-platform/publications/publish";
import { Computation, nonreactive } from "korvessa-platform/reactivity/computation";
import { runInTurn } from "korvessa-platform/turns";

/** Documents that were asked for together. */
type Group = Readonly<{ values: readonly string[]; ids: Set<string>; stop(): void }>;

/** When there are more, one takes their place. */
const MOST_GROUPS = 30;

/** Keeps a feed at the documents that some values lead to. Other values cost what is new among them. */
class Following {
  readonly feed: Feed;
  readonly #computation: Computation;
  #groups: Group[] = [];

  constructor(
    readonly followed: Followed,
    onUnused: () => void,
  ) {
    const close = (): void => {
      onUnused();
      this.#computation.stop();
      for (const group of this.#groups) group.stop();
    };
    const { collectionName, fields } = followed;
    this.feed = new Feed(collectionName, fields, close, () => this.#computation.rerun());
    this.#computation = nonreactive(() => new Computation(() => this.#follow(), { schedule: runInTurn }));
  }

  #follow(): void {
    const wanted = new Set(this.followed.values());
    const isStaying = ({ values }: Group): boolean => values.every((value) => wanted.has(value));
    // A group stays whole or not at all. With groups [a, b] and [c] and a, c and d wanted, the
    // first leaves, and a and d are asked for together. At 30 groups none stays, and one query
    // covers all the wanted values.
    const staying = this.#groups.length < MOST_GROUPS ? this.#groups.filter(isStaying) : [];
    const leaving = this.#groups.filter((group) => !staying.includes(group));
    const known = new Set(staying.flatMap(({ values }) => values));
    const fresh = [...wanted].filter((value) => !known.has(value));
    // Leaving groups must be off the list before `#leave` looks for other holders, or they would
    // hold on to their own documents.
    this.#groups = staying;
    // Opening comes before stopping, so that a document found by both an old and a new group does
    // not leave the feed in between.
    if (fresh.length > 0) this.#open(fresh);
    for (const { ids, stop } of leaving) {
      stop();
      for (const id of ids) this.#leave(id);
    }
  }

  #open(values: readonly string[]): void {
    const { table, query } = this.followed.find(values);
    const ids = new Set<string>();
    const put = (document: Document): void => {
      ids.add(document._id);
      this.feed.put(document._id, document);
    };
    // The query follows whole documents; the feed itself cuts them down to the chosen fields.
    const stop = table.observe(
      { ...query, fields: undefined },
      {
        added: put,
        changed: put,
        removed: ({ _id }) => {
          // The id goes first, since `#leave` would otherwise still find it in this group.
          ids.delete(_id);
          this.#leave(_id);
        },
      },
    );
    this.#groups.push({ values, ids, stop });
  }

  #leave(id: string): void {
    if (!this.#groups.some(({ ids }) => ids.has(id))) this.feed.put(id, undefined);
  }
}

const feeds = new Map<string, Feed>();

/** The feed of documents that are found through others: the same one for equal questions. */
export function openFollowingFeed(followed: Followed): Feed {
  const { collectionName, question, fields } = followed;
  const key = feedKey([collectionName, question, choiceKey(fields)]);
  let feed = feeds.get(key);
  if (!feed) feeds.set(key, (feed = new Following(followed, () => feeds.delete(key)).feed));
  return feed;
}
