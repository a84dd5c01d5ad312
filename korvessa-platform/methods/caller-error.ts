import { isPassing } from "korvessa-platform/collection/table";
import { MethodError } from "korvessa-platform/errors";

export const INTERNAL_ERROR = "internal-server-error";
const STORE_AWAY = "store-away";

/** Refuses a call only for now: what was done without a connection is not lost by it. */
export const TRY_LATER = "try-later";

/** Whether the server has only lost its data for the moment. */
export const isStoreAway = (error: unknown): boolean =>
  error instanceof MethodError && error.error === STORE_AWAY;

/** Whether an error says nothing of the call: the same one may succeed later. */
export const isServersFault = (error: MethodError): boolean =>
  error.error === INTERNAL_ERROR || error.error === TRY_LATER || isStoreAway(error);

export const AWAY = new MethodError(
  STORE_AWAY,
  "The server cannot reach its data at the moment. Please try again in a minute.",
);

/**
 * The error as a caller outside may see it: a `MethodError` as it is, everything else without its text,
 * which goes to the log instead.
 */
export function toCallerError(error: unknown, where: string): MethodError {
  if (error instanceof MethodError) return error;
  if (isPassing(error)) {
    console.error(`${where} has failed: ${error.message}`);
    return AWAY;
  }
  console.error(`Exception in ${where}:`, error);
  return new MethodError(INTERNAL_ERROR, "Internal server error");
}
