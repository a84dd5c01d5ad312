/*
 * Checks the rules for private meeting times: which slots are merged, which day opens, who counts
 * as busy, which lengths are offered and how a start is kept in the form. The functions are called
 * directly, without rendering a component. The tests share the helpers `at` and `meeting`, which
 * place times on one day in one time zone.
 */
import { openCache } from "imports/startup/client/open-cache";
import "korvessa-collections/collections";
import Meeting from "korvessa-collections/models/meetings/meeting";
import TimeSlot from "korvessa-collections/models/meetings/time-slot";
import TimeSlotSet from "korvessa-collections/models/meetings/time-slot-set";
import {
  busyTimes,
  dayToOpen,
  durationTimes,
  fromFormStart,
  mergedMeetingEvents,
  toFormStart,
} from "korvessa-ui/components/meetings/private-meetings/helpers";
import { mergeBusySlots } from "korvessa-ui/components/meetings/private-meetings/time-picker";
import moment from "korvessa-utilities/common/dates";
import { expect, test } from "vitest";

openCache();

const ZONE = "Asia/Tokyo";
/**
 * Tokyo has no daylight saving time, so adding days or hours never shifts the clock in these
 * tests.
 */
const at = (time: string) => moment.tz(`2030-05-01 ${time}`, ZONE);

/**
 * The times are put on the finished model, and `more` comes last, so a test can add or replace
 * fields. The name starts with "Secret" to make it evident if a title leaks into what others see.
 */
const meeting = (_id: string, from: string, until: string, more: object = {}) =>
  Object.assign(new Meeting({ _id, name: `Secret ${_id}` }, { _name: "meetings" }), {
    startsAtInTimeZone: at(from),
    endsAtInTimeZone: at(until),
    ...more,
  });

test("busy slots that follow each other are one entry, free ones are offered one by one", () => {
  const slots = [
    ["11:00", 30, false],
    ["09:00", 30, true],
    ["09:30", 45, true],
    ["10:30", 30, true],
    ["11:30", 30, false],
  ] as const;
  const made = slots.map(([time, duration, isBusy]) => {
    const slot = new TimeSlot(new TimeSlotSet({ _id: "set", duration }), at(time), duration);
    slot.setUnavailable(isBusy);
    return slot;
  });
  const entries = mergeBusySlots(made).map(({ timeSlot, duration }) => [
    timeSlot.startsAtInTimeZone.format("HH:mm"),
    duration,
  ]);
  // The slots are given out of order. Sorted, the three busy ones come first and their lengths add
  // up to 30 + 45 + 30 = 105; the two free ones stay apart although they touch.
  expect(entries).toEqual([
    ["09:00", 105],
    ["11:00", 30],
    ["11:30", 30],
  ]);
});

test("times are offered from the first day on which everybody is free, unless a day is wanted that has some", () => {
  const offered = (day: number, unavailable: boolean) => ({
    startsAtInTimeZone: at("09:00").add(day, "days"),
    unavailable,
  });
  const slots = [offered(0, true), offered(1, false), offered(2, false)];
  expect(dayToOpen(slots)).toBe("2030-05-02");
  // A wanted day wins as soon as it has slots, even if they are all busy. In the next case 30
  // April has none, so the second wish is taken.
  expect(dayToOpen(slots, undefined, "2030-05-01")).toBe("2030-05-01");
  expect(dayToOpen(slots, "2030-04-30", "2030-05-03")).toBe("2030-05-03");
  expect(dayToOpen([offered(0, true)])).toBeUndefined();
});

test("others' meetings show only when they are busy; what overlaps is one time", () => {
  const others = [
    meeting("c", "14:00", "15:00"),
    meeting("b", "09:30", "10:30"),
    meeting("a", "09:00", "10:00"),
    meeting("edited", "11:00", "12:00"),
    meeting("canceled", "12:00", "13:00", { canceledAt: new Date() }),
  ];
  // a and b overlap and become 09:00 to 10:30. The edited meeting is left out by its id, the
  // canceled one by `canceledAt`.
  const shown = mergedMeetingEvents(others, { meetingId: "edited" }).map((event) => [
    event.title,
    event.startsAtInTimeZone?.format("HH:mm"),
    event.endsAtInTimeZone?.format("HH:mm"),
  ]);
  expect(shown).toEqual([
    ["Busy", "09:00", "10:30"],
    ["Busy", "14:00", "15:00"],
  ]);
});

test("a time is taken by the meetings of all who come; at a booth only when nobody there is free", () => {
  const people = {
    meetings: [meeting("own", "09:00", "10:00")],
    recipientMeetings: [meeting("theirs", "10:00", "11:00")],
    allStaffBusyEvents: [meeting("staff", "11:00", "12:00")],
  };
  const idsOf = (given: typeof people & { organizationProfile?: object }) =>
    busyTimes(given).map(({ _id }) => _id);
  expect(idsOf(people)).toEqual(["own", "theirs"]);
  // The mere presence of a profile, even an empty object, swaps the recipients' meetings for those
  // of the staff.
  expect(idsOf({ ...people, organizationProfile: {} })).toEqual(["own", "staff"]);
});

test("lengths come from the time slots, in order and once", () => {
  expect(
    durationTimes([{ duration: 30 }, { duration: 20, allowCustomDuration: true }, { duration: 30 }]),
  ).toEqual([15, 20, 30, 45, 60]);
});

test("the form keeps a start by the event's clocks", () => {
  const start = at("00:30");
  // 00:30 in Tokyo is 15:30 of the day before in UTC, so without the conversion both the date and
  // the time would differ.
  expect(toFormStart(start.clone().utc(), ZONE)).toEqual({ date: "05/01/2030", time: "12:30 AM" });
  expect(fromFormStart(toFormStart(start, ZONE), ZONE).valueOf()).toBe(start.valueOf());
});
