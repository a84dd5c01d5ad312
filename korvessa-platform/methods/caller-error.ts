import { MethodError } from "korvessa-platform/errors";

export const INTERNAL_ERROR = "internal-server-error";

/**
 * The error as a caller outside may see it: a `MethodError` as it is, everything else without its text,
 * which goes to the log instead.
 */
export function toCallerError(error: unknown, where: string): MethodError {
  if (error instanceof MethodError) return error;
  console.error(`Exception in ${where}:`, error);
  return new MethodError(INTERNAL_ERROR, "Internal server error");
}
