/**
 * Documents as JSON that keeps what plain JSON loses: dates, byte arrays and the numbers that are none.
 *
 *     {"$date": milliseconds}   {"$binary": base64}   {"$InfNaN": 1 | -1 | 0}
 *     {"$escape": object}       an object of data that looks like one of these
 *
 * A key named "__proto__" is refused on every way in and out: whoever later copies such an object field by
 * field would give the copy a prototype from outside, and with it fields that nobody has checked.
 */

const SPECIAL_KEYS: ReadonlySet<string> = new Set(["$date", "$binary", "$InfNaN", "$escape"]);

export type Fields = { [field: string]: unknown };

/** True for an object that stands for fields by name, unlike lists, dates, byte arrays and patterns. */
export const isFields = (value: unknown): value is Fields =>
  typeof value === "object" &&
  value !== null &&
  !Array.isArray(value) &&
  !(value instanceof Date) &&
  !(value instanceof Uint8Array) &&
  !(value instanceof RegExp);

export function checkKey(key: string): void {
  if (key === "__proto__") throw new TypeError('A field must not be named "__proto__"');
}

/** Byte arrays become text in pieces, since a call takes only so many arguments. */
const BYTES_AT_ONCE = 0x2000;

function toBase64(bytes: Uint8Array): string {
  let text = "";
  for (let start = 0; start < bytes.length; start += BYTES_AT_ONCE) {
    text += String.fromCharCode(...bytes.subarray(start, start + BYTES_AT_ONCE));
  }
  return btoa(text);
}

const fromBase64 = (text: string): Uint8Array =>
  Uint8Array.from(atob(text), (character) => character.charCodeAt(0));

const infinityOrNaN = (value: number): Fields => ({ $InfNaN: Number.isNaN(value) ? 0 : Math.sign(value) });

function isSpecial(keys: readonly string[]): boolean {
  return keys.length === 1 && keys[0] !== undefined && SPECIAL_KEYS.has(keys[0]);
}

function objectToJson(value: object): unknown {
  if (Array.isArray(value)) return value.map((element) => toJson(element) ?? null);
  if (value instanceof Date) return { $date: Number.isNaN(value.getTime()) ? null : value.getTime() };
  if (value instanceof Uint8Array) return { $binary: toBase64(value) };
  if (value instanceof RegExp || value instanceof Map || value instanceof Set)
    throw new TypeError(`${value.constructor.name} objects can be neither stored nor sent`);
  if ("toJSON" in value && typeof value.toJSON === "function") return toJson(value.toJSON());
  const keys = Object.keys(value);
  const json: Fields = {};
  for (const [key, field] of Object.entries(value)) {
    checkKey(key);
    const converted = toJson(field);
    if (converted !== undefined) json[key] = converted;
  }
  return isSpecial(keys) ? { $escape: json } : json;
}

/** The value in plain JSON types. Absent values and functions fall away, as in all JSON. */
export function toJson(value: unknown): unknown {
  switch (typeof value) {
    case "object":
      return value === null ? null : objectToJson(value);
    case "number":
      return Number.isFinite(value) ? value : infinityOrNaN(value);
    case "string":
    case "boolean":
      return value;
    case "bigint":
      throw new TypeError("Whole numbers of unlimited size can be neither stored nor sent");
    default:
      return undefined;
  }
}

export const stringify = (value: unknown): string => JSON.stringify(toJson(value) ?? null);

/** What the object of a single field stands for, or nothing when it is an object like others. */
function readSpecial(key: string, value: unknown): { meaning: unknown } | undefined {
  if (key === "$date" && typeof value === "number") return { meaning: new Date(value) };
  if (key === "$date" && value === null) return { meaning: new Date(Number.NaN) };
  if (key === "$binary" && typeof value === "string") return { meaning: fromBase64(value) };
  if (key === "$InfNaN" && typeof value === "number")
    return { meaning: value === 0 ? Number.NaN : value * Infinity };
  if (key === "$escape" && isFields(value)) return { meaning: reviveFields(value) };
  return undefined;
}

/** In fresh JSON each object is a list or has fields. */
type Container = unknown[] | Fields;
const isContainer = (json: unknown): json is Container => typeof json === "object" && json !== null;

function reviveFields(fields: Fields): Fields {
  for (const key in fields) {
    checkKey(key);
    const value = fields[key];
    if (isContainer(value)) fields[key] = revive(value);
  }
  return fields;
}

function firstKey(fields: Fields): string | undefined {
  for (const key in fields) return key;
  return undefined;
}

/** Turns fresh JSON into what it stands for, in its place: every document that is read passes here. */
function revive(json: Container): unknown {
  if (Array.isArray(json)) {
    json.forEach((element, index) => {
      if (isContainer(element)) json[index] = revive(element);
    });
    return json;
  }
  const key = firstKey(json);
  const isMarked = key !== undefined && SPECIAL_KEYS.has(key) && Object.keys(json).length === 1;
  const special = isMarked ? readSpecial(key, json[key]) : undefined;
  return special ? special.meaning : reviveFields(json);
}

export function parse(text: string): unknown {
  const json: unknown = JSON.parse(text);
  return isContainer(json) ? revive(json) : json;
}

/** The value that `toJson` has turned into plain JSON types. It shares nothing with them. */
export const fromJson = (json: unknown): unknown => parse(JSON.stringify(json) ?? "null");

/**
 * A copy that shares nothing with the value: what `parse` would make of its text. Records become plain objects;
 * absent fields and functions fall away.
 */
export function clone<Value>(value: Value): Value;
export function clone(value: unknown): unknown {
  if (typeof value !== "object" || value === null) return typeof value === "function" ? undefined : value;
  if (Array.isArray(value)) return value.map((element) => clone(element) ?? null);
  if (value instanceof Date) return new Date(value);
  if (value instanceof Uint8Array) return value.slice();
  if (!isFields(value) || "toJSON" in value) return fromJson(toJson(value));
  const fields: Fields = {};
  for (const key of Object.keys(value)) {
    checkKey(key);
    const copy = clone(value[key]);
    if (copy !== undefined) fields[key] = copy;
  }
  return fields;
}

function equalFields(one: Fields, other: Fields): boolean {
  let count = 0;
  for (const key of Object.keys(one)) {
    const value = one[key];
    if (value === undefined) continue;
    count++;
    if (!Object.hasOwn(other, key) || !equals(value, other[key])) return false;
  }
  for (const key of Object.keys(other)) if (other[key] !== undefined) count--;
  return count === 0;
}

/** Equal content. The order of an object's fields does not count, nor does a field whose value is absent. */
export function equals(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  if (typeof one === "number") return Number.isNaN(one) && Number.isNaN(other);
  if (typeof one !== "object" || typeof other !== "object" || one === null || other === null) return false;
  if (Array.isArray(one))
    return (
      Array.isArray(other) &&
      one.length === other.length &&
      one.every((element, index) => equals(element, other[index]))
    );
  if (one instanceof Date) return other instanceof Date && Object.is(one.getTime(), other.getTime());
  if (one instanceof Uint8Array)
    return (
      other instanceof Uint8Array &&
      one.length === other.length &&
      one.every((byte, index) => byte === other[index])
    );
  if (one instanceof RegExp) return other instanceof RegExp && String(one) === String(other);
  return isFields(one) && isFields(other) && equalFields(one, other);
}
