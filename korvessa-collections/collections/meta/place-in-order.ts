import type { Document } from "korvessa-platform/documents/types";
import { compileSort } from "korvessa-platform/documents/sort";
import { isFields } from "korvessa-platform/ejson";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { memberOf } from "korvessa-utilities/common/operation";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import { set } from "korvessa-vendor/lodash";

/** Comes after all texts that begin alike. */
const LAST = "\uffff";

/** The entries of a range that describe what lies before those of the given one. */
export const rangeBefore = (range: readonly unknown[]): readonly unknown[] =>
  range.filter(isFields).map(({ field, gt, gte, lt, lte }) => ({ field, lt: gt ?? gte, gt: lt ?? lte }));

/**
 * How many records of a list come before a text, when the terms sort the list by the field that their range names:
 * a range compares texts by their characters, while lists put "de Boer" and "Émile" where people look for them. Nothing
 * where the range is none of texts.
 */
export function placeInOrder(
  terms: Terms,
  {
    findFirst,
    count,
  }: Readonly<{ findFirst: (terms: Terms) => Document | undefined; count: (terms: Terms) => number }>,
): number | undefined {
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
  const isBefore = (place: number): boolean => {
    const record = findFirst({ ...list, skip: place, limit: 1 });
    return record !== undefined && compare(record, wanted) < 0;
  };
  return nonreactive(() => {
    let [start, end] = [0, count(list)];
    while (start < end) {
      const middle = Math.floor((start + end) / 2);
      if (isBefore(middle)) start = middle + 1;
      else end = middle;
    }
    return start;
  });
}
