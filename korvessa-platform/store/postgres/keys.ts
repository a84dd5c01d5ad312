import { createHash } from "node:crypto";
import type { SqlValue } from "korvessa-platform/store/engine";
import { ODD } from "korvessa-platform/store/keys";

/**
 * A column here holds values of one type. So all keys are byte arrays, and the first byte puts their kinds into the
 * order in which the embedded database has them by itself: numbers, texts, and what is a byte array there too.
 */
const NUMBER = 0x10;
const TEXT = 0x20;

/** The first text in a column's order, and what follows the last one. */
export const TEXTS = [`'\\x20'::bytea`, `'\\x30'::bytea`] as const;

/** An index takes no entry beyond a third of a page, and some have three columns. */
const LONGEST_KEY = 800;

/** Eight bytes in the order of the numbers that they stand for. */
function packNumber(value: number): Uint8Array {
  const key = Buffer.allocUnsafe(9);
  key[0] = NUMBER;
  // Minus zero is the same as zero.
  key.writeDoubleBE(value + 0, 1);
  const isNegative = value < 0;
  for (let index = 1; index < 9; index++)
    key[index] = (key[index] ?? 0) ^ (isNegative ? 0xff : index === 1 ? 0x80 : 0);
  return key;
}

const DIGEST_LENGTH = 32;

const digestOf = (key: Uint8Array): Uint8Array => createHash("sha256").update(key).digest();

/**
 * A long key keeps its identity, and a text its place in the order, but among those that begin with the same hundreds of
 * signs. So storing one never changes the table, which has to wait for a backup.
 */
function shorten(key: Uint8Array): Uint8Array {
  if (key.length <= LONGEST_KEY) return key;
  const start = key[0] === ODD ? 1 : LONGEST_KEY + 1 - DIGEST_LENGTH;
  return Buffer.concat([key.subarray(0, start), digestOf(key)]);
}

/** A key as a column holds it. */
export function pack(key: SqlValue): Uint8Array | null {
  if (key === null) return null;
  if (typeof key === "number") return packNumber(key);
  return shorten(typeof key === "string" ? Buffer.concat([Buffer.from([TEXT]), Buffer.from(key)]) : key);
}

/** A column's key as an index of lists holds it. These have no order: there the digest alone stands for a long one. */
export const packElement = (key: SqlValue): SqlValue =>
  key instanceof Uint8Array && key.length > LONGEST_KEY
    ? Buffer.concat([Buffer.from([ODD]), key.subarray(-DIGEST_LENGTH)])
    : key;

const PLAIN_ID = /^[^\0\u0001\ud800-\udfff]{1,300}$/;

/** An id as its column holds it: what the database refuses or cannot index stands there as its digest. */
export const packId = (id: string): string =>
  PLAIN_ID.test(id) ? id : `\u0001${createHash("sha256").update(id, "utf16le").digest("hex")}`;

const element = (value: SqlValue): string => {
  if (value === null) return "NULL";
  if (value instanceof Uint8Array) return `"\\\\x${Buffer.from(value).toString("hex")}"`;
  return `"${String(value).replace(/["\\]/g, "\\$&")}"`;
};

/** A list as the text that the database reads as an array. */
export const arrayText = (values: readonly SqlValue[]): string => `{${values.map(element).join()}}`;
