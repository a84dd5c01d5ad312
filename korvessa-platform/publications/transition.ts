import type { Document } from "korvessa-platform/documents/types";
import { Bundle } from "korvessa-platform/protocol/packet";
import type { Frames, Packet } from "korvessa-platform/protocol/packet";
import { toPacket, unite } from "korvessa-platform/publications/document-packet";
import type { Feed } from "korvessa-platform/publications/feed";

/** How long the messages of one step wait for the next reader who takes it, in milliseconds. */
const KEPT_FOR = 10_000;

let recent = new Map<string, Frames | undefined>();

/** Two steps with the same key need the same messages: a feed's version changes with its documents. */
const keyOf = (feeds: readonly Feed[]): string =>
  feeds.map(({ number, version }) => `${number}.${version}`).join();

/** A reader's own few documents are seldom among those that come or go. More are not looked at one by one. */
const FEW = 8;

/** Whether a feed that stays may have a say in what a reader gets of the documents in the others. */
const concerns = (feed: Feed, others: readonly Feed[]): boolean =>
  feed.documents.size > FEW ||
  [...feed.documents.keys()].some((id) => others.some(({ documents }) => documents.has(id)));

/**
 * The messages that bring a reader from what some feeds gave them to what others give. Many take the same step at
 * once: all clients after a restart, all readers of a list when a minute is over. It is worked out once.
 */
export function transition(
  collection: string,
  before: readonly Feed[],
  after: readonly Feed[],
): Frames | undefined {
  const others = [
    ...before.filter((feed) => !after.includes(feed)),
    ...after.filter((feed) => !before.includes(feed)),
  ];
  const isConcerned = (feed: Feed): boolean => others.includes(feed) || concerns(feed, others);
  const [from, to] = [before.filter(isConcerned), after.filter(isConcerned)];
  const key = `${keyOf(from)}>${keyOf(to)}`;
  if (recent.has(key)) return recent.get(key);
  if (recent.size === 0) setTimeout(() => (recent = new Map()), KEPT_FOR).unref();
  const packets = workOut(collection, from, to);
  const frames = packets.length > 1 ? new Bundle(packets) : packets[0];
  recent.set(key, frames);
  return frames;
}

function workOut(collection: string, from: readonly Feed[], to: readonly Feed[]): Packet[] {
  const ids = new Set<string>();
  for (const feed of from) if (!to.includes(feed)) for (const id of feed.documents.keys()) ids.add(id);
  for (const feed of to) if (!from.includes(feed)) for (const id of feed.documents.keys()) ids.add(id);
  const packets: Packet[] = [];
  for (const id of ids) {
    const documentOf = (feed: Feed): Document | undefined => feed.documents.get(id);
    const packet = toPacket(collection, id, unite(from, documentOf), unite(to, documentOf));
    if (packet) packets.push(packet);
  }
  return packets;
}
