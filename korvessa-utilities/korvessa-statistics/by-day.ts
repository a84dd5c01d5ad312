import { bucketsOf } from "korvessa-utilities/korvessa-statistics/elastic-search-default-filters";
import type { Aggregations, SearchAnswer } from "korvessa-utilities/korvessa-statistics/search";
import type { SearchOptions } from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { get } from "korvessa-vendor/lodash";

/** Groups by the days of the community's clocks. */
export const eachDay = (field: string, { timeZone }: SearchOptions, aggs?: Aggregations) => ({
  date_histogram: {
    field,
    fixed_interval: "1d" as const,
    order: { _key: "asc" as const },
    time_zone: timeZone || "UTC",
  },
  ...(aggs && { aggs }),
});

/** A point of a chart: the day's beginning, and its figure. */
export type DayPoint = Readonly<{ date: string; value: number }>;

/** The points of a chart from the buckets of an answer and where in them the figure stands. */
export const toPoints = (answer: SearchAnswer | undefined, name: string, path: string): DayPoint[] =>
  bucketsOf(answer, name).map((bucket) => ({
    date: String(get(bucket, "key_as_string", "")),
    value: Number(get(bucket, path, 0)),
  }));
