type Event = Readonly<{ startsAt?: unknown; endsAt?: unknown; timeZone?: unknown }>;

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

const textOf = (day: Day, ...parts: readonly (keyof Day)[]): string =>
  parts.map((part) => day[part]).join(" ");

/**
 * "12 – 14 May 2027", in the event's own time zone; nothing while it has no date. The browser's own calendar writes
 * it, since the first page does without the date library.
 */
export function describeEventDays({ startsAt, endsAt, timeZone }: Event): string {
  if (!(startsAt instanceof Date)) return "";
  const dates = calendar(typeof timeZone === "string" ? timeZone : "UTC");
  const dayOf = (date: Date): Day => {
    const parts = new Map(dates.formatToParts(date).map(({ type, value }) => [type, value]));
    return { day: parts.get("day") ?? "", month: parts.get("month") ?? "", year: parts.get("year") ?? "" };
  };
  const first = dayOf(startsAt);
  const last = endsAt instanceof Date ? dayOf(endsAt) : first;
  const end = textOf(last, "day", "month", "year");
  if (textOf(first, "day", "month", "year") === end) return end;
  if (first.year !== last.year) return `${textOf(first, "day", "month", "year")} – ${end}`;
  return `${first.month === last.month ? first.day : textOf(first, "day", "month")} – ${end}`;
}
