/*
 * Turns whatever a command threw into a text for the person who ran it. The checks run one after
 * another and the first that fits answers; what fits none gives its own message, or its string
 * form if it is no Error.
 */
import { existsSync } from "node:fs";
import { dirname } from "node:path";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { describe as describeOutside } from "korvessa-importer/server/import/failures";
import { MethodError, ValidationError } from "korvessa-platform/errors";
import { DAMAGED, isDamaged } from "korvessa-platform/store/damage";
import { describeFieldError } from "korvessa-utilities/common/describe-field-error";

/** In the words of the database and of the system. */
const FULL = /^database or disk is full|^ENOSPC/;

/** What went wrong, for the one who typed the command. */
export function describeProblem(error: unknown): string {
  // Several fields can be wrong at once, and each gets its own line.
  if (error instanceof ValidationError) return error.errors.map(describeFieldError).join("\n");
  if (error instanceof Error && "code" in error && error.code === "ENOENT" && "path" in error) {
    const path = String(error.path);
    // A bare "people.csv" has the folder ".", which exists, so the file is what is reported
    // missing.
    return existsSync(dirname(path)) ? `There is no file "${path}"` : `There is no folder "${dirname(path)}"`;
  }
  if (error instanceof Error && "code" in error && (error.code === "EEXIST" || error.code === "EISDIR")) {
    // An error without a path still gives a whole sentence, beginning with "That".
    const path = "path" in error ? `"${String(error.path)}"` : "That";
    return error.code === "EEXIST"
      ? `${path} is there already: name a new file`
      : `${path} is a folder: name a file`;
  }
  if (error instanceof Error && FULL.test(error.message))
    return "The disk is full, and what could not be written is not there. Make room, then repeat the command.";
  if (isDamaged(error)) return DAMAGED;
  if (error instanceof ImporterError) return describeOutside(error).errorDetails;
  // Where no reason is given, the error's own code stands in, as text.
  if (error instanceof MethodError) return error.reason ?? String(error.error);
  return error instanceof Error ? error.message : String(error);
}
