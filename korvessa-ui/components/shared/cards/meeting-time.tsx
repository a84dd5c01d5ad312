import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useMinute } from "korvessa-ui/hooks/use-minute";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { SHORT_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import type { Moment } from "korvessa-utilities/common/dates";
import { MEETINGS_ZEMLO_GRACE_PERIODS } from "korvessa-utilities/constants/meetings";

type Meeting = RecordIn<"meetings">;

/** Whoever wants to join a live meeting is let in earlier, and it may end later. */
function isUnderWay(meeting: Meeting): boolean {
  if (meeting.canceledAt || !meeting.startsAt || !meeting.hasStartTime) return false;
  const { JOIN_BEFORE_MINUTES, END_AFTER_MINUTES } = MEETINGS_ZEMLO_GRACE_PERIODS;
  return meeting.enabledForZEMLO
    ? meeting.isHappeningNow(JOIN_BEFORE_MINUTES, END_AFTER_MINUTES)
    : meeting.isHappeningNow();
}

/** What a card says of a meeting that can be entered now, for as long as somebody looks at it. */
export function usePresence(meeting: Meeting): string | undefined {
  useMinute();
  if (!isUnderWay(meeting)) return undefined;
  return meeting.getDurationUntilStart().asMilliseconds() > 0 ? "Starting soon" : "Happening now";
}

/** Whether the time of day alone would not tell when it ends: an exhibition may last for days. */
export const takesDays = (start: Moment, end: Moment | undefined): end is Moment =>
  end !== undefined && end.diff(start, "hours") >= 24;

type Props = Readonly<{ meeting: Meeting; showDay: boolean }>;

/** "Thu, Mar 5 · 10:15 AM – 11:15 AM", as the event's clocks show it. */
export function MeetingTime({ meeting, showDay }: Props) {
  const format = useDateTimeFormatter({ defaultDateFormat: SHORT_WEEKDAY });
  const { startsAtInTimeZone: start, endsAtInTimeZone: end, startsAt } = meeting;
  const day = start ?? meeting.dayInTimeZone;
  // A card without its day stands below a band that names the zone.
  const time = (at: typeof start, isLast: boolean) =>
    at && format(at, { showTime: true, showTimeZone: showDay && isLast });
  const lastDay = start && takesDays(start, end) ? `${format(end, { showDate: true })} · ` : "";
  const parts = [
    showDay && day && format(day, { showDate: true }),
    [time(start, !end), end && `${lastDay}${time(end, true)}`].filter(Boolean).join(" – "),
  ].filter(Boolean);
  if (parts.length === 0) return null;
  return <time dateTime={startsAt?.toISOString()}>{parts.join(" · ")}</time>;
}
