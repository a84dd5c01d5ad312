/*
 * Shows the times of one day as a list, with buttons to turn to the day before or after. The slots
 * pass through `mergeBusySlots`, after which free ones become buttons and busy ones plain text.
 * The component holds no state of its own: the day, the chosen slot and the highlighted one come
 * in as props, and clicks and pointer moves go out through callbacks.
 */
import type TimeSlot from "korvessa-collections/models/meetings/time-slot";
import type { ChosenSlot } from "korvessa-ui/components/meetings/private-meetings/helpers";
import { FormattedMeetingDay } from "korvessa-ui/components/shared/formatted-meeting-day";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { Community } from "korvessa-ui/contexts/community";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { TIME_WITH_SHORT_ZONE } from "korvessa-utilities/common/date-time/time-format";
import type { Moment } from "korvessa-utilities/common/dates";
import { omit, sortBy } from "korvessa-vendor/lodash";

export type TimePickerProps = Readonly<{
  timeSlots?: readonly TimeSlot[] | undefined;
  timeSlot?: ChosenSlot | undefined;
  calendarDayInTimeZone: Moment;
  hasMoreBackward: boolean;
  hasMoreForward: boolean;
  onGoBackward: () => void;
  onGoForward: () => void;
  onChange: (slot: Omit<TimeSlot, "_id" | "unavailable" | "setUnavailable" | "isSame">) => void;
  timeSlotHighlightedId?: string | null | undefined;
  setTimeSlotHighlightedId: (id: string | null) => void;
  community: Community;
  styleName: StyleName;
}>;

/**
 * For merged busy slots, `timeSlot` is the first of them and `duration` the sum of all, so it can
 * exceed the slot's own length.
 */
type Entry = Readonly<{ timeSlot: TimeSlot; duration: number }>;

/** Free slots one by one; busy ones that follow each other are one entry. */
export function mergeBusySlots(timeSlots: readonly TimeSlot[]): Entry[] {
  const entries: Entry[] = [];
  // The plus sign turns the start into milliseconds. Where two slots start together, the shorter
  // comes first. `sortBy` returns a new array, so the one passed in keeps its order.
  for (const timeSlot of sortBy(timeSlots, [({ startsAtInTimeZone }) => +startsAtInTimeZone, "duration"])) {
    const last = entries.at(-1);
    // Only a busy slot right after a busy entry is added to it; a free one in between starts a new
    // entry. Busy slots of 30 and 45 minutes become one of 75.
    if (timeSlot.unavailable && last?.timeSlot.unavailable)
      entries[entries.length - 1] = { ...last, duration: last.duration + timeSlot.duration };
    else entries.push({ timeSlot, duration: timeSlot.duration });
  }
  return entries;
}

/**
 * 45 gives "45m busy", 105 gives "1h 45m busy" and 120 gives "2h 0m busy".
 */
const busyText = (minutes: number): string =>
  `${minutes >= 60 ? `${Math.floor(minutes / 60)}h ${minutes % 60}` : minutes}m busy`;

type DayButtonProps = Readonly<{ icon: string; label: string; isActive: boolean; onClick: () => void }>;

/**
 * `aria-disabled` leaves the button focusable, so the focus is not lost when the last day is
 * reached. It also still takes clicks, so `onClick` has to cope with there being no further day.
 */
const DayButton = ({ icon, label, isActive, onClick }: DayButtonProps) => (
  <button
    type="button"
    className={isActive ? undefined : "m-inactive"}
    aria-label={label}
    aria-disabled={!isActive}
    onClick={onClick}
  >
    <Icon name={icon} />
  </button>
);

/** The times of one day at which a private meeting can begin. */
export function TimePicker({
  timeSlots = [],
  timeSlot: chosen,
  calendarDayInTimeZone,
  hasMoreBackward,
  hasMoreForward,
  onGoBackward,
  onGoForward,
  onChange,
  timeSlotHighlightedId,
  setTimeSlotHighlightedId,
  community,
  styleName,
}: TimePickerProps) {
  const format = useDateTimeFormatter({ customTimeFormat: TIME_WITH_SHORT_ZONE });
  const entries = mergeBusySlots(timeSlots);
  return (
    <div data-cy="time-picker">
      <div {...styleName("days")}>
        <DayButton
          icon="far fa-chevron-left"
          label="Day before"
          isActive={hasMoreBackward}
          onClick={onGoBackward}
        />
        <FormattedMeetingDay date={calendarDayInTimeZone} separator=", " aria-live="polite" />
        <DayButton
          icon="far fa-chevron-right"
          label="Day after"
          isActive={hasMoreForward}
          onClick={onGoForward}
        />
      </div>
      <p {...styleName("timeSlotsNote")}>
        {entries.length > 0 ? "Available time slots:" : "No available time slots"}
      </p>
      <ul {...styleName("timeSlots")}>
        {entries.map(({ timeSlot, duration }) => {
          const { _id, unavailable: _unavailable, startsAtInTimeZone } = timeSlot;
          // Without a button a busy time can be neither highlighted nor chosen. The key is the
          // `_id` of the first merged slot.
          if (timeSlot.unavailable)
            return (
              <li key={_id} {...styleName("timeSlotBusy")}>
                {busyText(duration)}
              </li>
            );
          // Only the `_id` counts: a chosen time whose id is not among these slots leaves every
          // button unpressed.
          const isChosen = chosen?._id === _id;
          return (
            <li key={_id}>
              <button
                type="button"
                {...styleName(
                  "timeSlot",
                  isChosen && "m-active",
                  timeSlotHighlightedId === _id && "m-highlighted",
                )}
                aria-pressed={isChosen}
                onMouseEnter={() => setTimeSlotHighlightedId(_id)}
                onMouseLeave={() => setTimeSlotHighlightedId(null)}
                onClick={() => {
                  // A finger does not leave what it has touched.
                  setTimeSlotHighlightedId(null);
                  // The caller receives a new object without the id and the busy mark, not the
                  // `TimeSlot` itself.
                  onChange(omit(timeSlot, ["_id", "unavailable"]));
                }}
              >
                {format(community.getDateTimeInTimeZone(startsAtInTimeZone), { showTime: true })}
              </button>
            </li>
          );
        })}
      </ul>
    </div>
  );
}
