/*
 * Turns the parsed parameters of an address back into search terms and sort orders. The parameters
 * are parallel lists: a place in searchByFields or sortByFields picks the entry at that place in
 * the others. The list of fields therefore decides how many terms there can be, and a dropped term
 * does not shift its neighbours.
 */
import { isFieldPath } from "korvessa-utilities/common/schema/conditions";
import { normalizeValue } from "korvessa-utilities/common/url/query-string-helper";
import type { SearchTerm, SearchTerms } from "korvessa-utilities/common/url/search-param-builder";
import { COMPARATOR_OPERATOR_VALUES } from "korvessa-utilities/constants/list-filter";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";

type Values = Readonly<Record<string, unknown>>;

/** The parameters that `buildSearchQuery` writes. */
export const SEARCH_PARAMS = [
  "searchByComparators",
  "searchByDisjunctives",
  "searchByEncoding",
  "searchByFieldKeys",
  "searchByFields",
  "searchBySpecial",
  "searchByValues",
  "searchByTypes",
  "sortByFields",
  "sortByOrders",
  "limit",
  "skip",
] as const;

/**
 * A parameter that was not parsed as a list counts as a list of one, and an absent one as an empty
 * list.
 */
const listOf = (values: Values, name: string): readonly unknown[] => {
  const value = values[name];
  if (Array.isArray(value)) return value;
  return value == null ? [] : [value];
};

/**
 * The builder writes a missing comparator as "" and other missing parts as null; both become
 * undefined here, as does a place past the end.
 */
const textIn = (list: readonly unknown[], place: number): string | undefined => {
  const value = list[place];
  return typeof value === "string" && value !== "" ? value : undefined;
};

/** What an address asks of a list. Terms that name no field or no comparator are left out: people can type anything. */
export function readSearchQuery(values: Values): Pick<SearchTerms, "searchBy" | "sortBy"> {
  const lists = new Map(SEARCH_PARAMS.map((name) => [name, listOf(values, name)]));
  const at = (name: (typeof SEARCH_PARAMS)[number], place: number) => textIn(lists.get(name) ?? [], place);
  const searchBy = (lists.get("searchByFields") ?? []).flatMap((_, place): SearchTerm[] => {
    const field = at("searchByFields", place);
    const comparator = at("searchByComparators", place);
    const isKnown =
      comparator === undefined || COMPARATOR_OPERATOR_VALUES.some((known) => known === comparator);
    if (!field || !isFieldPath(field) || !isKnown) return [];
    // Only text, a boolean or a list from normalizeValue ends up in the term; with any other
    // result the term has no value key.
    const value = normalizeValue(at("searchByValues", place), at("searchByEncoding", place));
    // Still text here: "false" is truthy, so it comes back as the boolean false, while an absent
    // entry leaves the key out.
    const disjunctive = at("searchByDisjunctives", place);
    return [
      // In the order of the search bar: lists know a search by its text, and find the reader's place by that.
      {
        fieldKey: at("searchByFieldKeys", place),
        field,
        comparator,
        type: at("searchByTypes", place),
        ...((typeof value === "string" || typeof value === "boolean") && { value }),
        ...(Array.isArray(value) && { value: value.map(String) }),
        ...(disjunctive && { disjunctive: disjunctive === "true" }),
      },
    ];
  });
  const sortBy = (lists.get("sortByFields") ?? []).flatMap((_, place) => {
    const field = at("sortByFields", place);
    // A missing or unreadable order becomes NaN, which is not below 0, so it sorts ascending.
    const order = Number(at("sortByOrders", place)) < 0 ? SORT_ORDER.DESCENDING : SORT_ORDER.ASCENDING;
    return field && isFieldPath(field) ? [{ field, order }] : [];
  });
  return { ...(searchBy.length > 0 && { searchBy }), ...(sortBy.length > 0 && { sortBy }) };
}
