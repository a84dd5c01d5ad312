/*
 * Shows the name of an organisation over a countdown to its calls, with the list of sessions
 * beside it. It keeps no state and fetches nothing: the remaining time, the sessions and the one
 * to highlight come from the parent as props.
 */
import type { Session } from "korvessa-ui/components/talk-now/hooks";
import { TalkNowSessionList } from "korvessa-ui/components/talk-now/session-list";
import { Timer } from "korvessa-ui/components/widgets/meeting-details/timer";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import type { Duration } from "korvessa-utilities/common/dates";

type Props = Readonly<{
  /**
   * Its timeFormat and isUSDateFormat decide how the session list writes times. An undefined
   * isUSDateFormat counts as true, while an explicit false is kept.
   */
  community: Community;
  orgProfile?: RecordIn<"organizations-profiles"> | undefined;
  allSessions: readonly Session[];
  timeUntilStart?: Duration | undefined;
  currentSession?: Session | undefined;
}>;

/** How long it is until the booth takes calls. */
export const TalkNowTimer = ({
  community: { timeFormat, isUSDateFormat = true },
  orgProfile,
  allSessions,
  timeUntilStart,
  currentSession,
}: Props) => (
  <>
    <h3 className="timer-header">“Talk Now” with {orgProfile?.getFullName()} starts in:</h3>
    <div className="timer-row">
      <Timer timeUntilStart={timeUntilStart} />
      <TalkNowSessionList
        meetings={allSessions}
        highlighted={currentSession}
        timeFormat={timeFormat}
        isUSDateFormat={isUSDateFormat}
      />
    </div>
  </>
);

export default TalkNowTimer;
