import { setTimeout as wait } from "node:timers/promises";
import type { AtomicOptions } from "korvessa-platform/collection/table";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type { DocumentStore } from "korvessa-platform/store/document-store";
import { areCallsComing, othersTurn } from "korvessa-platform/turns";

/** The milliseconds for which large work keeps all others waiting at a stretch, the news of its writes included. */
const BATCH = 1;
/** The milliseconds for which another process that waits to write finds the database free. */
const GAP = 2;
/** The milliseconds for which people who are calling find this process free. */
const ROOM_FOR_CALLS = 3;

/** What is done for an item has no effect but its writes: servers that share a database may do it once more. */
const REPEATABLE: AtomicOptions = { mayRepeat: true };

export type BatchOptions = Readonly<{
  /** A name under which the work's progress is stored with its writes: after a stop it goes on from there. */
  mark?: string;
  /** How many milliseconds to work at a stretch, for a process that has no clients: only writers wait for it. */
  length?: number;
}>;

/** Takes a step from a position. Answers the next position, or nothing at the end. */
type Step = (position: number) => number | undefined;

/** Gets steps ready from a position on, until a time. Answers the first position that is not ready. */
type Prepare = (position: number, end: number) => number;

async function run(
  store: DocumentStore,
  step: Step,
  { mark, length: longest = BATCH }: BatchOptions,
  prepare: Prepare = () => Infinity,
): Promise<void> {
  let position: number | undefined = (mark && store.mark(mark)) || 0;
  let length = longest;
  while (position !== undefined) {
    const start: number = position;
    const ready = prepare(start, performance.now() + length);
    const begin = performance.now();
    position = store.atomic(() => {
      const end = begin + length;
      // However slow the database is, each transaction takes the work further.
      let next = step(start);
      while (next !== undefined && next < ready && performance.now() < end) next = step(next);
      if (mark) store.setMark(mark, next);
      return next;
    }, REPEATABLE);
    // Live queries take the changes after the transaction. The more there are, the less is written at once.
    const most = areCallsComing() ? longest / 2 : longest;
    length = Math.min(most, (length * most) / (performance.now() - begin));
    await othersTurn();
    if (store.othersWait) await wait(GAP);
    else if (areCallsComing()) await wait(ROOM_FOR_CALLS);
  }
}

type ListOptions<Item> = BatchOptions &
  Readonly<{
    /** What can be done for an item before its transaction, while others may write: reading and comparing. */
    prepare?: (item: Item, index: number) => void;
  }>;

/**
 * Works through a list in transactions of about a millisecond, between which others get their turn. The work has no effect
 * but what it writes, since it may have to begin anew. With a mark the list must be the same when the work goes on.
 */
export function inBatches<Item>(
  store: DocumentStore,
  items: readonly Item[],
  work: (item: Item, index: number) => void,
  { prepare, ...options }: ListOptions<Item> = {},
): Promise<void> {
  let ready = 0;
  const prepareFrom = (position: number, end: number): number => {
    ready = Math.max(ready, position);
    do {
      for (const item of items.slice(ready, ready + 1)) prepare?.(item, ready);
      ready++;
    } while (ready < items.length && performance.now() < end);
    return ready;
  };
  return run(
    store,
    (position) => {
      for (const item of items.slice(position, position + 1)) work(item, position);
      return position + 1 < items.length ? position + 1 : undefined;
    },
    options,
    prepare && prepareFrom,
  );
}

/** The same for all stored documents that match, in the order of their insertion. */
export function eachInBatches(
  store: DocumentStore,
  collection: string,
  selector: Selector,
  work: (document: Document) => void,
  options: BatchOptions = {},
): Promise<void> {
  const table = store.open(collection);
  return run(
    store,
    (position) => {
      const next = table.next(selector, position);
      if (next?.isMatching) work(next.document);
      return next?.number;
    },
    options,
  );
}
