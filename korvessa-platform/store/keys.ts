import { isFields } from "korvessa-platform/ejson";
import { sortKey } from "korvessa-platform/documents/sort";
import type { SqlValue } from "korvessa-platform/store/engine";

/**
 * How values stand in indexed columns: the database orders them as `compareForSort` does. Absent and null are
 * NULL, numbers are numbers, texts are their sort key, and what sorts after texts is a byte array that begins with
 * its kind. Lists, objects, byte arrays and numbers that are none are "odd": they come last, and a column that
 * has ever held one neither sorts nor decides.
 */
const BOOLEAN = 0x70;
const DATE = 0x80;
export const ODD = 0xff;

export const isOdd = (key: SqlValue): boolean => key instanceof Uint8Array && key[0] === ODD;

/** Eight bytes after the kind, in the order of the numbers that they stand for. */
function dateKey(time: number): Uint8Array {
  const key = Buffer.allocUnsafe(9);
  key[0] = DATE;
  // Minus zero is the same time as zero.
  key.writeDoubleBE(time + 0, 1);
  const isNegative = time < 0;
  for (let index = 1; index < 9; index++)
    key[index] = (key[index] ?? 0) ^ (isNegative ? 0xff : index === 1 ? 0x80 : 0);
  return key;
}

const FALSE = Buffer.from([BOOLEAN, 0]);
const TRUE = Buffer.from([BOOLEAN, 1]);

/** The first and the last key of a value's kind, without the last one itself. */
export const BOOLEANS = [Buffer.from([BOOLEAN]), Buffer.from([BOOLEAN + 1])] as const;
export const DATES = [Buffer.from([DATE]), Buffer.from([DATE + 1])] as const;

/** The key of a value as a selector names it; nothing when no column can find it. */
export function keyOf(value: unknown): SqlValue | undefined {
  switch (typeof value) {
    case "string":
      return sortKey(value);
    case "number":
      return Number.isNaN(value) ? undefined : value;
    case "boolean":
      return value ? TRUE : FALSE;
    default:
      if (value === null || value === undefined) return null;
      return value instanceof Date && !Number.isNaN(value.getTime()) ? dateKey(value.getTime()) : undefined;
  }
}

/** Different texts have different keys, unless they hold characters that the keys write in another way. */
export const isFaithful = (value: unknown): boolean =>
  typeof value !== "string" || (!value.includes("\u0001") && !/[\ud800-\uffff]/.test(value));

/** The value of a document's JSON as extended JSON means it, as far as columns know it. */
function meaningOf(json: unknown): unknown {
  if (!isFields(json)) return json;
  if (typeof json["$date"] === "number" && Object.keys(json).length === 1) return new Date(json["$date"]);
  if (json["$InfNaN"] === 1 || json["$InfNaN"] === -1) return json["$InfNaN"] * Infinity;
  return json;
}

const oddKey = (json: unknown): SqlValue =>
  Buffer.concat([Buffer.from([ODD]), Buffer.from(JSON.stringify(json))]);

/** The key of what stands at a path in a document's JSON. Where the path meets a list the answer is odd. */
export function keyAt(json: unknown, names: readonly string[]): SqlValue {
  let value = json;
  for (const name of names) {
    if (Array.isArray(value)) return oddKey(value);
    if (!isFields(value)) return null;
    if ("$escape" in value) return oddKey(value);
    value = Object.hasOwn(value, name) ? value[name] : undefined;
  }
  const key = keyOf(meaningOf(value));
  return key === undefined ? oddKey(value) : key;
}

/**
 * Calls back for every single value that a selector finds at a path, through all lists; for a path with numbers in it
 * also for others.
 */
export function visitAt(
  json: unknown,
  names: readonly string[],
  visit: (value: unknown) => void,
  depth = 0,
): void {
  const name = names[depth];
  if (Array.isArray(json)) {
    // A list within a list is one value, which no selector looks into.
    for (const element of json) if (!Array.isArray(element)) visitAt(element, names, visit, depth);
    if (name !== undefined && /^\d+$/.test(name)) visitAt(json[Number(name)], names, visit, depth + 1);
  } else if (name === undefined) visit(meaningOf(json));
  else if (isFields(json)) {
    if (isFields(json["$escape"])) visitAt(json["$escape"], names, visit, depth);
    else if (Object.hasOwn(json, name)) visitAt(json[name], names, visit, depth + 1);
  }
}
