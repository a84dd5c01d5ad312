import { COMPARATOR_OPERATOR_VALUES } from "korvessa-utilities/constants/list-filter";
import { SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import { type DocumentOf, type FieldContext, Integer, oneOf, schema } from "korvessa-schema/schema";

/*
 * Search terms come from browsers and end up in selectors. What they name as a field must be one, and the only
 * operators among them are the comparators.
 */

const isComparator = (text: unknown): boolean => COMPARATOR_OPERATOR_VALUES.some((known) => known === text);

/** Whether a text is the path of a record's field, and no operator. */
export const isFieldPath = (path: string): boolean =>
  path.split(".").every((name) => name !== "" && !name.startsWith("$") && name !== "__proto__");

const fieldPath = ({ value }: FieldContext): string | undefined =>
  typeof value === "string" && !isFieldPath(value) ? "invalid" : undefined;

/** Whether a free condition holds nothing but fields, comparators and values. */
function isPlainCondition(condition: unknown): boolean {
  if (typeof condition !== "object" || condition === null || condition instanceof Date) return true;
  if (Array.isArray(condition)) return condition.every(isPlainCondition);
  return Object.entries(condition).every(
    ([key, value]) => (isComparator(key) || isFieldPath(key)) && isPlainCondition(value),
  );
}

const elemMatch = schema({
  valueKey: { type: String, custom: fieldPath },
  elemFilters: {
    type: Array,
    custom: ({ value }) => (isPlainCondition(value) ? undefined : "invalid"),
  },
  "elemFilters.$": { type: oneOf(String, Object), blackbox: true },
});

function comparatorRule(isOptional: boolean) {
  return ({ value, sibling }: FieldContext): string | undefined => {
    if (value) return isComparator(value) ? undefined : "invalid";
    if (isOptional || value === "" || sibling("field").value === SEARCH_ALL_FIELD) return undefined;
    return "required";
  };
}

const buildFilters = (comparatorOptional: boolean) =>
  schema({
    searchBy: { type: Array, optional: true },
    "searchBy.$": schema({
      field: { type: String, custom: fieldPath },
      fieldKey: { type: String, optional: true },
      value: { type: oneOf(Boolean, String, Date, Array, Integer), optional: true },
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

const withOptionalComparator = buildFilters(true);
const withComparator = buildFilters(false);

/** Search terms: what lists are searched by, and what a saved filter holds. Saved ones name their comparators. */
export const filtersCommonSchema = ({ comparatorOptional = true } = {}) =>
  comparatorOptional ? withOptionalComparator : withComparator;
