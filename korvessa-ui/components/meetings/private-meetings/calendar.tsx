import type { ChosenSlot } from "korvessa-ui/components/meetings/private-meetings/helpers";
import { meetingEvents, mergedMeetingEvents } from "korvessa-ui/components/meetings/private-meetings/helpers";
import { ActivePrivateMeetingsDaysWeek } from "korvessa-ui/components/shared/calendar/agenda/active-days-view";
import { Calendar } from "korvessa-ui/components/shared/calendar/calendar";
import type {
  CalendarEntity,
  CalendarEvent,
  GenericEntity,
} from "korvessa-ui/components/shared/calendar/helpers";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { transformMomentToDate } from "korvessa-utilities/common/dates";
import type { Moment } from "korvessa-utilities/common/dates";
import { CALENDAR_VIEWS_TYPES } from "korvessa-utilities/constants/agenda";
import { useMemo } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Meeting = RecordIn<"meetings">;

export type PrivateMeetingCalendarProps = Readonly<{
  calendar?: RecordIn<"meetings-calendars"> | null | undefined;
  community: Community;
  meetings?: readonly Meeting[] | undefined;
  recipientMeetings?: readonly Meeting[] | undefined;
  /** When nobody at a booth has time. */
  allStaffBusyEvents?: readonly Meeting[] | undefined;
  personId?: string | null | undefined;
  /** The meeting that is being edited. */
  meetingId?: string | null | undefined;
  timeSlot?: ChosenSlot | undefined;
  /** Of one line of the calendar, in minutes. */
  step?: number | undefined;
  selectedDay?: Moment | undefined;
  /** The meeting that is being arranged. */
  newMeeting?: CalendarEntity | undefined;
  /** On phones it takes turns with the free times. */
  showsCalendar?: boolean | undefined;
  className?: string | undefined;
  minTime?: Date | undefined;
  maxTime?: Date | undefined;
  "data-m"?: string | undefined;
}>;

type Hours = Pick<PrivateMeetingCalendarProps, "minTime" | "maxTime">;

const views = { [CALENDAR_VIEWS_TYPES.ACTIVE_DAYS]: ActivePrivateMeetingsDaysWeek };

type Hover = (event: CalendarEvent) => void;
const isHover = (value: unknown): value is Hover => typeof value === "function";

const EventWrapper = ({ event, children }: PropsWithChildren<Readonly<{ event: CalendarEvent }>>) => {
  const { onEventMouseOver, onEventMouseLeave } = event.context;
  return (
    <div
      style={{ display: "contents" }}
      onMouseOver={() => isHover(onEventMouseOver) && onEventMouseOver(event)}
      onMouseLeave={() => isHover(onEventMouseLeave) && onEventMouseLeave(event)}
    >
      {children}
    </div>
  );
};

const components = { eventWrapper: EventWrapper };
const propsOfEvent = ({ className }: CalendarEvent) => ({ className });

/** The calendar would draw a night's event at the edge of the hours that it shows. */
function isWithinHours(
  { startsAtInTimeZone: start, endsAtInTimeZone: end }: GenericEntity,
  hours: Hours,
): boolean {
  const { minTime, maxTime } = hours;
  if (!start || !end || !minTime || !maxTime) return true;
  // By the clock: on a day on which it changes, midnight is an hour further away.
  const on = (day: Moment, time: Date): Moment =>
    day.clone().startOf("day").set({ hour: time.getHours(), minute: time.getMinutes() });
  return [start, end].some((day) => start.isBefore(on(day, maxTime)) && end.isAfter(on(day, minTime)));
}

/** The days for private meetings, with the times at which the member and those who are invited are busy. */
export function PrivateMeetingCalendar({
  calendar,
  community,
  meetings,
  recipientMeetings,
  allStaffBusyEvents,
  personId,
  meetingId,
  timeSlot,
  step = 15,
  selectedDay,
  newMeeting,
  showsCalendar = false,
  className,
  ...rest
}: PrivateMeetingCalendarProps) {
  const { minTime, maxTime } = rest;
  const entities = useMemo(
    () => [
      ...[
        ...meetingEvents(meetings, { timeSlot, meetingId }),
        ...meetingEvents(allStaffBusyEvents, {
          timeSlot,
          meetingId,
          className: "rbc-participants-busy blocked-period",
        }),
        ...mergedMeetingEvents(recipientMeetings, { personId, timeSlot, meetingId }),
      ].filter((event) => isWithinHours(event, { minTime, maxTime })),
      newMeeting,
    ],
    [
      meetings,
      allStaffBusyEvents,
      recipientMeetings,
      newMeeting,
      timeSlot,
      meetingId,
      personId,
      minTime,
      maxTime,
    ],
  );
  const first = calendar?.privateMeetingsStartsAtInTimeZone ?? community.getDateTimeInTimeZone();
  const start = timeSlot?.startsAtInTimeZone;
  // The chosen day is marked as today is. Its end lies below the hours that are shown, so the line of the present does too.
  const getNow = (): Date => {
    const now = community.getDateTimeInTimeZone();
    const isElsewhere = selectedDay && !selectedDay.isSame(now, "day");
    return transformMomentToDate(isElsewhere ? selectedDay.clone().endOf("day") : now);
  };
  return (
    <Calendar
      // The library scrolls, and puts the days over their columns, only when it begins: hidden, it can do neither.
      key={`${start?.valueOf()} ${showsCalendar}`}
      {...rest}
      {...(start && {
        scrollToTime: transformMomentToDate(start.clone().subtract(3 * step, "minutes")),
      })}
      getNow={getNow}
      entities={entities}
      calendar={calendar}
      className={className}
      components={components}
      date={transformMomentToDate(first)}
      elementProps={rest["data-m"] ? { "data-m": rest["data-m"] } : {}}
      eventPropGetter={propsOfEvent}
      step={step}
      timeslots={Math.max(Math.round(60 / step), 1)}
      toolbar={false}
      view={CALENDAR_VIEWS_TYPES.ACTIVE_DAYS}
      views={views}
    />
  );
}
