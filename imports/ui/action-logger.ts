/*
 * Logs each action that passes through the store in a collapsed console group, and hands back what
 * the rest of the chain returned.
 */
import { isImmutable } from "korvessa-vendor/immutable";
import { mapValues } from "korvessa-vendor/lodash";
import type { Middleware } from "korvessa-vendor/redux";

/**
 * Immutable slices are turned into plain objects, which a console shows readably.
 */
const toPlain = (slice: unknown): unknown => (isImmutable(slice) ? slice.toJS() : slice);

const typeOf = (action: unknown): string =>
  typeof action === "object" && action !== null && "type" in action ? String(action.type) : "";

/** Writes each action to the console, with the state before and after it. */
export const actionLogger: Middleware<object, object> = (store) => (next) => (action) => {
  // This must be read ahead of next, after which the store holds only the new state. If next
  // throws, nothing is logged.
  const before = mapValues(store.getState(), toPlain);
  const result = next(action);
  console.groupCollapsed(`action ${typeOf(action)}`);
  console.log("before", before);
  console.log("action", action);
  console.log("after", mapValues(store.getState(), toPlain));
  console.groupEnd();
  return result;
};
