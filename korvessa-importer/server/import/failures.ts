import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { MethodError, ValidationError } from "korvessa-platform/errors";
import { describeFieldError } from "korvessa-utilities/common/describe-field-error";

/** What stands on a job or in a log. Adapters also fail with a plain text. */
export function describe(error: unknown): Readonly<{ errorMessage: string; errorDetails: string }> {
  if (error instanceof ImporterError)
    return { errorMessage: error.message, errorDetails: error.detail || error.message };
  if (error instanceof ValidationError && error.errors.length > 0) {
    const refused = error.errors.map(describeFieldError).join(", ");
    return { errorMessage: refused, errorDetails: refused };
  }
  // What a rule refuses has a reason, and needs no trace.
  if (error instanceof MethodError && error.reason)
    return { errorMessage: error.reason, errorDetails: error.reason };
  const errorMessage = error instanceof Error ? error.message : String(error);
  return { errorMessage, errorDetails: (error instanceof Error && error.stack) || errorMessage };
}

export const toError = (error: unknown): Error => (error instanceof Error ? error : new Error(String(error)));
