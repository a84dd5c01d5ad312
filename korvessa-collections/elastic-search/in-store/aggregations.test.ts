/*
 * Checks the daily figures of `aggregate` where a day is not 24 hours long, and where a date lies
 * absurdly far ahead. The first test spreads one document an hour over three local days and
 * compares their buckets.
 */
import { aggregate } from "korvessa-collections/elastic-search/in-store/aggregations";
import { expect, test } from "vitest";

const HOUR = 3_600_000;

/** How many things happened each day, when one happened each hour. */
const countDays = (timeZone: string, from: string, hours: number): unknown =>
  aggregate(
    Array.from({ length: hours }, (_, hour) => ({ at: new Date(Date.parse(from) + hour * HOUR) })),
    {
      days: {
        date_histogram: { field: "at", fixed_interval: "1d", order: { _key: "asc" }, time_zone: timeZone },
      },
    },
  );

// Each row gives the zone, the midnight that begins the day before the change, the true start of
// the changed day and its length in hours. In Cairo the clocks show 01:00 when 24 hours have
// passed since 22:00Z, which leaves 23 for that day.
test.each([
  // Clocks go from midnight to one.
  ["Africa/Cairo", "2026-04-22T22:00Z", "2026-04-24T01:00:00.000+03:00", 23],
  ["America/Santiago", "2026-09-05T04:00Z", "2026-09-06T01:00:00.000-03:00", 23],
  // They go from one back to midnight.
  ["Atlantic/Azores", "2026-10-24T00:00Z", "2026-10-25T00:00:00.000Z", 25],
  // They go from midnight back to eleven.
  ["Asia/Beirut", "2026-10-22T21:00Z", "2026-10-24T00:00:00.000+03:00", 25],
])("where clocks change at midnight each day has its figure: %s", (timeZone, from, changed, hours) => {
  expect(countDays(timeZone, from, 24 + hours + 24)).toMatchObject({
    days: {
      buckets: [
        { doc_count: 24 },
        { key: Date.parse(changed), key_as_string: changed, doc_count: hours },
        { doc_count: 24 },
      ],
    },
  });
});

test("a day that nobody can have meant does not hold the server", () => {
  // The second date is still valid, but some 99.5 million days after the first, and each day
  // between would need a bucket if their number had no limit.
  const documents = [{ at: new Date("2026-05-04") }, { at: new Date(8.6e15) }];
  const aggs = {
    days: {
      date_histogram: { field: "at", fixed_interval: "1d", order: { _key: "asc" }, time_zone: "UTC" },
    },
  } as const;
  expect(aggregate(documents, aggs)).toMatchObject({ days: { buckets: { 0: { doc_count: 1 } } } });
});
