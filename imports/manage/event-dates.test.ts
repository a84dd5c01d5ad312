import { localDates } from "imports/manage/event-dates";
import { expect, test } from "vitest";

test.each([
  ["a whole day", "2027-05-04", "2027-05-03T22:00:00Z", "2027-05-04T21:59:59.999Z"],
  ["a time", "2027-05-04T09:00", "2027-05-04T07:00:00Z", "2027-05-04T07:00:00Z"],
])("%s in a file of fields is meant by the clocks of the event", (_, text, startsAt, endsAt) => {
  const given = { name: "Tides", startsAt: text, endsAt: text };
  expect(localDates(given, "Europe/Oslo")).toEqual({
    startsAt: new Date(startsAt),
    endsAt: new Date(endsAt),
  });
});

test("a date with a time zone of its own stays as it is, and so does what is no date", () => {
  expect(localDates({ startsAt: "2027-05-04T09:00:00+01:00", endsAt: null }, "Europe/Oslo")).toEqual({});
});
