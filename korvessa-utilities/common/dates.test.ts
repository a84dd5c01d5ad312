/*
 * Checks date helpers against fixed times: moving a clock time between zones, telling whether a
 * meeting is on, and printing dates, durations, spans and roles. Some tests set the system time,
 * which is given back after each.
 */
import { afterEach, expect, test, vi } from "vitest";
import moment, {
  forceTimeZoneKeepingSameDate,
  isHappeningNow,
  transformMomentToDate,
} from "korvessa-utilities/common/dates";
import { LONG_YEAR, SHORT_WEEKDAY, STANDARD } from "korvessa-utilities/common/date-time/date-format";
import { TimeFormatWithZone, formatDuration } from "korvessa-utilities/common/date-time/time-format";
import { formatRelativeTime } from "korvessa-utilities/i18n/date-time";
import { formatMembershipRole } from "korvessa-utilities/i18n/roles";
import { createIntl } from "korvessa-vendor/react-intl";

/**
 * No translations are handed in, so each text falls back to its default; the silent `onError`
 * keeps the reports of that out of the output.
 */
const intl = createIntl({ locale: "en", onError: () => undefined });

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test("a zoned date keeps its clock time on a plain date and in another zone", () => {
  const date = moment.tz("2026-03-04 21:30", "YYYY-MM-DD HH:mm", "Asia/Tokyo");
  expect(transformMomentToDate(date)).toEqual(new Date(2026, 2, 4, 21, 30));
  // 21:30 stays 21:30, now in New York, which is 02:30 UTC on the next day. The moment itself
  // changes.
  expect(forceTimeZoneKeepingSameDate(date, "America/New_York").toISOString()).toBe(
    "2026-03-05T02:30:00.000Z",
  );
});

test("a meeting is under way from its start up to its end, with the given grace", () => {
  const meeting = { startsAt: new Date(10 * 60_000), endsAt: new Date(20 * 60_000) };
  const atMinute = (minute: number, ...grace: number[]) => {
    vi.setSystemTime(minute * 60_000);
    return isHappeningNow(meeting, ...grace);
  };
  // The start belongs to the meeting, the end does not.
  expect([9, 10, 19, 20].map((minute) => atMinute(minute))).toEqual([false, true, true, false]);
  // Grace of 5 minutes before and 2 after widens 10 to 20 into 5 to 22, again without its last
  // minute.
  expect([4, 5, 21, 22].map((minute) => atMinute(minute, 5, 2))).toEqual([false, true, true, false]);
  // Without an end a meeting is never under way.
  expect(isHappeningNow({ startsAt: new Date(0) })).toBe(false);
});

test.each([
  [STANDARD, "03/04/2025", "04/03/2025"],
  [LONG_YEAR, "March 4, 2025", "4 March, 2025"],
  [SHORT_WEEKDAY, "Tue, Mar 4", "Tue, 4 Mar"],
])("the pattern %o prints both ways", ({ usFormat, format }, us, elsewhere) => {
  const date = moment.tz("2025-03-04T16:05", "America/New_York");
  expect([date.format(usFormat), date.format(format)]).toEqual([us, elsewhere]);
  // Early March is still winter time in New York, hence EST.
  expect(date.format(TimeFormatWithZone.AMPM)).toBe("4:05 PM EST");
});

test.each([
  [0, "0 min"],
  [59, "59 min"],
  [60, "1 hour"],
  [61, "1 hour 1 min"],
  [125, "2 hours 5 mins"],
])("%i minutes are %s", (minutes, text) => expect(formatDuration(minutes)).toBe(text));

test("spans and roles are told in the user's language", () => {
  const now = Date.now();
  expect(formatRelativeTime({ from: now - 3 * 86_400_000 }, intl)).toEqual({
    isPast: true,
    value: "3 days ago",
  });
  // An empty span counts as past.
  expect(formatRelativeTime({ from: now, to: now }, intl, { numeric: "auto" })).toEqual({
    isPast: true,
    value: "now",
  });
  expect(formatRelativeTime({ from: now + 3_600_000, to: now }, intl)).toEqual({
    isPast: false,
    value: "in 1 hour",
  });
  // A speaker reads as accepted, and a role without a text of its own comes back unchanged.
  const roles = ["speaker", "unresponded", "declined", "tradeShowHost"];
  expect(roles.map((role) => formatMembershipRole(role, intl))).toEqual([
    "accepted",
    "not responded",
    "declined",
    "tradeShowHost",
  ]);
});
