/*
 * Draws the bar above an agenda: a tab for each day that has a start, and optional controls for
 * the calendar view and the exports. The calendar supplies the days, and activeIndex picks the one
 * that is marked. A click on a tab runs through DayLink to skip, which tells onQuickSkip and then
 * scrolls the agenda, and after that to onDayChange. A custom comparison decides when the memoized
 * bar is drawn again.
 */
import type { AgendaManager } from "korvessa-ui/components/meetings/agenda-manager";
import { DayLink } from "korvessa-ui/components/meetings/controls/day-link";
import { DaySwitcherControls } from "korvessa-ui/components/meetings/controls/day-switcher-controls";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { SkipTo } from "korvessa-ui/components/shared/quick-skipper/letters/letter";
import type { Moment } from "korvessa-utilities/common/dates";
import { AGENDA_VIEWS_TYPES } from "korvessa-utilities/constants/agenda";
import type { AgendaViewType } from "korvessa-utilities/constants/agenda";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { clsx } from "korvessa-vendor/clsx";
import { isEqual } from "korvessa-vendor/lodash";
import { memo } from "korvessa-vendor/react";

/**
 * Either field is enough to place a day; startOf prefers the ready-made start of the day.
 */
type Day = Readonly<{ startsAt?: Moment; startOfStartsAt?: Moment }>;
type Skip = (target: SkipTo<Date>) => void;

/** The days of an event as its clocks have them. */
type Calendar = Readonly<{
  publicMeetingsDays?: readonly unknown[] | undefined;
  publicMeetingsDaysInTimeZone?: readonly Day[] | undefined;
  privateMeetingsDaysInTimeZone?: readonly Day[] | undefined;
}>;

type Props = Readonly<{
  PaginableManager: Pick<AgendaManager, "scrollToDay">;
  /** The place of the day that is in view; -1 for none. */
  activeIndex?: number | undefined;
  agendaView?: string | null | undefined;
  calendar?: Calendar | null | undefined;
  dayVisibility: boolean;
  /** Shows the days that are open to private meetings. */
  isPrivate?: boolean | undefined;
  showAttendeeControls?: boolean | undefined;
  /** Whether people may change to the calendar. */
  hasViewSwitch?: boolean | undefined;
  onDayChange?: Skip | undefined;
  onQuickSkip?: Skip | undefined;
  setAgendaView?: ((view: AgendaViewType) => void) | undefined;
}>;

/**
 * Days are compared by their instants, so new Moment objects for the same days cause no drawing.
 * Props that are not compared, such as the callbacks and isPrivate, do not cause one by
 * themselves. The bar then keeps those it was last drawn with, so a prop that must take effect
 * alone has to be added here.
 */
const isSame = (previous: Props, next: Props): boolean =>
  previous.dayVisibility === next.dayVisibility &&
  previous.activeIndex === next.activeIndex &&
  previous.hasViewSwitch === next.hasViewSwitch &&
  isEqual(
    previous.calendar?.publicMeetingsDaysInTimeZone?.map(({ startsAt }) => startsAt?.valueOf()),
    next.calendar?.publicMeetingsDaysInTimeZone?.map(({ startsAt }) => startsAt?.valueOf()),
  ) &&
  isEqual(
    previous.calendar?.privateMeetingsDaysInTimeZone?.map(({ startsAt }) => startsAt?.valueOf()),
    next.calendar?.privateMeetingsDaysInTimeZone?.map(({ startsAt }) => startsAt?.valueOf()),
  );

/**
 * The clone matters because startOf changes a Moment in place, and the calendar's own value must
 * stay as it is.
 */
const startOf = ({ startsAt, startOfStartsAt }: Day): Moment | undefined =>
  startOfStartsAt ?? startsAt?.clone().startOf("day");

/** The days of an agenda as tabs, and what else can be done with it. */
export const DaySwitcher = memo(function DaySwitcher({
  PaginableManager,
  activeIndex = -1,
  calendar,
  dayVisibility,
  isPrivate,
  showAttendeeControls = false,
  hasViewSwitch = true,
  onDayChange,
  onQuickSkip,
  setAgendaView,
}: Props) {
  const publicDays = calendar?.publicMeetingsDaysInTimeZone ?? [];
  // The public days decide whether there is a bar at all, also for a private agenda. With the days
  // hidden, the admin site gets nothing, while others keep the bar without its tabs.
  if (publicDays.length === 0 || (!dayVisibility && isAdmin)) return null;
  const days = isPrivate ? (calendar?.privateMeetingsDaysInTimeZone ?? []) : publicDays;
  // The default of -1 finds no day, so no tab is marked.
  const active = days[activeIndex] && startOf(days[activeIndex]);
  // The date is sent in UTC: a day that starts at midnight at +02:00 goes out as 22:00Z of the day
  // before.
  const skip: Skip = (target) => {
    onQuickSkip?.(target);
    PaginableManager.scrollToDay({ date: target.value.toISOString() });
  };
  return (
    <div className={clsx("dayswitcher", !dayVisibility && "m-no-days")}>
      {dayVisibility && (
        <ul aria-label="Days">
          {days.map((day, index) => {
            // A day without any start gets no tab, but the index still counts it, so the targets
            // stay in step with activeIndex.
            const start = startOf(day);
            return (
              start && (
                <DayLink
                  key={start.valueOf()}
                  active={active?.isSame(start) ?? false}
                  startsAt={start}
                  index={index}
                  onQuickSkip={skip}
                  onDayChange={onDayChange}
                />
              )
            );
          })}
        </ul>
      )}
      {showAttendeeControls && (
        <div className="dayswitcher_controls">
          {hasViewSwitch && (
            <button
              type="button"
              className="m-tertiary m-icon-only"
              aria-label="Change to calendar view"
              onClick={() => setAgendaView?.(AGENDA_VIEWS_TYPES.CALENDAR.value)}
            >
              <Icon name="far fa-calendar-alt" />
            </button>
          )}
          <DaySwitcherControls isPrivate={isPrivate} setAgendaView={setAgendaView} />
        </div>
      )}
    </div>
  );
}, isSame);
