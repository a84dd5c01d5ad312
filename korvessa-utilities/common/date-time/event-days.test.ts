/*
 * Spells out spans of days in both orders: what the two ends share, be it the month or the year,
 * is written once.
 */
import { expect, test } from "vitest";
import { describeEventDays } from "korvessa-utilities/common/date-time/event-days";

/**
 * The Z fixes the times to UTC, whatever zone the machine has.
 */
const at = (date: string): Date => new Date(`${date}:00Z`);

// In the second row 22:30 UTC is 00:30 of the next day in Berlin, so both ends fall on 13 May.
test.each([
  ["2027-05-12T07:00", "2027-05-14T15:00", "Europe/Berlin", "12 – 14 May 2027", "May 12 – 14, 2027"],
  ["2027-05-12T22:30", "2027-05-13T15:00", "Europe/Berlin", "13 May 2027", "May 13, 2027"],
  ["2027-05-30T07:00", "2027-06-01T15:00", undefined, "30 May – 1 June 2027", "May 30 – June 1, 2027"],
  [
    "2027-12-31T07:00",
    "2028-01-01T15:00",
    "UTC",
    "31 December 2027 – 1 January 2028",
    "December 31, 2027 – January 1, 2028",
  ],
])("from %s to %s in %s is %s, or %s", (startsAt, endsAt, timeZone, dayFirst, monthFirst) => {
  const event = { startsAt: at(startsAt), endsAt: at(endsAt), timeZone };
  expect(describeEventDays({ ...event, isUSDateFormat: false })).toBe(dayFirst);
  expect(describeEventDays(event)).toBe(monthFirst);
});

test("an event without a date has no days, one without an end has one", () => {
  expect(describeEventDays({})).toBe("");
  expect(describeEventDays({ startsAt: at("2027-05-12T07:00") })).toBe("May 12, 2027");
});
