import { formatsOf } from "korvessa-ui/components/shared/calendar/formats";
import { transformToEvents } from "korvessa-ui/components/shared/calendar/helpers";
import type { CalendarEntity, CalendarEvent } from "korvessa-ui/components/shared/calendar/helpers";
import { localizerFrom } from "korvessa-ui/components/shared/calendar/localizer";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useInterval } from "korvessa-ui/hooks/use-interval";
import moment, { transformMomentToDate } from "korvessa-utilities/common/dates";
import { CALENDAR_TIMESLOTS, CALENDAR_VIEWS_TYPES } from "korvessa-utilities/constants/agenda";
import type { CalendarViewType } from "korvessa-utilities/constants/agenda";
import { Calendar as KitCalendar, withDragAndDrop } from "korvessa-vendor/react-big-calendar";
import type { CalendarProps as KitProps } from "korvessa-vendor/react-big-calendar";
import { useMemo, useState } from "korvessa-vendor/react";
import type { ComponentType, ElementType, ReactNode } from "korvessa-vendor/react";

type Kit = KitProps<CalendarEvent>;
type Prepared = "events" | "localizer" | "formats" | "min" | "max";

export type CalendarProps = Partial<
  Omit<Kit, Prepared | "views" | "view" | "defaultView" | "onView" | "components">
> &
  Readonly<{
    entities?: readonly (CalendarEntity | null | undefined)[] | undefined;
    /** Each view by its name, with the component of those that the calendar does not know. */
    views?: readonly string[] | Readonly<Record<string, boolean | ComponentType<never>>> | undefined;
    view?: CalendarViewType | undefined;
    defaultView?: CalendarViewType | undefined;
    onView?: ((view: CalendarViewType) => void) | undefined;
    /** What is drawn by others: "toolbar", "eventWrapper" …; for one view under its name. */
    components?: Readonly<Record<string, ElementType | Readonly<Record<string, ElementType>>>> | undefined;
    /** Between these times of the day the calendar shows its days. */
    minTime?: Date | undefined;
    maxTime?: Date | undefined;
    /** The days on which the event has meetings, for the view of active days. */
    calendar?: object | null | undefined;
    publicMeetingsDays?: readonly object[] | undefined;
    /** Draws the calendar. */
    CalendarView?: ComponentType<Kit> | undefined;
  }>;

const MINUTE = 60_000;

/**
 * Meetings and other times by month, week or day, or on the active days alone; by the event's clocks. What else the page
 * gives reaches the library and, as their `context`, those who draw the events.
 */
export function Calendar<More extends object>(props: CalendarProps & More): ReactNode;
export function Calendar({
  entities = [],
  date,
  defaultView = CALENDAR_VIEWS_TYPES.ACTIVE_DAYS,
  view,
  views,
  step = 30,
  timeslots = CALENDAR_TIMESLOTS,
  minTime,
  maxTime,
  onNavigate,
  onView,
  components,
  publicMeetingsDays,
  calendar,
  className,
  CalendarView = KitCalendar,
  ...rest
}: CalendarProps): ReactNode {
  // The library's types know only its own views.
  const View: ElementType = CalendarView;
  const community = useCommunity();
  const getNow = (): Date => transformMomentToDate(community?.getDateTimeInTimeZone() ?? moment());
  // The library moves the line of the present by itself, but only within the day on which it was drawn.
  const [, setToday] = useState(() => getNow().toDateString());
  useInterval(() => setToday(getNow().toDateString()), MINUTE);
  const firstMinute = minTime ? minTime.getHours() * 60 + minTime.getMinutes() : 0;
  const localizer = useMemo(() => localizerFrom(firstMinute), [firstMinute]);
  const given = {
    getNow,
    ...rest,
    ...(date ? { date } : { defaultDate: getNow() }),
    ...(view ? { view } : { defaultView }),
    ...(views && { views }),
    ...(onNavigate && { onNavigate }),
    ...(onView && { onView }),
    ...(minTime && { min: minTime }),
    ...(maxTime && { max: maxTime }),
    step,
    timeslots,
    components,
    publicMeetingsDays,
    calendar,
    className,
    // What has no time yet has no place here either, and the library cannot draw it.
    events: transformToEvents(entities, { ...rest, view }).filter(({ start, end }) => start && end),
    formats: formatsOf(community),
    localizer,
    selectable: true,
    // What happens at once stands side by side, so that each can be read.
    dayLayoutAlgorithm: "no-overlap",
    showMultiDayTimes: true,
  };
  return <View {...given} />;
}

const Movable = withDragAndDrop<CalendarEvent>(KitCalendar);

/** The same with events that can be moved. */
export const CalendarWithDnD = <More extends object>(props: CalendarProps & More) => (
  <Calendar {...props} CalendarView={Movable} />
);

export default Calendar;
