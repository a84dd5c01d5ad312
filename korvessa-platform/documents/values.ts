import { isFields } from "korvessa-platform/ejson";

export { equals as equalValues } from "korvessa-platform/ejson";

/**
 * Values of different kinds sort by kind, in this order. Only values of one kind are greater or less than another.
 * "nothing" is absent or null, "invalid" a number that is none or a date without a time.
 */
const KINDS = [
  "nothing",
  "invalid",
  "number",
  "text",
  "fields",
  "list",
  "bytes",
  "boolean",
  "date",
  "pattern",
] as const;
export type Kind = (typeof KINDS)[number];

export function kindOf(value: unknown): Kind {
  switch (typeof value) {
    case "number":
      return Number.isNaN(value) ? "invalid" : "number";
    case "string":
      return "text";
    case "boolean":
      return "boolean";
    default:
      if (value === undefined || value === null) return "nothing";
      if (Array.isArray(value)) return "list";
      if (value instanceof Date) return Number.isNaN(value.getTime()) ? "invalid" : "date";
      if (value instanceof Uint8Array) return "bytes";
      return value instanceof RegExp ? "pattern" : "fields";
  }
}

const order = (one: number | string, other: number | string): number =>
  one < other ? -1 : one > other ? 1 : 0;

function compareLists(one: ArrayLike<unknown>, other: ArrayLike<unknown>): number {
  const length = Math.min(one.length, other.length);
  for (let index = 0; index < length; index++) {
    const result = compareValues(one[index], other[index]);
    if (result !== 0) return result;
  }
  return one.length - other.length;
}

/**
 * Negative, zero or positive: the order of any two stored values. Texts compare by their UTF-16 units, so a range
 * of texts means the same everywhere; people's lists sort by `sortKey` instead.
 */
export function compareValues(one: unknown, other: unknown): number {
  const kind = kindOf(one);
  const otherKind = kindOf(other);
  if (kind !== otherKind) return KINDS.indexOf(kind) - KINDS.indexOf(otherKind);
  if (typeof one === "string" && typeof other === "string") return order(one, other);
  if (typeof one === "number" && typeof other === "number") return order(one, other);
  if (one instanceof Date && other instanceof Date) return order(one.getTime(), other.getTime());
  if (Array.isArray(one) && Array.isArray(other)) return compareLists(one, other);
  if (one instanceof Uint8Array && other instanceof Uint8Array) return compareLists(one, other);
  if (isFields(one) && isFields(other)) return compareFields(one, other);
  return kind === "nothing" || kind === "invalid" ? 0 : order(String(one), String(other));
}

/** Field by field in the order of their names, as the order in which they were written does not count. */
function compareFields(one: object, other: object): number {
  const sorted = (fields: object): unknown[] =>
    Object.entries(fields)
      .filter(([, value]) => value !== undefined)
      .toSorted(([a], [b]) => order(a, b));
  return compareLists(sorted(one), sorted(other));
}
