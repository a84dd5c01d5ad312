import { fullNameAndCompany } from "korvessa-collections/models/people/full-name-and-company";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Prepared } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import moment, { transformMomentToDate } from "korvessa-utilities/common/dates";
import type { Moment } from "korvessa-utilities/common/dates";
import { selfNamed } from "korvessa-utilities/constants/table";
import { maxBy, minBy, sortBy } from "korvessa-vendor/lodash";

export const CALENDAR_EVENT_TYPES = selfNamed("MEETING", "TIME_SLOT_SET", "TIME_SLOT", "GENERIC");

type Participant = Readonly<Record<"firstName" | "lastName" | "companyName", string | null | undefined>>;

/** A meeting with what its entry in the calendar tells of it. */
type MeetingEntity = RecordIn<"meetings"> &
  Partial<Prepared> &
  Readonly<{ participants?: readonly Partial<Participant>[] | undefined }>;

/** Anything else that has a time: a slot, or when somebody is busy. */
export type GenericEntity = Readonly<{
  _id: string;
  collectionName?: undefined;
  title?: string | undefined;
  startsAtInTimeZone?: Moment | undefined;
  endsAtInTimeZone?: Moment | undefined;
  /** In minutes. */
  duration?: number | undefined;
  className?: string | undefined;
  type?: keyof typeof CALENDAR_EVENT_TYPES | undefined;
}>;

export type CalendarEntity = MeetingEntity | GenericEntity;

/** What the page has given the calendar, for those who draw its events. */
type Context = Readonly<{ [name: string]: unknown; view?: string | undefined }>;

export type CalendarEvent = Readonly<{
  _id: string;
  title: string;
  /** By the event's clocks: the calendar knows no time zones. */
  start: Date | undefined;
  end: Date | undefined;
  type: keyof typeof CALENDAR_EVENT_TYPES;
  view?: string | undefined;
  context: Context;
  /** Of a meeting: its track's colour, and among how many that overlap it stands. */
  meeting?: MeetingEntity;
  trackColor?: string | null | undefined;
  count?: number;
  className?: string | undefined;
}>;

const toDate = (at: Moment | undefined): Date | undefined => at && transformMomentToDate(at);

/** As numbers: each of a thousand meetings is compared with all others. */
type Times = Readonly<{ start: number; end: number }>;

const timesOf = ({ startsAtInTimeZone, endsAtInTimeZone }: CalendarEntity): Times => ({
  start: startsAtInTimeZone?.valueOf() ?? NaN,
  end: endsAtInTimeZone?.valueOf() ?? NaN,
});

/** Whether a meeting begins or ends with another, or within it. One that lies around the other counts it not. */
function overlaps({ start, end }: Times, other: Times): boolean {
  const isWithin = (time: number): boolean => other.start < time && time < other.end;
  return start === other.start || end === other.end || isWithin(start) || isWithin(end);
}

const isMeeting = (entity: CalendarEntity): entity is MeetingEntity => Boolean(entity.collectionName);

function titleOf({ name = "", isPrivate, participants = [] }: MeetingEntity): string {
  if (!isPrivate || participants.length === 0) return name;
  return `${name} - ${participants.map((participant) => fullNameAndCompany(participant).trim()).join(", ")}`;
}

/** The entries as the calendar draws them. */
export function transformToEvents(
  entities: readonly (CalendarEntity | null | undefined)[],
  { view, ...context }: Context = {},
): CalendarEvent[] {
  const present = entities.filter((entity) => entity !== null && entity !== undefined);
  const times = present.map(timesOf);
  return present.map((entity, index) => {
    const { _id, startsAtInTimeZone, endsAtInTimeZone } = entity;
    const common = { _id, view, context, start: toDate(startsAtInTimeZone) };
    if (isMeeting(entity)) {
      const own = timesOf(entity);
      return {
        ...common,
        title: titleOf(entity),
        end: toDate(endsAtInTimeZone),
        trackColor: entity.tracks?.[0]?.color,
        count: times.filter((other, at) => at === index || overlaps(own, other)).length,
        meeting: entity,
        type: CALENDAR_EVENT_TYPES.MEETING,
      };
    }
    const { title = "", duration, className, type = CALENDAR_EVENT_TYPES.GENERIC } = entity;
    const end = duration ? startsAtInTimeZone?.clone().add(duration, "minutes") : endsAtInTimeZone;
    return { ...common, title, end: toDate(end), className, type };
  });
}

type Period = Readonly<{ startsAt: Moment; endsAt: Moment }>;

const lastMinuteOf = (day: Moment): Moment =>
  day.clone().set({ hour: 23, minute: 59, second: 0, millisecond: 0 });

/** From when on the calendar shows its days: the hour in which the first of all entries begins, or some hours before. */
export function getMinTime(
  periods: readonly Period[],
  { minOffsetHours = 0 }: Readonly<{ minOffsetHours?: number }> = {},
): Moment {
  const starts = periods.map(({ startsAt }) => startsAt);
  const first = minBy(starts, Number);
  if (!first) return moment();
  const hour = Math.min(...starts.map((start) => start.hour()));
  const shown = hour < minOffsetHours ? hour : hour - minOffsetHours;
  return first.clone().set({ hour: shown, minute: 0, second: 0, millisecond: 0 });
}

/** Until when: the latest time of day at which an entry ends, or some hours after it. */
export function getMaxTime(
  periods: readonly Period[],
  { maxOffsetHours = 0 }: Readonly<{ maxOffsetHours?: number }> = {},
): Moment {
  if (periods.some(({ startsAt, endsAt }) => startsAt.day() !== endsAt.day())) return lastMinuteOf(moment());
  const ends = periods.map(({ endsAt }) => endsAt);
  const last = maxBy(ends, Number);
  const latest = maxBy(ends, (end) => 60 * end.hour() + end.minute());
  if (!last || !latest) return moment();
  const hour = latest.hour() + maxOffsetHours;
  return hour > 23
    ? lastMinuteOf(last)
    : last.clone().set({ hour, minute: latest.minute(), second: 0, millisecond: 0 });
}

/** How many entries there are at the fullest moment of a day; all by the event's clocks. */
export function countAtOnce(events: readonly Readonly<Record<"start" | "end", Date>>[], day: Date): number {
  const [from, until] = [moment(day).startOf("day").toDate(), moment(day).endOf("day").toDate()];
  const onDay = events.filter(({ start, end }) => start < until && end > from);
  const ends = sortBy(onDay.map(({ end }) => end.getTime()));
  let over = 0;
  const counts = sortBy(onDay.map(({ start }) => start.getTime())).map((start, before) => {
    while (Number(ends[over]) <= start) over++;
    return before + 1 - over;
  });
  return Math.max(0, ...counts);
}
