import type TimeSlot from "korvessa-collections/models/meetings/time-slot";
import type { GenericEntity } from "korvessa-ui/components/shared/calendar/helpers";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import moment from "korvessa-utilities/common/dates";
import type { Moment, MomentInput } from "korvessa-utilities/common/dates";
import { DATE_FORMAT, TIME_FORMAT } from "korvessa-utilities/constants/dates";
import { sortBy, uniq } from "korvessa-vendor/lodash";

export const RECIPIENTS_STEP = "recipients";
export const TIME_STEP = "time";
/** On phones, where the calendar has no room beside the free times. */
export const CALENDAR_STEP = "calendar";
export const DETAILS_STEP = "details";

export type Step = typeof RECIPIENTS_STEP | typeof TIME_STEP | typeof CALENDAR_STEP | typeof DETAILS_STEP;

type Meeting = RecordIn<"meetings">;
type Period = Readonly<{
  startsAtInTimeZone?: Moment | undefined;
  endsAtInTimeZone?: Moment | undefined;
}>;

/** The time that somebody has chosen. One that was arranged otherwise belongs to no set of time slots. */
export type ChosenSlot = Readonly<
  Partial<Pick<TimeSlot, "_id" | "timeSlotSetId" | "locationsIds" | "allowCustomDuration">> &
    Pick<TimeSlot, "duration" | "startsAtInTimeZone" | "endsAtInTimeZone">
>;

/** The start as the meeting's form has it: by the clocks of the event, wherever the member is. */
export function toFormStart(at: MomentInput, timeZone = "UTC"): Readonly<{ date: string; time: string }> {
  const local = moment(at).tz(timeZone);
  return { date: local.format(DATE_FORMAT), time: local.format(TIME_FORMAT) };
}

export const fromFormStart = (
  { date, time }: Readonly<{ date: string; time: string }>,
  timeZone = "UTC",
): Moment => moment.tz(`${date} ${time}`, `${DATE_FORMAT} ${TIME_FORMAT}`, timeZone);

/** How long a meeting can be where members choose that themselves, besides the lengths of the slots. */
const CUSTOM_DURATIONS = [15, 30, 45, 60];

/** The lengths for which there are time slots, in minutes. */
export const durationTimes = (
  sets: readonly Readonly<{ duration?: number | undefined; allowCustomDuration?: boolean | undefined }>[],
): number[] =>
  sortBy(
    uniq(
      sets.flatMap(({ duration, allowCustomDuration }) => [
        ...(duration ? [duration] : []),
        ...(allowCustomDuration ? CUSTOM_DURATIONS : []),
      ]),
    ),
  );

/** Whether two periods have time in common. One may begin when the other ends. */
export const overlaps = (one: Period, other: Period): boolean =>
  Boolean(
    one.startsAtInTimeZone?.isBefore(other.endsAtInTimeZone) &&
    one.endsAtInTimeZone?.isAfter(other.startsAtInTimeZone),
  );

export const dayOf = ({ startsAtInTimeZone }: Pick<ChosenSlot, "startsAtInTimeZone">): string =>
  startsAtInTimeZone.format("YYYY-MM-DD");

type Offered = Pick<TimeSlot, "startsAtInTimeZone" | "unavailable">;

/** The first of the wanted days that still has time slots, else the first day on which everybody has time. */
export function dayToOpen(
  slots: readonly Offered[],
  ...wanted: readonly (string | undefined)[]
): string | undefined {
  const days = new Set(slots.map(dayOf));
  const free = slots.find(({ unavailable }) => !unavailable);
  return wanted.find((day) => day && days.has(day)) ?? (free && dayOf(free));
}

type Busy = Meeting & Required<Pick<Meeting, "startsAtInTimeZone" | "endsAtInTimeZone">>;

/** The meetings that keep people busy: those with a time that take place, without the one that is being moved. */
const busyMeetings = (meetings: readonly Meeting[] = [], meetingId?: string | null): Busy[] =>
  meetings.filter(
    (meeting): meeting is Busy =>
      meeting._id !== meetingId &&
      !meeting.canceledAt &&
      meeting.startsAtInTimeZone !== undefined &&
      meeting.endsAtInTimeZone !== undefined,
  );

type People = Readonly<{
  meetings?: readonly Meeting[] | undefined;
  recipientMeetings?: readonly Meeting[] | undefined;
  /** Where the whole staff of a booth is invited, one of them is enough. */
  organizationProfile?: object | undefined;
  allStaffBusyEvents?: readonly Meeting[] | undefined;
}>;

/** When a meeting cannot take place: its maker or somebody who is invited has another one. */
export const busyTimes = (people: People, meetingId?: string | null): Busy[] => [
  ...busyMeetings(people.meetings, meetingId),
  ...busyMeetings(
    people.organizationProfile ? people.allStaffBusyEvents : people.recipientMeetings,
    meetingId,
  ),
];

type Shown = Readonly<{
  timeSlot?: ChosenSlot | undefined;
  meetingId?: string | null | undefined;
  className?: string | undefined;
}>;

const conflictOf = (period: Period, timeSlot: ChosenSlot | undefined): string | false =>
  timeSlot !== undefined && overlaps(period, timeSlot) && "m-conflict";

const classes = (...names: readonly (string | false | undefined)[]): string =>
  names.filter(Boolean).join(" ");

/** The member's own meetings, or other times that have a name. Those in the way of the chosen time are marked. */
export const meetingEvents = (
  meetings: readonly Meeting[] | undefined,
  { timeSlot, meetingId, className = "m-own" }: Shown,
): GenericEntity[] =>
  busyMeetings(meetings, meetingId).map((meeting) => {
    const { _id, name, startsAtInTimeZone, endsAtInTimeZone } = meeting;
    return {
      _id,
      title: name || "Busy",
      startsAtInTimeZone,
      endsAtInTimeZone,
      className: classes(className, conflictOf(meeting, timeSlot)),
    };
  });

/** When somebody who is invited is busy. It does not tell with what, and times that overlap are one. */
export function mergedMeetingEvents(
  meetings: readonly Meeting[] | undefined,
  { timeSlot, meetingId, personId }: Shown & Readonly<{ personId?: string | null | undefined }>,
): GenericEntity[] {
  const others = busyMeetings(meetings, meetingId).filter((meeting) => {
    const own = personId ? meeting.getMembershipFor({ personId }) : undefined;
    return !own || own.includesDeclinedRole();
  });
  const merged: Readonly<{ _id: string; startsAtInTimeZone: Moment; endsAtInTimeZone: Moment }>[] = [];
  for (const { _id, startsAtInTimeZone, endsAtInTimeZone } of sortBy(others, "startsAtInTimeZone")) {
    const last = merged.at(-1);
    if (last && startsAtInTimeZone.isBefore(last.endsAtInTimeZone))
      merged[merged.length - 1] = {
        ...last,
        endsAtInTimeZone: moment.max(last.endsAtInTimeZone, endsAtInTimeZone),
      };
    else merged.push({ _id: `busy-${_id}`, startsAtInTimeZone, endsAtInTimeZone });
  }
  return merged.map((period) => ({
    ...period,
    title: "Busy",
    className: classes("rbc-participants-busy", conflictOf(period, timeSlot)),
  }));
}
