/*
 * Turns a falsy value into a scope-not-found error; after the call the compiler treats it as
 * present.
 */
import { MethodError } from "korvessa-platform/errors";
import { SCOPE_NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";

export function requireOrThrowNotFoundError<Value>(
  value: Value,
  message: string,
  details?: unknown,
): asserts value is NonNullable<Value> {
  if (!value) throw new MethodError(SCOPE_NOT_FOUND_ERROR, message, details);
}
