import type { FieldError } from "korvessa-platform/errors";

/** What a schema's refusal asks for, by its type. */
const ASKED_FOR: Readonly<Record<string, (error: FieldError) => string>> = {
  keyNotInSchema: () => "is no field",
  required: () => "is missing",
  notAllowed: ({ value }) => `cannot be ${JSON.stringify(value)}`,
  expectedType: ({ dataType }) => `must be of the type ${String(dataType)}`,
  badDate: () => "must be a date, as in 2027-05-04T09:00:00Z",
  regEx: () => "has a form that does not fit",
  minNumber: ({ min }) => `must be at least ${String(min)}`,
  maxNumber: ({ max }) => `must be at most ${String(max)}`,
  maxString: ({ max }) => `must have at most ${String(max)} characters`,
  startAtAfterEndsAt: () => "must come later",
};

/** For operators, who know fields by their names. Forms have texts of their own. */
export const describeFieldError = (error: FieldError): string =>
  `"${error.name}" ${ASKED_FOR[error.type]?.(error) ?? `is refused: ${error.type}`}`;
