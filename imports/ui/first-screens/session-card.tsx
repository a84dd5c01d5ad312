/*
 * Draws one session as a list item: times, linked name, a line with speakers, room and track, and
 * the seats with their button. The times come from useTimes, which other screens can use as well.
 */
import { Seat } from "imports/ui/first-screens/seat";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Prepared } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import { getMeetingUrl } from "korvessa-ui/containers/helpers/meetings/urls";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";

type Meeting = RecordIn<"meetings">;

/** "09:00 – 10:30", as the event's clocks show it. */
export function useTimes(): (meeting: Meeting) => string {
  // The hook runs once for each component, and the function it returns can then be called for any
  // number of meetings, even inside a loop or a condition.
  const formatDate = useDateTimeFormatter();
  return (meeting) => {
    const { startsAtInTimeZone, endsAtInTimeZone } = meeting;
    // A missing time is left out together with the dash: a session that has only a start gives
    // "09:00", and one with neither gives an empty string.
    return [startsAtInTimeZone, endsAtInTimeZone]
      .flatMap((time) => (time ? [formatDate(time, { showTime: true })] : []))
      .join(" – ");
  };
}

type Props = Readonly<{
  meeting: Meeting & Partial<Prepared>;
  membership: RecordIn<"meetings-memberships"> | undefined;
  /**
   * The name to be shown, looked up by the caller; without it the line closes up with no gap.
   */
  room?: string | undefined;
}>;

/** A session of the agenda, with its seats. */
export function SessionCard({ meeting, membership, room }: Props) {
  const timesOf = useTimes();
  // Only the first track gives the card its colour and its name, even if the session has several.
  const [track] = meeting.tracks ?? [];
  // Without a colour the custom property is not set at all, which leaves the choice to the style
  // sheet.
  const colour: Readonly<Record<string, string>> = track?.color ? { "--track": track.color } : {};
  const speakers = (meeting.speakers ?? []).map(({ formattedFullName }) => formattedFullName);
  return (
    <li className="card session" style={colour}>
      <p className="times">{timesOf(meeting)}</p>
      <div>
        <h3>
          <AppLink to={getMeetingUrl(meeting)}>{meeting.name}</AppLink>
        </h3>
        <p>{[speakers.join(", "), room, track?.name].filter(Boolean).join(" · ")}</p>
      </div>
      <Seat meeting={meeting} membership={membership} />
    </li>
  );
}
