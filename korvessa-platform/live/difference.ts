import type { Observer } from "korvessa-platform/collection/table";
import type { Document } from "korvessa-platform/documents/types";

/** Which entries may stay where they are, when those that are out of order are moved one by one. */
function staying(places: readonly (number | undefined)[], step: 1 | -1): Set<number> {
  const stay = new Set<number>();
  let last = step === 1 ? -1 : Infinity;
  for (let index = step === 1 ? 0 : places.length - 1; index in places; index += step) {
    const place = places[index];
    if (place === undefined || (place - last) * step < 0) continue;
    stay.add(index);
    last = place;
  }
  return stay;
}

/** Tells an observer who knows the one list, document by document, how it becomes the other. */
export function tellDifference(
  before: readonly Document[],
  after: readonly Document[],
  observer: Required<Observer>,
): void {
  const places = new Map(before.map((document, place) => [document._id, place]));
  const ids = new Set(after.map((document) => document._id));
  for (const document of before) if (!ids.has(document._id)) observer.removed(document);

  const order = after.map((document) => places.get(document._id));
  // One document that moved up is seen from the one end, one that moved down from the other.
  const forwards = staying(order, 1);
  const backwards = staying(order, -1);
  const stay = forwards.size > backwards.size ? forwards : backwards;

  let next: string | null = null;
  for (const [index, document] of [...after.entries()].reverse()) {
    const previous = before[order[index] ?? -1];
    if (!previous) observer.added(document, next);
    else {
      if (previous !== document) observer.changed(document, previous);
      if (!stay.has(index)) observer.moved(document, next);
    }
    next = document._id;
  }
}
