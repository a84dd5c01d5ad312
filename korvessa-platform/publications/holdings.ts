import { Holders } from "korvessa-platform/live/holders";
import type { Feed } from "korvessa-platform/publications/feed";

const byCollection = new Map<string, Holders<Feed>>();

/** Which feeds have the documents of a collection now. */
export function holdersIn(collection: string): Holders<Feed> {
  let holders = byCollection.get(collection);
  if (!holders) byCollection.set(collection, (holders = new Holders()));
  return holders;
}
