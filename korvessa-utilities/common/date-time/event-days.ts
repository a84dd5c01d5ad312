type Event = Readonly<{ startsAt?: unknown; endsAt?: unknown; timeZone?: unknown; isUSDateFormat?: unknown }>;

type Day = Readonly<{ day: string; month: string; year: string }>;

const calendars = new Map<string, Intl.DateTimeFormat>();

function makeCalendar(timeZone: string): Intl.DateTimeFormat {
  try {
    return new Intl.DateTimeFormat("en-GB", { timeZone, day: "numeric", month: "long", year: "numeric" });
  } catch {
    // An old browser does not know the zone: the day is right for most of the world.
    return makeCalendar("UTC");
  }
}

/** Making one takes longer than all that a page asks of it. */
function calendar(timeZone: string): Intl.DateTimeFormat {
  const made = calendars.get(timeZone) ?? makeCalendar(timeZone);
  calendars.set(timeZone, made);
  return made;
}

/**
 * "May 12 – 14, 2027", or "12 – 14 May 2027" where the day comes first, in the event's own time zone; nothing while it
 * has no date. The browser's own calendar writes it, since the first page does without the date library.
 */
export function describeEventDays({ startsAt, endsAt, timeZone, isUSDateFormat }: Event): string {
  if (!(startsAt instanceof Date)) return "";
  const dates = calendar(typeof timeZone === "string" ? timeZone : "UTC");
  const dayOf = (date: Date): Day => {
    const parts = new Map(dates.formatToParts(date).map(({ type, value }) => [type, value]));
    return { day: parts.get("day") ?? "", month: parts.get("month") ?? "", year: parts.get("year") ?? "" };
  };
  const isMonthFirst = isUSDateFormat !== false;
  const short = ({ day, month }: Day): string => (isMonthFirst ? `${month} ${day}` : `${day} ${month}`);
  const full = (date: Day): string => `${short(date)}${isMonthFirst ? "," : ""} ${date.year}`;
  const first = dayOf(startsAt);
  const last = endsAt instanceof Date ? dayOf(endsAt) : first;
  if (full(first) === full(last)) return full(last);
  if (first.year !== last.year) return `${full(first)} – ${full(last)}`;
  if (first.month !== last.month) return `${short(first)} – ${full(last)}`;
  return isMonthFirst ? `${short(first)} – ${last.day}, ${last.year}` : `${first.day} – ${full(last)}`;
}
