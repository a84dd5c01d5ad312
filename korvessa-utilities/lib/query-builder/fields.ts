import { isFields } from "korvessa-platform/ejson";
import { type FieldContext, Id, oneOf } from "korvessa-platform/schema/schema";
import { isCondition, isFieldPath } from "korvessa-utilities/common/schema/conditions";

/* What terms may say about a selector, as schema fields. */

const invalidUnless =
  (isValid: (value: unknown) => boolean) =>
  ({ value }: FieldContext): string | undefined =>
    isValid(value) ? undefined : "invalid";

export const OptionalId = { ...Id, optional: true } as const;
export const Flag = { type: Boolean, optional: true } as const;

/** The path of a record's field. */
export const FieldPath = {
  type: String,
  custom: invalidUnless((value) => typeof value !== "string" || isFieldPath(value)),
} as const;

const conditionRule = invalidUnless((value) => !isFields(value) || isCondition(value));

/** A value, or a condition such as `{ $ne: "campaign" }`. */
export const ValueOrCondition = {
  type: oneOf(Number, String, Object),
  blackbox: true,
  optional: true,
  custom: conditionRule,
} as const;

/** A date, or a condition such as `{ $exists: false }`. */
export const DateOrCondition = { ...ValueOrCondition, type: oneOf(Date, Object) } as const;

/** A flag, or a condition such as `{ $ne: true }`. */
export const FlagOrCondition = { ...ValueOrCondition, type: oneOf(Boolean, Object) } as const;

/** An id, nothing, or a condition such as `{ $nin: [null, "…"] }`. */
export const IdOrCondition = {
  ...ValueOrCondition,
  type: oneOf(String, Object),
  custom: [conditionRule, invalidUnless((value) => typeof value !== "string" || Id.regEx.test(value))],
} as const;

/** In characters. What lists are sorted by is shorter, and a text is taken apart to be compared. */
const LONGEST_BOUND = 10_000;

/** The end of a range: texts are compared as texts. */
export const Bound = {
  type: oneOf(Date, String, Number),
  optional: true,
  custom: invalidUnless((value) => typeof value !== "string" || value.length <= LONGEST_BOUND),
} as const;

/** Each is looked at in every record that is found. */
const MOST_FIELDS = 1000;

/** A choice of fields, as a query takes it. */
export const Projection = {
  type: Object,
  blackbox: true,
  optional: true,
  custom: invalidUnless(
    (value) =>
      !isFields(value) ||
      (Object.keys(value).length <= MOST_FIELDS &&
        Object.entries(value).every(
          ([path, choice]) => isFieldPath(path) && [0, 1, false, true].some((known) => known === choice),
        )),
  ),
} as const;
