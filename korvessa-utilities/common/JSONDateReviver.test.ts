/*
 * Sends each value through JSON text and back with the reviver, and compares what comes out.
 */
import { reviver } from "korvessa-utilities/common/JSONDateReviver";
import { expect, test } from "vitest";

// A time without an offset is local time, so its row builds the date from local parts.
test.each([
  ["2026-03-05T09:30:15.250Z", new Date(Date.UTC(2026, 2, 5, 9, 30, 15, 250))],
  ["2026-03-05T09:30", new Date(2026, 2, 5, 9, 30)],
  ["2026-03-05T09:30:00+02:00", new Date(Date.UTC(2026, 2, 5, 7, 30))],
  ["until 2026-03-05T09:30:00+02:00 at the latest", "until 2026-03-05T09:30:00+02:00 at the latest"],
  ["2026-03-05", "2026-03-05"],
  ["2026-19-39T29:00", "2026-19-39T29:00"],
  [5, 5],
])("%o is read as %o", (value, expected) => {
  expect(JSON.parse(JSON.stringify({ value }), reviver)).toEqual({ value: expected });
});
