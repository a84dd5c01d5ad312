/*
 * Lists sessions in the order given, each with its start, end and day, and marks those that have
 * ended and the one highlighted. It neither sorts nor filters, which is left to the caller.
 */
import type { Session } from "korvessa-ui/components/talk-now/hooks";
import { MONTH_DATE_US, MONTH_DATE_WORLD, TIME_FORMAT } from "korvessa-utilities/constants/dates";
import { clsx } from "korvessa-vendor/clsx";

type Props = Readonly<{
  meetings?: readonly Session[];
  /** The session that is under way, or comes next. */
  highlighted?: Session | undefined;
  isUSDateFormat?: boolean | undefined;
  timeFormat?: string | undefined;
}>;

/** When booths take calls. */
export function TalkNowSessionList({
  meetings = [],
  highlighted,
  isUSDateFormat = false,
  timeFormat = TIME_FORMAT,
}: Props) {
  // Drops the zone from the format: "HH:mm zz" becomes "HH:mm". A format without " zz" stays as it
  // is.
  const time = timeFormat.replace(" zz", "");
  const day = isUSDateFormat ? MONTH_DATE_US : MONTH_DATE_WORLD;
  return (
    <ul className="talk-now-session-list">
      {meetings.map((session) => {
        const { _id, startsAtInTimeZone: start, endsAtInTimeZone: end } = session;
        // The day is that of the end, so a session from 23:00 to 01:00 carries the later date. A
        // missing start or end leaves its place blank.
        return (
          <li
            key={`talk_now_meeting_${_id}`}
            className={clsx(
              "talk-now-session-list-item",
              session.hasEnded(0) && "ended",
              _id === highlighted?._id && "highlighted",
            )}
          >
            {start?.format(time)} - {end?.format(time)}, {end?.format(day)}
          </li>
        );
      })}
    </ul>
  );
}
