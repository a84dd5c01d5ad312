/*
 * Describes the search terms that lists accept and checks them before they can become selectors.
 * The schema covers types and counts, while custom rules cover field paths, comparators, lengths
 * and the conditions on list elements, partly through the selector check in the conditions module.
 * Two variants are built from one function and differ just in whether a comparator may be missing.
 */
import { isFields } from "korvessa-platform/ejson";
import { isFieldPath, isSafeSelector, MOST_CONDITIONS } from "korvessa-utilities/common/schema/conditions";
import { COMPARATOR_OPERATOR_VALUES } from "korvessa-utilities/constants/list-filter";
import { SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import { type DocumentOf, type FieldContext, Integer, oneOf, schema } from "korvessa-platform/schema/schema";

const isComparator = (text: unknown): boolean => COMPARATOR_OPERATOR_VALUES.some((known) => known === text);

/**
 * Leaves anything but a text to the schema's own checks, so a missing field is reported once, as
 * "required", and not also as "invalid".
 */
const fieldPath = ({ value }: FieldContext): string | undefined =>
  typeof value === "string" && !isFieldPath(value) ? "invalid" : undefined;

/**
 * Limits for a term's `value`: entries in a list here, characters in a single text below.
 */
const MOST_VALUES = 10_000;
const LONGEST_VALUE = 1000;

/** A text names a flag that the element must have; else these are conditions on its fields. */
const isElementFilter = (filter: unknown): boolean =>
  isFields(filter) ? isSafeSelector(filter) : typeof filter === "string" && isFieldPath(filter);

/**
 * The filters are declared `blackbox`, so the schema does not look inside the objects. The custom
 * rule on the whole list does that, and its error therefore names `elemFilters` and not the entry
 * at fault.
 */
const elemMatch = schema({
  valueKey: { type: String, custom: fieldPath },
  elemFilters: {
    type: Array,
    maxCount: 10,
    custom: ({ value }) => (Array.isArray(value) && value.every(isElementFilter) ? undefined : "invalid"),
  },
  "elemFilters.$": { type: oneOf(String, Object), blackbox: true },
});

/**
 * Values without a length, such as numbers, dates or a missing value, pass. A text of 1000
 * characters passes, one of 1001 does not.
 */
const isShort = (value: unknown): boolean =>
  !(typeof value === "string" || Array.isArray(value)) ||
  value.length <= (typeof value === "string" ? LONGEST_VALUE : MOST_VALUES);

/**
 * Decides whether a comparator is required, which is why the field itself is declared optional.
 */
function comparatorRule(isOptional: boolean) {
  return ({ value, sibling }: FieldContext): string | undefined => {
    // Comes before the exceptions below, so a comparator that is given must be known even in a
    // search of all fields.
    if (value) return isComparator(value) ? undefined : "invalid";
    // An empty text counts as an answer, even where a comparator is required; `undefined` does
    // not, unless the term searches everywhere.
    if (isOptional || value === "" || sibling("field").value === SEARCH_ALL_FIELD) return undefined;
    return "required";
  };
}

const buildFilters = (comparatorOptional: boolean) =>
  schema({
    searchBy: { type: Array, optional: true, maxCount: MOST_CONDITIONS },
    "searchBy.$": schema({
      field: { type: String, custom: fieldPath },
      fieldKey: { type: String, optional: true },
      value: {
        type: oneOf(Boolean, String, Date, Array, Integer),
        optional: true,
        custom: ({ value }) => (isShort(value) ? undefined : "invalid"),
      },
      "value.$": String,
      comparator: { type: String, optional: true, custom: comparatorRule(comparatorOptional) },
      sensitive: { type: Boolean, optional: true },
      disjunctive: { type: Boolean, optional: true },
      interior: { type: Boolean, optional: true, defaultValue: true },
      type: { type: String, optional: true },
      elemMatch: { type: elemMatch, optional: true },
      isDefault: { type: Boolean, optional: true },
    }),
    ids: { type: Array, optional: true },
    "ids.$": String,
  });

/** What a list is searched by: one condition on one field. */
export type SearchTerm = NonNullable<DocumentOf<ReturnType<typeof buildFilters>>["searchBy"]>[number];

/**
 * Both are built once on loading, so `filtersCommonSchema` hands out the same two schemas however
 * often it is called.
 */
const withOptionalComparator = buildFilters(true);
const withComparator = buildFilters(false);

/** Search terms: what lists are searched by, and what a saved filter holds. Saved ones name their comparators. */
export const filtersCommonSchema = ({ comparatorOptional = true } = {}) =>
  comparatorOptional ? withOptionalComparator : withComparator;
