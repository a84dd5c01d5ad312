import { fullNameAndCompany } from "korvessa-collections/models/people/full-name-and-company";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Prepared } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import moment, { transformMomentToDate } from "korvessa-utilities/common/dates";
import type { Moment } from "korvessa-utilities/common/dates";
import { selfNamed } from "korvessa-utilities/constants/table";
import { maxBy, minBy } from "korvessa-vendor/lodash";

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

type Times = Pick<CalendarEntity, "startsAtInTimeZone" | "endsAtInTimeZone">;

const toDate = (at: Moment | undefined): Date | undefined => at && transformMomentToDate(at);

/** Whether a meeting begins or ends with another, or within it. One that lies around the other counts it not. */
function overlaps({ startsAtInTimeZone: start, endsAtInTimeZone: end }: Times, other: Times): boolean {
  const { startsAtInTimeZone: from, endsAtInTimeZone: until } = other;
  if (!start || !end || !from) return false;
  if (start.isSame(from) || (until && end.isSame(until))) return true;
  return until !== undefined && (start.isBetween(from, until) || end.isBetween(from, until));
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
  return present.map((entity) => {
    const { _id, startsAtInTimeZone, endsAtInTimeZone } = entity;
    const common = { _id, view, context, start: toDate(startsAtInTimeZone) };
    if (isMeeting(entity))
      return {
        ...common,
        title: titleOf(entity),
        end: toDate(endsAtInTimeZone),
        trackColor: entity.tracks?.[0]?.color,
        count: present.filter((other) => other === entity || overlaps(entity, other)).length,
        meeting: entity,
        type: CALENDAR_EVENT_TYPES.MEETING,
      };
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
