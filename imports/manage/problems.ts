import { existsSync } from "node:fs";
import { dirname } from "node:path";
import { MethodError, ValidationError } from "korvessa-platform/errors";
import { describeFieldError } from "korvessa-utilities/common/describe-field-error";

/** What went wrong, for the one who typed the command. */
export function describeProblem(error: unknown): string {
  if (error instanceof ValidationError) return error.errors.map(describeFieldError).join("\n");
  if (error instanceof Error && "code" in error && error.code === "ENOENT" && "path" in error) {
    const path = String(error.path);
    return existsSync(dirname(path)) ? `There is no file "${path}"` : `There is no folder "${dirname(path)}"`;
  }
  if (error instanceof MethodError) return error.reason ?? String(error.error);
  return error instanceof Error ? error.message : String(error);
}
