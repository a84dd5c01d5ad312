import type { Fields } from "korvessa-platform/ejson";
import type { Aggregation, Aggregations } from "korvessa-utilities/korvessa-statistics/search";
import dates from "korvessa-utilities/common/dates";
import { get, mapValues, maxBy, pick, sortBy } from "korvessa-vendor/lodash";

type Documents = readonly Readonly<Fields>[];
type Of<Name extends string> = Extract<Aggregation, Readonly<Record<Name, unknown>>>;

const valuesOf = (document: Readonly<Fields>, field: string): unknown[] =>
  [get(document, field.replace(/\.keyword$/, ""))]
    .flat()
    .filter((value) => value !== undefined && value !== null);

/** The documents of each key, in the order in which the keys first appear. */
function group<Key>(documents: Documents, keysOf: (document: Readonly<Fields>) => readonly Key[]) {
  const groups = new Map<Key, Readonly<Fields>[]>();
  for (const document of documents)
    for (const key of new Set(keysOf(document))) {
      const others = groups.get(key);
      if (others) others.push(document);
      else groups.set(key, [document]);
    }
  return groups;
}

function byValue(documents: Documents, { terms: { field, size }, aggs }: Of<"terms">) {
  const buckets = [...group(documents, (document) => valuesOf(document, field))].map(([key, some]) => ({
    key,
    doc_count: some.length,
    ...aggregate(some, aggs),
  }));
  return { buckets: sortBy(buckets, [({ doc_count }) => -doc_count, "key"]).slice(0, size) };
}

const DAY = 86_400_000;
/** So many the engine answers at most. Devices tell when something happened, and may name any year. */
const MOST_DAYS = 65_536;

function byDay(documents: Documents, { date_histogram: { field, time_zone }, aggs }: Of<"date_histogram">) {
  /** The day in the calendar, as if it were that of UTC: where clocks change at midnight, days begin at one, or twice. */
  const dayOf = (date: unknown): number =>
    dates
      .tz(date instanceof Date ? date : null, time_zone)
      .utc(true)
      .startOf("day")
      .valueOf();
  const groups = group(documents, (document) => valuesOf(document, field).map(dayOf));
  const days = [...groups.keys()];
  const first = Math.min(...days);
  const last = Math.min(Math.max(...days), first + MOST_DAYS * DAY);
  const buckets: Fields[] = [];
  let count = 0;
  // Days without any document belong to it too.
  for (let day = first; day <= last; day += DAY) {
    const some = groups.get(day) ?? [];
    const start = dates.utc(day).tz(time_zone, true);
    count += some.length;
    buckets.push({
      key: start.valueOf(),
      key_as_string: start.toISOString(true).replace("+00:00", "Z"),
      doc_count: some.length,
      ...aggregate(some, aggs, count),
    });
  }
  return { buckets };
}

/** Computes what the search engine would answer, for documents that are all at hand. */
export const aggregate = (documents: Documents, aggs: Aggregations = {}, countSoFar = 0): Fields =>
  mapValues(aggs, (wanted): unknown => {
    if ("terms" in wanted) return byValue(documents, wanted);
    if ("date_histogram" in wanted) return byDay(documents, wanted);
    if ("cumulative_sum" in wanted) return { value: countSoFar };
    if ("cardinality" in wanted) {
      const { field } = wanted.cardinality;
      return { value: group(documents, (document) => valuesOf(document, field)).size };
    }
    const { sort, _source } = wanted.top_hits;
    const latest = maxBy(documents, (document) => Number(get(document, Object.keys(sort[0] ?? {}))));
    return { hits: { hits: latest ? [{ _source: pick(latest, _source) }] : [] } };
  });
