/*
 * Checks how entries of a calendar are made from meetings and slots, how far its days reach, how
 * many entries stand at once, on which days an entry is shown and how dates are written. Nothing
 * is drawn: the helpers, the localizer and the formats are called directly. Times given as moments
 * are in a fixed zone, and those given as dates are in the machine's own, since the calendar works
 * with dates that know no zone.
 */
import Meeting from "korvessa-collections/models/meetings/meeting";
import { formatsOf } from "korvessa-ui/components/shared/calendar/formats";
import {
  countAtOnce,
  getMaxTime,
  getMinTime,
  transformToEvents,
} from "korvessa-ui/components/shared/calendar/helpers";
import type { GenericEntity } from "korvessa-ui/components/shared/calendar/helpers";
import { localizerFrom } from "korvessa-ui/components/shared/calendar/localizer";
import moment from "korvessa-utilities/common/dates";
import { expect, test } from "vitest";

/**
 * Takes day and time together, as "02 15:00". With a named zone, the hours expected below are
 * those of that zone's clocks, wherever the tests run.
 */
const at = (time: string) => moment.tz(`2027-03-${time}`, "Asia/Tokyo");
const period = (start: string, end: string) => ({ startsAt: at(start), endsAt: at(end) });

/**
 * An entity counts as a meeting only if it has a `collectionName`, so a real model is built here
 * and the times are laid over it. A plain object, like the slot below, becomes a generic entry.
 */
const meeting = (name: string, start: string, end: string, more: object = {}) =>
  Object.assign(new Meeting({ _id: name, name }, { _name: "meetings" }), {
    startsAtInTimeZone: at(start),
    endsAtInTimeZone: at(end),
    ...more,
  });

test("an entry stands where the event's clocks are, and knows how many overlap it", () => {
  // Has both an end and a duration to show that the duration wins: 15:00 and 45 minutes give
  // 15:45, not 18:00.
  const slot: GenericEntity = {
    _id: "slot",
    title: "Free",
    startsAtInTimeZone: at("02 15:00"),
    endsAtInTimeZone: at("02 18:00"),
    duration: 45,
  };
  const participants = [
    { firstName: "Ada", lastName: "Lovelace", companyName: "Engines" },
    { firstName: "Ben", lastName: "Carter" },
  ];
  const events = transformToEvents(
    [
      meeting("long", "02 09:00", "02 12:00", { tracks: [{ color: "#123456" }] }),
      meeting("within", "02 10:00", "02 11:00"),
      meeting("after", "02 12:00", "02 13:00", { isPrivate: true, participants }),
      undefined,
      slot,
    ],
    { view: "day", onJoin: "join" },
  );
  // "long" counts only itself, because neither of its ends lies inside "within"; "within" begins
  // inside "long" and so counts 2. "after" begins at 12:00, just as "long" ends, which is no
  // overlap. The undefined entity is dropped, and only meetings have a count.
  expect(events.map(({ title, start, count }) => [title, start?.getHours(), count])).toEqual([
    ["long", 9, 1],
    ["within", 10, 2],
    ["after - Ada Lovelace (Engines), Ben Carter", 12, 1],
    ["Free", 15, undefined],
  ]);
  expect(events[0]).toMatchObject({ trackColor: "#123456", view: "day", context: { onJoin: "join" } });
  expect(events[3]).toMatchObject({ type: "GENERIC", end: new Date(2027, 2, 2, 15, 45) });
});

/**
 * Early and late by the time of day, not by date: `early` is on the 3rd and `late` on the 2nd. So
 * a result can take its date from one period and its time from the other.
 */
const early = period("03 09:30", "03 11:00");
const late = period("02 14:00", "02 22:15");

test.each([
  ["the first hour", getMinTime([early, late]), "02 09:00"],
  ["an hour before it", getMinTime([early, late], { minOffsetHours: 1 }), "02 08:00"],
  ["no time of the day before", getMinTime([early, late], { minOffsetHours: 10 }), "02 09:00"],
  ["the last end", getMaxTime([early, late]), "03 22:15"],
  ["the latest of the last hour", getMaxTime([late, period("03 20:00", "03 22:45")]), "03 22:45"],
  ["no time of the day after", getMaxTime([early, late], { maxOffsetHours: 2 }), "03 23:59"],
])("the calendar's days reach to %s", (_, time, expected) => {
  // An offset that would leave the day is not applied in part: 9 is less than 10, so the start
  // stays at 09:00, while 22 + 2 passes 23 and gives 23:59.
  expect(time.format("DD HH:mm")).toBe(expected);
});

test("a day is as wide as its fullest moment needs", () => {
  const entries = ["02 09:00 02 10:00", "02 09:30 02 11:00", "02 10:00 02 12:00", "02 23:00 03 01:00"];
  const events = entries.map((entry) => {
    const [start, end] = [entry.slice(0, 8), entry.slice(9)].map((time) =>
      moment(`2027-03-${time}`).toDate(),
    );
    return { start: start ?? new Date(0), end: end ?? new Date(0) };
  });
  // On the 2nd the entry that ends at 10:00 is over when another begins then, so the count stays
  // at 2. The entry from 23:00 to 01:00 counts on both days, and the hour 17 has no effect.
  expect([1, 2, 3].map((day) => countAtOnce(events, new Date(2027, 2, day, 17)))).toEqual([0, 2, 1]);
});

test("with a night's meeting the days are whole", () => {
  // Only the time is compared, because for a period over midnight the result has the date of the
  // present day.
  expect(getMaxTime([period("02 22:00", "03 02:00")]).format("HH:mm")).toBe("23:59");
});

test.each([
  ["until midnight", "02 22:00", "03 00:00", 0, ["02"]],
  ["through the night", "02 22:00", "03 00:30", 0, ["02", "03"]],
  ["until after midnight, where days are seen from nine on,", "02 22:00", "03 00:30", 9 * 60, ["02"]],
  ["through the night, where days are seen from nine on,", "02 22:00", "03 09:30", 9 * 60, ["02", "03"]],
  ["at midnight, for no time", "03 00:00", "03 00:00", 0, ["03"]],
])("what takes place %s stands on its own days", (_, start, end, firstMinute, days) => {
  const on = (time: string): Date => new Date(`2027-03-${time.replace(" ", "T")}`);
  const localizer = localizerFrom(firstMinute);
  const isOn = (day: string): boolean => localizer.inRange(on(`${day} 00:00`), on(start), on(end), "day");
  // With days seen from 09:00 on, an end at 00:30 is over before the 3rd is shown, but one at
  // 09:30 is not. An entry of no length at midnight keeps its day, since that day does not begin
  // after it.
  expect(["01", "02", "03", "04"].filter(isOn)).toEqual(days);
});

test.each([
  [undefined, "ddd, MMM D", "May 30 – June 5"],
  [true, "ddd, MMM D", "May 30 – June 5"],
  [false, "ddd, D MMM", "30 May – 5 June"],
])("with isUSDateFormat %s the calendar's days read %s, and a week %s", (isUSDateFormat, pattern, week) => {
  const { dayHeaderFormat, dayRangeHeaderFormat } = formatsOf({ isUSDateFormat });
  const range = { start: new Date(2027, 4, 30), end: new Date(2027, 5, 5) };
  expect([dayHeaderFormat, dayRangeHeaderFormat(range)]).toEqual([pattern, week]);
});
