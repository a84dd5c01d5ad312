import type { SearchIndexName } from "korvessa-utilities/constants/search-indexes";

/**
 * What figures ask of the search index, in the search engine's own words. An installation without a search engine
 * answers the same from its store, so whatever is added here has to be added there.
 */
export type Clause =
  | { match: Record<string, string | boolean> }
  | { exists: { field: string } }
  | { range: Record<string, Bounds> }
  | { bool: BoolQuery };

export type Bounds = { gt?: number; gte?: Date; lte?: Date };

export type BoolQuery = {
  must?: Clause[];
  must_not?: Clause[];
  /** At least one of these. Beside `must` the engine has to be told so. */
  should?: Clause[];
  minimum_should_match?: 1;
};

export type Aggregation =
  /** A bucket for each value of a field, the most frequent first. */
  | { terms: { field: string; size: number }; aggs?: Aggregations }
  /** A bucket for each day, from the first to the last. */
  | {
      date_histogram: { field: string; fixed_interval: "1d"; order: { _key: "asc" }; time_zone: string };
      aggs?: Aggregations;
    }
  /** How many different values a field has. */
  | { cardinality: { field: string; precision_threshold: number } }
  /** The sum of the buckets up to this one. */
  | { cumulative_sum: { buckets_path: "_count" } }
  /** Some fields of the latest document. */
  | { top_hits: { size: 1; sort: Record<string, "desc">[]; _source: string[] } };

export type Aggregations = Record<string, Aggregation>;

type SearchHeader = { index: SearchIndexName };
export type SearchBody = { size: 0; query: Clause; aggs?: Aggregations };
export type Search = [header: SearchHeader, body: SearchBody];

/** The answer to one search; its form follows from what was asked. */
export type SearchAnswer = object;
