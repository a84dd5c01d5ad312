import { getCollection } from "korvessa-platform/collection/registry";
import { Cursor } from "korvessa-platform/collection/cursor";
import { isServer } from "korvessa-platform/environment";

/** Whether a value is a question to the server's store that has a collection, and so can be published. */
export const isCursor = (value: unknown): value is Cursor<unknown> => isServer && value instanceof Cursor;

/** The same question, not asked yet. Whatever is no cursor stays as it is. */
export function cloneCursor<Value>(value: Value): Value | Cursor<unknown> {
  if (!isCursor(value)) return value;
  const { selector, ...options } = value.query;
  return getCollection(value.table.name).find(selector, options);
}
