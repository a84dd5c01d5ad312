/*
 * Keeps a feed equal to what `derive` returns. A computation runs it again when something it has
 * read changes, and puts the new answer into the feed; documents missing from it leave.
 */
import { Feed, feedKey } from "korvessa-platform/publications/feed";
import type { Derived } from "korvessa-platform/publications/publish";
import { Computation, nonreactive } from "korvessa-platform/reactivity/computation";
import { runInTurn } from "korvessa-platform/turns";

const feeds = new Map<string, Feed>();

/** The feed of documents that are worked out from stored ones: the same one for equal questions. */
export function openDerivedFeed({ collectionName, question, derive }: Derived): Feed {
  const key = feedKey([collectionName, question]);
  const present = feeds.get(key);
  if (present) return present;
  const close = (): void => {
    feeds.delete(key);
    computation.stop();
  };
  // The feed has to exist before the computation, whose run writes into it; the two callbacks
  // reach for `computation` only when they are called.
  const feed = new Feed(collectionName, undefined, close, () => computation.rerun());
  const follow = (): void => {
    const derived = new Map(derive().map((document) => [document._id, document]));
    for (const id of [...feed.documents.keys()]) if (!derived.has(id)) feed.put(id, undefined);
    for (const [id, document] of derived) feed.put(id, document);
  };
  const computation = nonreactive(() => new Computation(follow, { schedule: runInTurn }));
  feeds.set(key, feed);
  return feed;
}
