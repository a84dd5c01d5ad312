/*
 * Checks which clock a community's times are shown by, its own or the attendee's, with the
 * browser's guessed time zone replaced by a fixed one.
 */
import Community from "korvessa-collections/models/communities/community";
import moment from "korvessa-utilities/common/dates";
import { expect, test, vi } from "vitest";

/**
 * Hoisted because vi.mock runs before the imports. The mock hands out this same object, so a test
 * can switch isAdmin.
 */
const site = vi.hoisted(() => ({ isAdmin: false }));
vi.mock("korvessa-utilities/lib/admin/is-admin", () => site);

test("times are shown by the attendee's clock where the community wants it, never to its administrators", () => {
  vi.spyOn(moment.tz, "guess").mockReturnValue("Asia/Tokyo");
  const hour = (useAttendeeTimeZone: boolean) =>
    new Community({ _id: "fair", timeZone: "Europe/Berlin", useAttendeeTimeZone })
      .getDateTimeInTimeZone(new Date("2030-05-01T10:00Z"))
      .hour();
  // 10:00 UTC in May is 12:00 in Berlin and 19:00 in Tokyo.
  expect([hour(false), hour(true)]).toEqual([12, 19]);
  site.isAdmin = true;
  expect(hour(true)).toBe(12);
  site.isAdmin = false;
});

test.each(["Pacific/Honolulu", "Europe/Berlin", "Pacific/Auckland"])(
  "what has no hour is on the event's day also for an attendee in %s",
  (zone) => {
    vi.spyOn(moment.tz, "guess").mockReturnValue(zone);
    const fair = new Community({ _id: "fair", timeZone: "Europe/Berlin", useAttendeeTimeZone: true });
    // Berlin's midnight is noon of 30 April in Honolulu, so a plain conversion would show the
    // wrong day. The date has to stay and only the zone change.
    const day = fair.getDayInTimeZone(moment.tz("2030-05-01", "Europe/Berlin"));
    expect(day.format("YYYY-MM-DD HH:mm")).toBe("2030-05-01 00:00");
    expect(day.tz()).toBe(zone);
  },
);
