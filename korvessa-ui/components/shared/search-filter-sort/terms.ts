import type { MappedAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { ATTRIBUTE_TYPE_LABELS_FIELD, SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import {
  COMPARATOR_OPERATOR,
  getFilterTypeOrDefault,
  LIST_FILTER_TYPES,
} from "korvessa-utilities/constants/list-filter";
import { isEmpty } from "korvessa-vendor/lodash";

type Terms = readonly SearchTerm[];

const { EQUALS, REGEX, ALL_IN_ARRAY, ANY_IN_ARRAY, GREATER_THAN_EQUAL } = COMPARATOR_OPERATOR;

/** How a value is compared where the attribute does not say it. A text is searched for within the record's. */
const COMPARATORS = new Map<string, string>([
  [LIST_FILTER_TYPES.STRING, REGEX],
  [LIST_FILTER_TYPES.DATE, GREATER_THAN_EQUAL],
]);

const isBlank = (value: unknown): boolean =>
  value === "" ||
  (typeof value !== "boolean" && !(value instanceof Date) && typeof value !== "number" && isEmpty(value));

/** What is asked of an attribute. */
export function termFor(attribute: MappedAttribute, value: unknown): SearchTerm {
  const { key, field, name, comparator, elemMatch } = attribute;
  const type = getFilterTypeOrDefault({ ...(attribute.filterType && { filterType: attribute.filterType }) });
  return {
    fieldKey: key ?? undefined,
    field: field ?? name ?? "",
    comparator: comparator || COMPARATORS.get(type) || EQUALS,
    type,
    value: value ?? undefined,
    ...(elemMatch && { elemMatch }),
  };
}

/** The terms with another one in front. It takes the place of the earlier one of its key; a blank one only ends that. */
export function withTerm(terms: Terms, term: SearchTerm): Terms {
  const others = terms.filter(({ fieldKey }) => fieldKey !== term.fieldKey);
  return others.length < terms.length && isBlank(term.value) ? others : [term, ...others];
}

/**
 * Marks how terms are combined: all of them must hold, or any one of those that are alternatives. The text that is
 * searched for everywhere, and the given fields, are none: they are left out of the answer.
 */
function markDisjunctive(
  areCombined: boolean,
  terms: Terms,
  nonDisjunctionalFields: readonly string[] = [],
): Terms {
  if (areCombined) return terms.map((term) => ({ ...term, disjunctive: false }));
  const always = new Set<string | undefined>([SEARCH_ALL_FIELD, ...nonDisjunctionalFields]);
  return terms
    .filter(({ fieldKey }) => !always.has(fieldKey))
    .map((term) => ({ ...term, disjunctive: true }));
}

/** Several labels are all asked for, or any of them, as the terms are combined. */
const withLabelComparator = (
  term: SearchTerm,
  areCombined: boolean,
  canHaveAll: (term: SearchTerm) => boolean,
) =>
  term.field === ATTRIBUTE_TYPE_LABELS_FIELD && Array.isArray(term.value) && term.comparator !== "$ne"
    ? { ...term, comparator: areCombined && canHaveAll(term) ? ALL_IN_ARRAY : ANY_IN_ARRAY }
    : term;

/** All terms as a list is asked for them. What is no alternative must hold in any case. */
export function combineTerms(
  areCombined: boolean,
  terms: Terms,
  nonDisjunctionalFields: readonly string[],
  canHaveAll: (term: SearchTerm) => boolean,
): Terms {
  const marked = markDisjunctive(areCombined, terms, nonDisjunctionalFields);
  const keys = new Set(marked.map(({ fieldKey }) => fieldKey));
  const rest = terms.filter(({ fieldKey }) => !keys.has(fieldKey));
  return [...marked, ...markDisjunctive(true, rest)].map((term) =>
    withLabelComparator(term, areCombined, canHaveAll),
  );
}

/** Whether it matters how the terms are combined. */
export const isCombinable = (terms: Terms, nonDisjunctionalFields: readonly string[]): boolean =>
  markDisjunctive(false, terms, nonDisjunctionalFields).reduce(
    (count, { value }) => count + (Array.isArray(value) ? value.length : isBlank(value) ? 0 : 1),
    0,
  ) > 1;
