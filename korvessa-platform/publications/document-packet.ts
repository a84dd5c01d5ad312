import type { Document } from "korvessa-platform/documents/types";
import { equals, isFields } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { Packet } from "korvessa-platform/protocol/packet";
import type { Feed } from "korvessa-platform/publications/feed";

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

/** The message that brings a reader from what they have of a document to what they shall have, if there is a difference. */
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
