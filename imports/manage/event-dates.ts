import type { Fields } from "korvessa-platform/ejson";
import moment from "korvessa-utilities/common/dates";
import { textOf } from "korvessa-utilities/common/operation";

const DAY = "YYYY-MM-DD";
const FORMS = [DAY, "YYYY-MM-DD[T]HH:mm", "YYYY-MM-DD HH:mm"];

const read = (text: string, timeZone: string): moment.Moment => {
  const date = moment.tz(text, FORMS, true, timeZone);
  if (!date.isValid()) throw new Error(`"${text}" is no date: write it as in 2027-05-04 or 2027-05-04T09:00`);
  return date;
};

/** The last moment of a day that is meant as a whole. */
const endOf = (date: moment.Moment, text: string): Date =>
  (text.length > DAY.length ? date : date.endOf("day")).toDate();

type Dates = Readonly<{ startsAt: Date; endsAt: Date }>;

/** When an event begins and ends by the clocks of its place. A day without a time is meant as a whole. */
export function readEventDates(starts: string, ends: string, timeZone: string): Dates {
  if (!moment.tz.zone(timeZone))
    throw new Error(`"${timeZone}" is no time zone: write it as in Europe/Berlin or America/New_York`);
  const startsAt = read(starts, timeZone).toDate();
  const endsAt = endOf(read(ends, timeZone), ends);
  if (endsAt <= startsAt) throw new Error(`The event cannot end (${ends}) before it starts (${starts})`);
  return { startsAt, endsAt };
}

/** The event's own dates among fields, where they name no time zone: they are meant by the clocks of its place. */
export function localDates(given: Readonly<Fields>, timeZone: string): Partial<Dates> {
  const dates = (["startsAt", "endsAt"] as const).flatMap((name) => {
    const text = textOf(given, name) ?? "";
    const date = moment.tz(text, FORMS, true, timeZone);
    return date.isValid() ? [[name, name === "endsAt" ? endOf(date, text) : date.toDate()]] : [];
  });
  return Object.fromEntries(dates);
}
