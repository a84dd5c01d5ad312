/*
 * Checks that localDates turns date texts into dates by the event's clocks at the top, in nested
 * fields and under dotted names, and leaves names and null alone.
 */
import { localDates } from "imports/manage/event-dates";
import { expect, test } from "vitest";

// New York is four hours behind UTC in May, so 09:00 there is 13:00Z. The first row has a third
// value because a day alone ends at its last millisecond; with a time, the end equals the start.
test.each([
  ["2027-05-04", "2027-05-04T04:00:00Z", "2027-05-05T03:59:59.999Z"],
  ["2027-05-04T09:00", "2027-05-04T13:00:00Z"],
  ["2027-05-04 9:00", "2027-05-04T13:00:00Z"],
  ["2027-05-04 09:00:30", "2027-05-04T13:00:30Z"],
  ["2027-05-04T09:00:00.000Z", "2027-05-04T09:00:00Z"],
  ["2027-05-04T09:00:00+02:00", "2027-05-04T07:00:00Z"],
])(
  "%s in a file of fields is meant by the clocks of the event, wherever it stands",
  (text, start, end = start) => {
    const given = {
      name: text,
      startsAt: text,
      gameSettings: { endsAt: text },
      "gameSettings.startsAt": text,
    };
    expect(localDates(given, "America/New_York")).toEqual({
      name: text,
      startsAt: new Date(start),
      gameSettings: { endsAt: new Date(end) },
      "gameSettings.startsAt": new Date(start),
    });
  },
);

test("what can be read as two dates, or as none, is refused; what is removed is none", () => {
  for (const text of ["04/05/2027", "2027-05", "2027-02-30", "4 May"])
    expect(() => localDates({ gameSettings: { startsAt: text } }, "Europe/Oslo")).toThrow(
      `"${text}" is no date`,
    );
  expect(localDates({ endsAt: null }, "Europe/Oslo")).toEqual({ endsAt: null });
});
