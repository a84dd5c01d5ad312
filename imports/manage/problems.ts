import { type FieldError, MethodError, ValidationError } from "korvessa-platform/errors";

/** What a schema's refusal asks for, by its type. */
const ASKED_FOR: Readonly<Record<string, (error: FieldError) => string>> = {
  keyNotInSchema: () => "is no field",
  required: () => "is missing",
  notAllowed: () => "cannot have this value",
  expectedType: ({ dataType }) => `must be of the type ${String(dataType)}`,
  badDate: () => "must be a date, as in 2027-05-04T09:00:00Z",
  regEx: () => "has a form that does not fit",
  maxString: ({ max }) => `must have at most ${String(max)} characters`,
  startAtAfterEndsAt: () => "must come later",
};

const describeFieldError = (error: FieldError): string =>
  `"${error.name}" ${ASKED_FOR[error.type]?.(error) ?? `is refused: ${error.type}`}`;

/** What went wrong, for the one who typed the command. */
export function describeProblem(error: unknown): string {
  if (error instanceof ValidationError) return error.errors.map(describeFieldError).join("\n");
  if (error instanceof Error && "code" in error && error.code === "ENOENT" && "path" in error)
    return `There is no file "${String(error.path)}"`;
  if (error instanceof MethodError) return error.reason ?? String(error.error);
  return error instanceof Error ? error.message : String(error);
}
