import type { SearchTerm } from "korvessa-utilities/common/schema/filters";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { stringify } from "korvessa-vendor/query-string";

export type { SearchTerm } from "korvessa-utilities/common/schema/filters";

export type SearchTerms = Readonly<{
  searchBy?: readonly SearchTerm[] | undefined;
  sortBy?: readonly Sort[] | undefined;
  skip?: number | undefined;
  limit?: number | undefined;
}>;

/**
 * The query by which list pages open filtered and sorted: parallel lists, one element per term.
 * An absent element is written as null; left out, it would let the later ones move up to other terms.
 */
export default function buildSearchQuery({ searchBy = [], sortBy = [], skip, limit }: SearchTerms): string {
  const query = {
    searchByComparators: searchBy.map(({ comparator }) => comparator ?? ""),
    searchByDisjunctives: searchBy.map(({ disjunctive }) => disjunctive ?? null),
    searchByEncoding: searchBy.map(({ value }) => (Array.isArray(value) ? "array" : null)),
    searchByFieldKeys: searchBy.map(({ fieldKey }) => fieldKey ?? null),
    searchByFields: searchBy.map(({ field }) => field),
    searchBySpecial: searchBy.map(({ elemMatch }) => (elemMatch ? "email" : null)),
    searchByValues: searchBy.map(({ value = null }) => (value instanceof Date ? value.toISOString() : value)),
    searchByTypes: searchBy.map(({ type }) => type ?? null),
    sortByFields: sortBy.map(({ field }) => field),
    sortByOrders: sortBy.map(({ order }) => order),
    limit,
    skip: skip || undefined,
  };
  return stringify(query, { arrayFormat: "index" });
}
