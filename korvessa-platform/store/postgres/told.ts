import type { OwnChange } from "korvessa-platform/store/changes";
import { NEW } from "korvessa-platform/store/postgres/drafts";
import { nameOf } from "korvessa-platform/store/postgres/query-cache";

/** A document's place in the order of insertion, and its text. */
type Told = readonly [place: number, text: string];

/** In characters, for one document and for those of one transaction. Whoever wants more reads it. */
const LONGEST = 4000;
const MOST = 20_000;

/**
 * The changed documents as a note of changes brings them along: so who remembers one need not read it again. Nobody
 * remembers new ones yet.
 */
export function writeTold(changes: readonly OwnChange[]): string | null {
  const last = new Map(changes.map((change) => [nameOf(change.collection, change.id), change]));
  const told: (readonly [question: string, Told])[] = [];
  let length = 0;
  for (const [question, { storedBefore, storedAfter }] of last) {
    if (!storedBefore || storedAfter?.number === undefined || storedAfter.number >= NEW) continue;
    const { number, text } = storedAfter;
    if (text.length > LONGEST || length + text.length > MOST) continue;
    length += text.length;
    told.push([question, [number, text]]);
  }
  return told.length > 0 ? JSON.stringify(told) : null;
}

/** Those documents, by the question for each. */
export function readTold(text: unknown): ReadonlyMap<string, Told> {
  return new Map(typeof text === "string" ? JSON.parse(text) : []);
}
