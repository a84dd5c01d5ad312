import { MethodError, ValidationError } from "korvessa-platform/errors";
import { describeFieldError } from "korvessa-utilities/common/describe-field-error";

/** What went wrong, for the one who typed the command. */
export function describeProblem(error: unknown): string {
  if (error instanceof ValidationError) return error.errors.map(describeFieldError).join("\n");
  if (error instanceof Error && "code" in error && error.code === "ENOENT" && "path" in error)
    return `There is no file "${String(error.path)}"`;
  if (error instanceof MethodError) return error.reason ?? String(error.error);
  return error instanceof Error ? error.message : String(error);
}
