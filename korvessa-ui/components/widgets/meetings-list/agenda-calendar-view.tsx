/*
 * Draws the agenda's meetings as a calendar within AgendaView. The component holds the chosen view
 * and the date, derives from the meetings the hours to show and how many run at once on a day, and
 * passes all this to Calendar. The toolbar is drawn by the calendar, so what it needs for
 * switching the agenda's view reaches it through a context.
 */
import { ActivePublicMeetingsDaysWeek } from "korvessa-ui/components/shared/calendar/agenda/active-days-view";
import { CalendarPopOver } from "korvessa-ui/components/shared/calendar/agenda/pop-over";
import { Calendar } from "korvessa-ui/components/shared/calendar/calendar";
import { countAtOnce, getMaxTime, getMinTime } from "korvessa-ui/components/shared/calendar/helpers";
import type { CalendarEvent } from "korvessa-ui/components/shared/calendar/helpers";
import { CalendarToolbar } from "korvessa-ui/components/shared/calendar/toolbar";
import type { ToolbarProps } from "korvessa-ui/components/shared/calendar/toolbar";
import type { AgendaProps } from "korvessa-ui/components/widgets/meetings-list/agenda-props";
import { AgendaView } from "korvessa-ui/components/widgets/meetings-list/agenda-view";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import { isLight } from "korvessa-utilities/common/color";
import { transformMomentToDate } from "korvessa-utilities/common/dates";
import { CALENDAR_VIEWS_TYPES } from "korvessa-utilities/constants/agenda";
import { clsx } from "korvessa-vendor/clsx";
import { createContext, useContext, useMemo, useState } from "korvessa-vendor/react";
import type { ComponentProps, PropsWithChildren } from "korvessa-vendor/react";

const { ACTIVE_DAYS, DAY } = CALENDAR_VIEWS_TYPES;

const VIEWS = { month: true, week: true, day: true, [ACTIVE_DAYS]: ActivePublicMeetingsDaysWeek };
/**
 * Phones get no other view to choose, in line with the one that is forced on them below.
 */
const ON_PHONES = { day: true };

/** The calendar gives its toolbar no properties of the agenda. */
const Switch = createContext<Pick<ToolbarProps, "agendaView" | "setAgendaView" | "hasViewSwitch">>({});

/**
 * The context is spread last, so its values win over properties of the same name from the
 * calendar.
 */
const Toolbar = (props: ComponentProps<typeof CalendarToolbar>) => (
  <CalendarToolbar {...props} {...useContext(Switch)} />
);

type EventProps = PropsWithChildren<Readonly<{ event: CalendarEvent }>>;

const Event = ({ event, children }: EventProps) => (
  <CalendarPopOver event={event}>{children}</CalendarPopOver>
);

/** Without a track an event must not look as if it had one. */
const TRACKLESS = {
  backgroundColor: "color-mix(in srgb, var(--ink) 14%, var(--ground))",
  color: "var(--ink)",
} as const;

/** Events have the colour of their track. */
const colored = ({ trackColor }: CalendarEvent) => ({
  style: trackColor
    ? { backgroundColor: trackColor, color: isLight(trackColor) ? "#000" : "#fff" }
    : TRACKLESS,
});

/**
 * Made once, outside the component: a function created during a draw would count as a new
 * component, and the toolbar and the events would be mounted again each time.
 */
const components = { toolbar: Toolbar, eventWrapper: Event };

/** The day with which the calendar opens: today, or the first one if nothing takes place today. */
function firstDate({ community, calendar }: AgendaProps): Date {
  // Today is meant by the event's clocks, as the days it is compared with are in that time zone
  // too.
  const now = community.getDateTimeInTimeZone();
  const days = calendar?.publicMeetingsDaysInTimeZone?.flatMap(({ startsAt }) => startsAt ?? []) ?? [];
  // For an event of three days, the second day opens with itself, while any time before or after
  // the event opens with the first. If no day is known, it is today.
  return transformMomentToDate(days.find((day) => day.isSame(now, "day")) ?? days[0] ?? now);
}

/** The agenda as a calendar, by the event's clocks. */
function AgendaCalendarView(props: AgendaProps) {
  const { agendaView, setAgendaView, attributes, calendar, meetings, widgetConfig } = props;
  const { isMobile } = useDeviceData({ name: "AgendaCalendarView" });
  const [chosen, setView] = useState(widgetConfig.defaultDesktopCalendarView ?? ACTIVE_DAYS);
  // A phone overrides the choice without erasing it, so the chosen view is back as soon as the
  // device no longer counts as mobile.
  const view = isMobile ? DAY : chosen;
  // Given as a function, so the first date is worked out on the first draw only; after that the
  // date changes by navigation.
  const [date, setDate] = useState(() => firstDate(props));
  // Who has come by the address of a view that is not the usual one finds the way back.
  const hasViewSwitch = widgetConfig.showSwitch !== false || widgetConfig.defaultView !== agendaView;
  // Stays the same object while its parts do, since a new one would redraw the toolbar each time.
  const switching = useMemo(
    () => ({ agendaView, setAgendaView, hasViewSwitch }),
    [agendaView, setAgendaView, hasViewSwitch],
  );
  // A meeting without a start or an end counts neither for the hours nor for how many run at once,
  // though the calendar still receives it among its entities.
  const periods = meetings.flatMap(({ startsAtInTimeZone: startsAt, endsAtInTimeZone: endsAt }) =>
    startsAt && endsAt ? [{ startsAt, endsAt }] : [],
  );
  // Converted here once per draw, because dayPropGetter uses the whole list again for each day it
  // is asked about.
  const times = periods.map(({ startsAt, endsAt }) => ({
    start: transformMomentToDate(startsAt),
    end: transformMomentToDate(endsAt),
  }));
  // The earliest and latest time are given only if there is at least one period. Otherwise there
  // is nothing to derive them from; spreading false adds no properties, and the calendar keeps its
  // own limits.
  return (
    <AgendaView {...props}>
      <Switch value={switching}>
        <div
          className={clsx("agenda-calendar", view === ACTIVE_DAYS && "m-active-days")}
          aria-busy={props.isLoading}
        >
          <Calendar
            entities={meetings}
            {...{ attributes, calendar, components, date }}
            publicMeetingsDays={calendar?.publicMeetingsDaysInTimeZone}
            eventPropGetter={colored}
            dayPropGetter={(day) => ({ style: { "--at-once": countAtOnce(times, day) } })}
            views={isMobile ? ON_PHONES : VIEWS}
            view={view}
            onView={setView}
            onNavigate={(next) => setDate(next)}
            {...(periods.length > 0 && {
              minTime: transformMomentToDate(getMinTime(periods)),
              maxTime: transformMomentToDate(getMaxTime(periods)),
            })}
          />
        </div>
      </Switch>
    </AgendaView>
  );
}

export default AgendaCalendarView;
