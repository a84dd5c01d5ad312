const numbers = new WeakMap<object, number>();
let last = 0;

/** Functions have no content to compare; each is equal to itself only. */
function numberOf(value: object): number {
  const known = numbers.get(value);
  if (known !== undefined) return known;
  numbers.set(value, ++last);
  return last;
}

/**
 * A text that two values share when their content is equal, whichever objects hold it. Members count in any
 * order, except in a sort, where the order is the content.
 */
export function contentKey(value: unknown, above: readonly object[] = [], isSort = false): string {
  if (typeof value === "string") return JSON.stringify(value);
  if (typeof value === "function") return `f${numberOf(value)}`;
  if (typeof value !== "object" || value === null) return String(value);
  if (value instanceof Date) return `d${value.getTime()}`;
  if (value instanceof RegExp) return `r${String(value)}`;
  const circle = above.indexOf(value);
  if (circle >= 0) return `^${circle}`;
  const within = [...above, value];
  const keyOf = (member: unknown) => contentKey(member, within, isSort);
  if (Array.isArray(value)) return `[${value.map(keyOf).join()}]`;
  if (ArrayBuffer.isView(value))
    return `b[${new Uint8Array(value.buffer, value.byteOffset, value.byteLength).join()}]`;
  if (value instanceof Map) return `m[${Array.from(value, keyOf).join()}]`;
  if (value instanceof Set) return `s[${Array.from(value, keyOf).join()}]`;
  if ("toJSON" in value && typeof value.toJSON === "function") {
    // The same instant reads differently in another time zone.
    const offset =
      "utcOffset" in value && typeof value.utcOffset === "function" ? keyOf(value.utcOffset()) : "";
    return `j${offset}${keyOf(value.toJSON())}`;
  }
  const members = Object.entries(value);
  if (!isSort) members.sort(([a], [b]) => (a < b ? -1 : 1));
  const texts = members.map(
    ([name, member]) => `${JSON.stringify(name)}:${contentKey(member, within, isSort || name === "sort")}`,
  );
  return `{${texts.join()}}`;
}
