/*
 * Turns a field's error into the words shown below it. `errorText` looks up the error's type in
 * `TEXTS` and lets the function found there word the error's own limits or pattern; types and
 * patterns without a text fall back to `NOT_VALID`.
 */
import type { FieldError } from "korvessa-platform/errors";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

const NOT_VALID = "Not a valid value";

/**
 * Keyed by the pattern's text, as two RegExp objects with the same source are different keys to a
 * Map.
 */
const PATTERNS = new Map([
  [String(RegEx.Url), "Must be a valid URL"],
  [String(RegEx.Email), "Must be a valid e-mail address"],
]);

/**
 * A missing limit still gives a whole sentence: `Must be at least the limit`.
 */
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

/**
 * `hasOwn` keeps a type such as `toString` from calling an inherited function.
 */
export const errorText = (error: FieldError): string =>
  Object.hasOwn(TEXTS, error.type) ? (TEXTS[error.type]?.(error) ?? NOT_VALID) : NOT_VALID;
