import { Path, valueAt } from "korvessa-platform/documents/path";
import type { SortDirection, SortFields } from "korvessa-platform/documents/types";
import { compareValues } from "korvessa-platform/documents/values";
import type { Fields } from "korvessa-platform/ejson";

export type Comparison = (one: Fields, other: Fields) => number;

/** Texts come back in many comparisons of one sort, and folding one costs more than finding it again. */
const keys = new Map<string, string>();
const KEPT_KEYS = 20_000;

/**
 * Characters beyond the basic plane, written so that JavaScript (by UTF-16 units) and a database (by code points)
 * order them alike.
 */
const inCodePointOrder = (text: string): string =>
  text.replace(
    /[\u{10000}-\u{10ffff}]/gu,
    (character) => `\uffff${character.codePointAt(0)?.toString(16).padStart(6, "0")}`,
  );

function makeKey(text: string): string {
  const isPlain = /^[\u0020-\u007e]*$/.test(text);
  if (isPlain) return `${text.toLowerCase()}\u0001${text}`;
  const folded = text
    .normalize("NFKD")
    .replace(/\p{Mn}/gu, "")
    .toLowerCase();
  return inCodePointOrder(`${folded}\u0001${text}`).replace(/[\ud800-\udfff]/g, "\ufffd");
}

/**
 * The key by which a text sorts, on both sides: case and accents count only between texts that are otherwise
 * equal. Two keys compare the same way in JavaScript and in the store.
 */
export function sortKey(text: string): string {
  let key = keys.get(text);
  if (key === undefined) {
    if (keys.size >= KEPT_KEYS) keys.clear();
    key = makeKey(text);
    keys.set(text, key);
  }
  return key;
}

/** The order of two fields in people's lists. */
function compareForSort(one: unknown, other: unknown): number {
  if (one === other) return 0;
  if (typeof one === "string" && typeof other === "string") {
    const [first, second] = [sortKey(one), sortKey(other)];
    return first < second ? -1 : first > second ? 1 : 0;
  }
  return compareValues(one, other);
}

/** A list sorts by its first element in the wished order, an empty one like an absent value. */
function sortedValue(document: Fields, path: Path, direction: SortDirection): unknown {
  const single = valueAt(document, path);
  if (single !== undefined && !Array.isArray(single)) return single;
  const candidates: unknown[] = [];
  path.some(document, (value) => {
    if (Array.isArray(value)) candidates.push(...value);
    else candidates.push(value);
    return false;
  });
  return candidates.length < 2
    ? candidates[0]
    : candidates.reduce((first, value) => (compareForSort(value, first) * direction < 0 ? value : first));
}

/** The fields of a sort as pairs, in the order in which they count. */
export function sortPairs(sort: SortFields): readonly (readonly [string, SortDirection])[] {
  const pairs = isPairs(sort) ? sort : Object.entries(sort);
  for (const [field, direction] of pairs)
    if (direction !== 1 && direction !== -1)
      throw new TypeError(`The sort direction of "${field}" must be 1 or -1, not ${String(direction)}`);
  return pairs;
}

const isPairs = (sort: SortFields): sort is readonly (readonly [string, SortDirection])[] =>
  Array.isArray(sort);

export function compileSort(sort: SortFields): Comparison {
  const fields = sortPairs(sort).map(([field, direction]) => ({ path: new Path(field), direction }));
  return (one, other) => {
    for (const { path, direction } of fields) {
      const result = compareForSort(sortedValue(one, path, direction), sortedValue(other, path, direction));
      if (result !== 0) return result * direction;
    }
    return 0;
  };
}
