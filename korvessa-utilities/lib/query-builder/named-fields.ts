import type { FieldChoice } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import { SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import type { Terms } from "./query-builder";

const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [value]);

/** The fields of a free selector, through all its operators. */
const fieldsIn = (selector: unknown): readonly unknown[] =>
  listOf(selector)
    .filter(isFields)
    .flatMap((part) =>
      Object.entries(part).flatMap(([name, inner]) => (name.startsWith("$") ? fieldsIn(inner) : [name])),
    );

/** Elements of lists may be named by their number, which is no part of the field's own path. */
const withoutNumbers = (path: string): string => path.replace(/\.\d+(?=\.|$)/g, "");

/** The fields that terms choose to search, filter or sort by. */
function namedFields(terms: Terms): string[] {
  const { searchBy, sortBy, staticSortBy, findWithinRange, excludeBlank, excludePresent, filters } = terms;
  const entries = [searchBy, sortBy, staticSortBy, findWithinRange].flatMap(listOf).filter(isFields);
  return [
    ...entries.flatMap(({ field, startsAtField, endsAtField }) => [field, startsAtField, endsAtField]),
    ...[excludeBlank, excludePresent].flatMap(listOf),
    ...fieldsIn(filters),
  ]
    .filter((path) => typeof path === "string")
    .filter((path) => path !== SEARCH_ALL_FIELD && path !== "_id")
    .map(withoutNumbers);
}

const isWithin = (path: string, outer: string): boolean => path === outer || path.startsWith(`${outer}.`);

/**
 * Whether terms search and sort only by fields that their reader gets anyway. By trying values one could read any
 * other field letter by letter, so that who takes terms from a client asks this first.
 */
export function namesOnlyFieldsOf(choice: FieldChoice, terms: Terms): boolean {
  const paths = Object.keys(choice).filter((path) => path !== "_id");
  const isChosen = paths.some((path) => choice[path]);
  return namedFields(terms).every((field) =>
    isChosen
      ? paths.some((path) => isWithin(field, path))
      : !paths.some((path) => isWithin(field, path) || isWithin(path, field)),
  );
}
