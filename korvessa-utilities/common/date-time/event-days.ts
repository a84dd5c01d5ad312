import moment from "korvessa-utilities/common/dates";

type Event = Readonly<{ startsAt?: unknown; endsAt?: unknown; timeZone?: unknown }>;

/** "12 – 14 May 2027", in the event's own time zone; nothing while it has no date. */
export function describeEventDays({ startsAt, endsAt, timeZone }: Event): string {
  if (!(startsAt instanceof Date)) return "";
  const at = (date: Date) => moment(date).tz(typeof timeZone === "string" ? timeZone : "UTC");
  const first = at(startsAt);
  const last = endsAt instanceof Date ? at(endsAt) : first;
  if (first.isSame(last, "day")) return first.format("D MMMM YYYY");
  const begin = first.format(
    first.isSame(last, "month") ? "D" : first.isSame(last, "year") ? "D MMMM" : "D MMMM YYYY",
  );
  return `${begin} – ${last.format("D MMMM YYYY")}`;
}
