import type { FieldChoice } from "korvessa-platform/documents/types";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { SEARCH_ALL_FIELD, SEARCH_CACHE_VALUE_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import type { Terms } from "./query-builder";

const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [value]);

/** The fields of a free selector, through all its operators. */
const fieldsIn = (selector: unknown): readonly unknown[] =>
  listOf(selector)
    .filter(isFields)
    .flatMap((part) =>
      Object.entries(part).flatMap(([name, inner]) => (name.startsWith("$") ? fieldsIn(inner) : [name])),
    );

/** The fields inside a list's elements that an entry names beside the list itself. */
function fieldsInElement(field: unknown, elemMatch: unknown): readonly unknown[] {
  if (!isFields(elemMatch)) return [];
  const { valueKey, elemFilters } = elemMatch;
  const flags = listOf(elemFilters).filter((filter) => !isFields(filter) && filter !== undefined);
  return [valueKey, ...flags, ...fieldsIn(elemFilters)].map((inner) =>
    typeof inner === "string" ? `${String(field)}.${inner}` : inner,
  );
}

/**
 * A name as cleaned terms have it. What cleaning would change, a blank at its end or a number, nobody has named who
 * means well, and it would no longer be the name that was looked at.
 */
const isCleanName = (name: unknown): name is string => typeof name === "string" && name === name.trim();

/** Elements of lists may be named by their number, which is no part of the field's own path. */
const withoutNumbers = (path: string): string => path.replace(/\.\d+(?=\.|$)/g, "");

/** What somebody has typed into a search names no field: it is looked for in the texts that they get. */
const isTypedText = ({ field, comparator }: Fields): boolean =>
  field === SEARCH_CACHE_VALUE_FIELD && comparator === COMPARATOR_OPERATOR.REGEX;

/** What terms choose to search, filter or sort by. */
function namedFields(terms: Terms): unknown[] {
  const { searchBy, withinSearchBy, sortBy, staticSortBy, findWithinRange } = terms;
  const { excludeBlank, excludePresent, filters } = terms;
  const searched = [searchBy, withinSearchBy]
    .flatMap(listOf)
    .filter(isFields)
    .map((entry) => (isTypedText(entry) ? { ...entry, field: SEARCH_ALL_FIELD } : entry));
  const entries = [...searched, ...[sortBy, staticSortBy, findWithinRange].flatMap(listOf).filter(isFields)];
  return [
    ...entries.flatMap(({ field, startsAtField, endsAtField, elemMatch }) => [
      field,
      startsAtField,
      endsAtField,
      ...fieldsInElement(field, elemMatch),
    ]),
    ...[excludeBlank, excludePresent].flatMap(listOf),
    ...fieldsIn(filters),
  ].filter((name) => name !== undefined && name !== null && name !== SEARCH_ALL_FIELD && name !== "_id");
}

const isWithin = (path: string, outer: string): boolean => path === outer || path.startsWith(`${outer}.`);

/**
 * Whether terms search and sort only by fields that their reader gets anyway. By trying values one could read any
 * other field letter by letter, so that who takes terms from a client asks this first.
 */
export function namesOnlyFieldsOf(choice: FieldChoice, terms: Terms): boolean {
  const paths = Object.keys(choice).filter((path) => path !== "_id");
  const isChosen = paths.some((path) => choice[path]);
  return namedFields(terms).every((name) => {
    if (!isCleanName(name)) return false;
    const field = withoutNumbers(name);
    return isChosen
      ? paths.some((path) => isWithin(field, path))
      : !paths.some((path) => isWithin(field, path) || isWithin(path, field));
  });
}
