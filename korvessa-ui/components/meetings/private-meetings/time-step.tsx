/*
 * Lets a member choose the length of a private meeting and then its start, from a list beside a
 * calendar. `useSlots` cuts the sets into slots of the current `duration`, marks those that
 * collide with a meeting, sorts them and drops what has begun. `TimeStep` groups the result by
 * day, decides which day is open and gives that day's slots to both `TimePicker` and `Calendar`.
 * The highlighted slot is shared too: `TimePicker` sets it, and the calendar shows it as the new
 * meeting.
 */
import type TimeSlotSet from "korvessa-collections/models/meetings/time-slot-set";
import { Field } from "korvessa-ui/components/forms/field";
import { PlainAdvancedSelect } from "korvessa-ui/components/forms/formatted/plain/advanced-select";
import type { ChosenSlot } from "korvessa-ui/components/meetings/private-meetings/helpers";
import {
  busyTimes,
  dayOf,
  dayToOpen,
  durationTimes,
  overlaps,
} from "korvessa-ui/components/meetings/private-meetings/helpers";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { Calendar } from "korvessa-ui/containers/meetings/private-meetings/calendar";
import { TimePicker } from "korvessa-ui/containers/meetings/private-meetings/time-picker";
import type { Community } from "korvessa-ui/contexts/community";
import { useFocusInPlace } from "korvessa-ui/hooks/use-focus-return";
import { useMinute } from "korvessa-ui/hooks/use-minute";
import { formatDuration } from "korvessa-utilities/common/date-time/time-format";
import { clone, sortBy, uniqBy } from "korvessa-vendor/lodash";
import { useMemo, useState } from "korvessa-vendor/react";

type Meeting = RecordIn<"meetings">;

export type TimeStepProps = Readonly<{
  calendar?: RecordIn<"meetings-calendars"> | undefined;
  community: Community;
  timeSlotSets: readonly TimeSlotSet[];
  organizationProfile?: RecordIn<"organizations-profiles"> | undefined;
  meetings?: readonly Meeting[] | undefined;
  recipientMeetings?: readonly Meeting[] | undefined;
  allStaffBusyEvents?: readonly Meeting[] | undefined;
  meetingId?: string | undefined;
  recipientsIds: readonly string[];
  duration?: number | undefined;
  timeSlot?: ChosenSlot | undefined;
  onChoose: (slot: Omit<ChosenSlot, "_id">) => void;
  /** On phones the free times and the calendar take turns. */
  showsCalendar: boolean;
  styleName: StyleName;
}>;

/** The slots of this length. Where members choose the length, the set is cut anew. */
const slotsFor = (sets: readonly TimeSlotSet[], community: Community, duration: number | undefined) =>
  sets.flatMap((set) => {
    if (set.duration === duration) return set.timeSlots(community);
    // The length is written to a copy, since the set itself is shared with the rest of the page.
    // For 45 minutes, a fixed set of 30 gives nothing, while one of 20 that allows custom lengths
    // is cut into slots of 45.
    return set.allowCustomDuration ? Object.assign(clone(set), { duration }).timeSlots(community) : [];
  });

type Sources = Pick<
  TimeStepProps,
  | "community"
  | "timeSlotSets"
  | "duration"
  | "meetingId"
  | "meetings"
  | "recipientMeetings"
  | "organizationProfile"
  | "allStaffBusyEvents"
>;

/** All times at which such a meeting can begin, one after the other. Those at which somebody is busy are marked. */
function useSlots({
  community,
  timeSlotSets,
  duration,
  meetingId,
  meetings,
  recipientMeetings,
  organizationProfile,
  allStaffBusyEvents,
}: Sources) {
  // Kept apart from the filter by time below, so that a passing minute does not cut and compare
  // all slots again.
  const slots = useMemo(() => {
    const people = { meetings, recipientMeetings, organizationProfile, allStaffBusyEvents };
    // The meeting that is being edited is left out by its id, otherwise it would block its own
    // time.
    const busy = busyTimes(people, meetingId);
    const all = slotsFor(timeSlotSets, community, duration);
    // Each slot gets a mark, true or false. Touching is no collision: a slot from 09:00 to 09:30
    // stays free beside a meeting that starts at 09:30.
    for (const slot of all) slot.setUnavailable(busy.some((meeting) => overlaps(slot, meeting)));
    // The slots arrive set by set. `dayToOpen` and the list of days rely on the order by time.
    return sortBy(all, ({ startsAtInTimeZone }) => startsAtInTimeZone.valueOf());
  }, [
    community,
    timeSlotSets,
    duration,
    meetingId,
    meetings,
    recipientMeetings,
    organizationProfile,
    allStaffBusyEvents,
  ]);
  // What has begun meanwhile is no longer offered.
  const minute = useMinute();
  // A slot that starts exactly at `minute` is dropped too.
  return useMemo(
    () => slots.filter(({ startsAtInTimeZone }) => startsAtInTimeZone.isAfter(minute)),
    [slots, minute],
  );
}

/** Chooses how long a private meeting takes, and one of the times at which everybody is free. */
export function TimeStep({
  calendar,
  community,
  timeSlotSets,
  organizationProfile,
  meetings,
  recipientMeetings,
  allStaffBusyEvents,
  meetingId,
  recipientsIds,
  duration,
  timeSlot,
  onChoose,
  showsCalendar,
  styleName,
}: TimeStepProps) {
  const ref = useFocusInPlace<HTMLDivElement>();
  const [highlightedId, setHighlightedId] = useState<string | null>(null);
  // Undefined until the member turns to another day; written in the same format that `dayOf`
  // returns.
  const [shownDay, setShownDay] = useState<string>();

  // The current length is added so that the select can show it even when no set offers it: sets of
  // 30 and a meeting of 50 give 30 and 50.
  const durations = durationTimes([...timeSlotSets, ...(duration ? [{ duration }] : [])]);

  const slots = useSlots({
    ...{ community, timeSlotSets, duration, meetingId },
    ...{ meetings, recipientMeetings, organizationProfile, allStaffBusyEvents },
  });
  // One start for each day that has slots, in order of time. Days without slots do not appear.
  const days = uniqBy(slots, dayOf).map(({ startsAtInTimeZone }) => startsAtInTimeZone);
  // The day the member turned to comes first, then that of the chosen time, then the first with a
  // free slot. A day that has lost its slots, perhaps through another duration, is passed over.
  const opened = dayToOpen(slots, shownDay, timeSlot && dayOf(timeSlot));
  // `opened` is undefined when all slots are busy and no wanted day has any. The search then gives
  // -1, which becomes 0, the first day with slots.
  const place = Math.max(
    days.findIndex((day) => day.format("YYYY-MM-DD") === opened),
    0,
  );
  // Without any slots `days` is empty, and the community supplies a day, so that the picker and
  // the calendar still have one to show.
  const day = days[place] ?? community.getDateTimeInTimeZone();
  const ofDay = slots.filter(({ startsAtInTimeZone }) => startsAtInTimeZone.isSame(day, "day"));
  const highlighted = slots.find(({ _id }) => _id === highlightedId);
  // A highlighted slot is previewed in place of the chosen one, which returns once the highlight
  // is gone.
  const shown = highlighted ?? timeSlot;
  const newMeeting = useMemo(
    () =>
      shown && {
        _id: "new-meeting",
        title: "Your meeting",
        startsAtInTimeZone: shown.startsAtInTimeZone,
        endsAtInTimeZone: shown.endsAtInTimeZone,
        className: "m-new-meeting",
      },
    [shown],
  );
  const common = { calendar, community, recipientsIds, timeSlot, timeSlots: ofDay };
  return (
    <div {...styleName("timeStep", showsCalendar && "m-calendar")} ref={ref} tabIndex={-1}>
      <div {...styleName("timeStepSlots")}>
        <label {...styleName("duration")}>
          <span>Duration</span>
          <Field
            name="duration"
            component={PlainAdvancedSelect}
            field={{
              options: durations.map((minutes) => ({ key: minutes, text: formatDuration(minutes) })),
              "aria-label": "Duration",
            }}
          />
        </label>
        <TimePicker
          {...common}
          styleName={styleName}
          calendarDayInTimeZone={day}
          changeDay={(step) => {
            // A step moves through `days`, not the calendar: with slots on Monday and Thursday
            // only, a step of 1 leads from one to the other. Beyond either end there is no entry,
            // and the day stays.
            const next = days[place + step];
            if (next) setShownDay(next.format("YYYY-MM-DD"));
          }}
          hasMore={(step) => days[place + step] !== undefined}
          onChange={onChoose}
          timeSlotHighlightedId={highlightedId}
          setTimeSlotHighlightedId={setHighlightedId}
        />
      </div>
      <div {...styleName("timeStepCalendar")}>
        <Calendar
          {...common}
          allTimeSlotSets={timeSlotSets}
          organizationProfile={organizationProfile}
          {...(organizationProfile && { meetings })}
          meetingId={meetingId}
          selectedDay={day}
          newMeeting={newMeeting}
          showsCalendar={showsCalendar}
        />
      </div>
    </div>
  );
}
