/*
 * Tests which day an agenda opens on: that of its first listed meeting, or else the one its skip
 * falls on.
 */
import { firstDay } from "korvessa-ui/components/paginable/agenda";
import { expect, test } from "vitest";

const day = (date: string, count: number) => ({ startsAt: new Date(`${date}T00:00`), count });
/**
 * The first day covers places 0 to 10, so a skip of 11 lands on index 1 (11 + 7 > 11).
 */
const calendar = { publicMeetingsDaysInTimeZone: [day("2030-05-01", 11), day("2030-05-02", 7)] };

test.each([
  ["the day of its page before anything has come", 11, [], 1],
  [
    "the day of its first meeting, also while the page before it comes",
    0,
    [{ startsAt: "2030-05-02T09:00" }],
    1,
  ],
  ["the first day at its beginning", 0, [{ startsAt: "2030-05-01T09:00" }], 0],
])("an agenda begins with %s", (_what, skip, meetings, index) => {
  const listed = meetings.map(({ startsAt }) => ({ startsAt: new Date(startsAt) }));
  expect(firstDay({ calendar, skip }, listed)).toBe(index);
});
