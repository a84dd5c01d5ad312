import { defaultConnection } from "korvessa-platform/client/default";
import { findCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { callerId, currentCaller } from "korvessa-platform/methods/invocation";

/**
 * The signed-in user's id, null for a visitor. In the browser it is a reactive source. On the server it is the
 * caller's, and asking outside a method or publication throws a `NoCallerError`.
 */
export const userId = (): string | null =>
  isServer || currentCaller() ? callerId() : defaultConnection().userId();

/** The signed-in user as the users collection has it: in the browser the published fields only. */
export function user(): unknown {
  const id = userId();
  return id === null ? undefined : findCollection("users")?.findOne(id);
}
