import type { FieldError } from "korvessa-platform/errors";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

const NOT_VALID = "Not a valid value";

const PATTERNS = new Map([
  [String(RegEx.Url), "Must be a valid URL"],
  [String(RegEx.Email), "Must be a valid e-mail address"],
]);

const limit = (value: unknown): string =>
  value instanceof Date
    ? value.toLocaleDateString()
    : typeof value === "number"
      ? String(value)
      : "the limit";

/** What a form says below a field, by the type of its error. */
const TEXTS: Readonly<Record<string, (error: FieldError) => string>> = {
  required: () => "Required",
  minString: ({ min }) => `Must have at least ${limit(min)} characters`,
  maxString: ({ max }) => `Must have no more than ${limit(max)} characters`,
  minNumber: ({ min }) => `Must be at least ${limit(min)}`,
  maxNumber: ({ max }) => `Must be no more than ${limit(max)}`,
  minDate: ({ min }) => `Must be on or after ${limit(min)}`,
  maxDate: ({ max }) => `Must be on or before ${limit(max)}`,
  badDate: () => "Not a valid date",
  minCount: ({ minCount }) => `Choose at least ${limit(minCount)}`,
  maxCount: ({ maxCount }) => `Choose no more than ${limit(maxCount)}`,
  noDecimal: () => "Must be a whole number",
  notAllowed: () => "Not one of the possible values",
  regEx: ({ regExp }) => PATTERNS.get(String(regExp)) ?? NOT_VALID,
  passwordMismatch: () => "The passwords are not the same",
  // Stands at the later field.
  startAtAfterEndsAt: () => "Must come after the start",
  invalidSubdomain: () => "Use letters and digits, at least two, with hyphens only between them",
};

export const errorText = (error: FieldError): string =>
  Object.hasOwn(TEXTS, error.type) ? (TEXTS[error.type]?.(error) ?? NOT_VALID) : NOT_VALID;

/** Fields whose names members would not understand. */
const NAMES = new Map([
  ["body", "message"],
  ["notes", "note"],
]);

function nameOf(path: string): string {
  const field = path.split(".").findLast((name) => !/^\d+$/.test(name)) ?? "";
  return NAMES.get(field) ?? field.replace(/(?<=[a-z\d])(?=[A-Z])/g, " ").toLowerCase();
}

/** How a name begins, since a form may hold several. Other texts stay out of messages, which are logged too: some are secret. */
const beginningOf = ({ name, value }: FieldError): string =>
  /(^|\.)(name|title)$/.test(name) && typeof value === "string" ? ` ("${value.slice(0, 30)}…")` : "";

/** What members read where no field stands beside the text. A field that only a program can get wrong is named as it is. */
function refusalText(error: FieldError): string {
  const name = nameOf(error.name);
  if (error.type === "maxString")
    return `This ${name || "text"} is too long: please shorten it to ${Number(error["max"]).toLocaleString("en")} characters${beginningOf(error)}`;
  if (!name || error.type === "keyNotInSchema") return `${error.name}: ${error.type}`;
  return `${name.charAt(0).toUpperCase()}${name.slice(1)}: ${errorText(error)}`;
}

/** The copy of a name by which it is found is refused with the name itself: that is said once. */
const isCopy = ({ name }: FieldError): boolean => /(?:^|\.)normalized[A-Z][^.]*$/.test(name);

export const refusalTexts = (errors: readonly FieldError[]): string =>
  errors
    .filter((error) => !isCopy(error))
    .map(refusalText)
    .join(". ");
