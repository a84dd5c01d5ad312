import type { Document } from "korvessa-platform/documents/types";
import { compileSort } from "korvessa-platform/documents/sort";
import { isFields } from "korvessa-platform/ejson";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import { get, set } from "korvessa-vendor/lodash";

/** Comes after all texts that begin alike. */
const LAST = "\uffff";

/** So many records are sooner read at once than looked for in halves. */
const FEW = 500;

/** The entries of a range that describe what lies before those of the given one. */
const rangeBefore = (range: readonly unknown[]): readonly unknown[] =>
  range.filter(isFields).map(({ field, gt, gte, lt, lte }) => ({ field, lt: gt ?? gte, gt: lt ?? lte }));

/** Whether a range has one bound, so that it holds all that does not lie before it. */
export const isOpen = (range: unknown): boolean =>
  Array.isArray(range) && range.length === 1 && isFields(range[0]) && Object.keys(range[0]).length === 2;

/** What is still on is left behind once more have ended that began later. A day has two coffee breaks and lunch. */
const BESIDE = 3;

type Read = Readonly<{ find: (terms: Terms) => readonly Document[]; count: (terms: Terms) => number }>;

/**
 * How many records of a list come before a text, when the terms sort the list by the field that their range names:
 * a range compares texts by their characters, while lists put "de Boer" and "Émile" where people look for them. Nothing
 * where the range is none of texts.
 */
function placeInOrder(terms: Terms, { find, count }: Read): number | undefined {
  const { findWithinRange: range, sortBy } = terms;
  const [entry] = Array.isArray(range) ? range : [];
  const [sort] = Array.isArray(sortBy) ? sortBy : [];
  const field = memberOf(entry, "field");
  const order = memberOf(sort, "order") === -1 ? -1 : 1;
  const bound = memberOf(entry, order === 1 ? "gte" : "lte");
  if (typeof bound !== "string" || typeof field !== "string" || memberOf(sort, "field") !== field)
    return undefined;

  const compare = compileSort({ [field]: order });
  const wanted = set({}, field, order === 1 ? bound : bound + LAST);
  const { findWithinRange: _range, ...list } = terms;
  const isBefore = (record: Document): boolean => compare(record, wanted) < 0;
  return nonreactive(() => {
    const total = count(list);
    // A record is found the sooner, the fewer there are between it and where the list is read from.
    const read = (from: number, to: number): readonly Document[] =>
      from < total / 2
        ? find({ ...list, skip: from, limit: to - from })
        : find({ ...list, sortBy: [{ field, order: -order }], skip: total - to, limit: to - from });
    let [start, end] = [0, total];
    while (end - start > FEW) {
      const middle = Math.floor((start + end) / 2);
      if (read(middle, middle + 1).some(isBefore)) start = middle + 1;
      else end = middle;
    }
    return start === end ? start : start + read(start, end).filter(isBefore).length;
  });
}

/**
 * Narrows the range of a list that is sorted by time: an exhibition beside which many talks have ended is no place to
 * begin at, and courses of a whole day are, as long as only breaks have ended beside them.
 */
function besideWhatIsOver(range: readonly unknown[], sorted: string, terms: Terms, { find }: Read) {
  const ended = { ...terms, findWithinRange: rangeBefore(range), sortBy: [{ field: sorted, order: -1 }] };
  const begun = get(find({ ...ended, skip: BESIDE, limit: 1 })[0], sorted);
  return begun instanceof Date ? [...range, { field: sorted, gte: begun }] : range;
}

/** How many records of a list come before the first one within the range that its terms name. */
export function countBefore(terms: Terms, read: Read): number {
  const { findWithinRange: range, ...list } = terms;
  if (!Array.isArray(range)) return 0;
  const { count, find } = read;
  const [sort] = Array.isArray(terms["sortBy"]) ? terms["sortBy"] : [];
  const sorted = textOf(sort, "field");
  const isAscending = memberOf(sort, "order") !== -1;
  if (sorted !== undefined && sorted !== memberOf(range[0], "field")) {
    const near = besideWhatIsOver(range, sorted, list, read);
    const firstIn = (wanted: readonly unknown[]) =>
      find({ ...terms, findWithinRange: wanted, skip: 0, limit: 1 })[0];
    // On the last day an exhibition may be all that is left.
    const first = firstIn(near) ?? firstIn(range);
    const value = get(first, sorted);
    if (value == null) return first ? 0 : count(list);
    const findWithinRange = [{ field: sorted, [isAscending ? "gte" : "lte"]: value }];
    return countBefore({ ...list, findWithinRange }, read);
  }
  const place = placeInOrder(terms, read);
  if (place !== undefined) return place;
  // What has no value in the field, as a poster without a time, comes first.
  return isOpen(range) && isAscending
    ? count(list) - count(terms)
    : count({ ...terms, findWithinRange: rangeBefore(range) });
}
