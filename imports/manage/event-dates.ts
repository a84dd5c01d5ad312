import moment from "korvessa-utilities/common/dates";

const FORMS = ["YYYY-MM-DD", "YYYY-MM-DD[T]HH:mm", "YYYY-MM-DD HH:mm"];

const read = (text: string, timeZone: string): moment.Moment => {
  const date = moment.tz(text, FORMS, true, timeZone);
  if (!date.isValid()) throw new Error(`"${text}" is no date: write it as in 2027-05-04 or 2027-05-04T09:00`);
  return date;
};

type Dates = Readonly<{ startsAt: Date; endsAt: Date }>;

/** When an event begins and ends by the clocks of its place. A day without a time is meant as a whole. */
export function readEventDates(starts: string, ends: string, timeZone: string): Dates {
  if (!moment.tz.zone(timeZone))
    throw new Error(`"${timeZone}" is no time zone: write it as in Europe/Berlin or America/New_York`);
  const startsAt = read(starts, timeZone).toDate();
  const end = read(ends, timeZone);
  const endsAt = (ends.length > "YYYY-MM-DD".length ? end : end.endOf("day")).toDate();
  if (endsAt <= startsAt) throw new Error(`The event cannot end (${ends}) before it starts (${starts})`);
  return { startsAt, endsAt };
}
