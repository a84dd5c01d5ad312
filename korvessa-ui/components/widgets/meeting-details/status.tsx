import { SignInLink } from "korvessa-ui/components/signin/sign-in-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { PlayerVideo } from "korvessa-ui/components/widgets/meeting-details/player-videos";
import { Countdown } from "korvessa-ui/components/widgets/meeting-details/timer";
import type { Phase } from "korvessa-ui/components/widgets/meeting-details/use-live-player";
import { MeetingVideoPicker } from "korvessa-ui/components/widgets/meeting-details/video-picker";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";

type Meeting = RecordIn<"meetings">;

/** What two people have agreed on is no session of the event. */
const nameOfKind = ({ isPrivate, isTalkNow }: Meeting): string =>
  isPrivate ? (isTalkNow ? "call" : "meeting") : "session";

const TEXTS: Readonly<Record<Phase, (meeting: Meeting) => string>> = {
  ahead: () => "Starts in",
  now: () => "Happening now",
  closing: (meeting) => `This ${nameOfKind(meeting)} is coming to its end`,
  over: (meeting) => `This ${nameOfKind(meeting)} has ended`,
};

type Props = Readonly<{
  meeting: Meeting;
  membership?: RecordIn<"meetings-memberships"> | undefined;
  personId?: string | null | undefined;
  phase: Phase;
  /** The live meeting, if there is one. */
  live: readonly PlayerVideo[];
  /** What is left of the session is for those who were there. */
  isRestricted: boolean;
  styleName: StyleName;
}>;

/** What whoever comes to the session has to know before all else. */
export const Canceled = ({ meeting, styleName }: Pick<Props, "meeting" | "styleName">) => (
  <div {...styleName("status", "m-canceled")}>
    <p className="status_text" role="status">
      <Icon name="fal fa-times" /> This {nameOfKind(meeting)} has been canceled
    </p>
  </div>
);

/** Where the session stands, and the way into its live part. */
export function Status({ meeting, membership, personId, phase, live, isRestricted, styleName }: Props) {
  if (meeting.canceledAt || !meeting.startsAtInTimeZone) return null;
  // Its live part ends with a session, its own videos stay.
  const isWatchable = phase === "over" ? meeting.enabledForVirtualVideos : meeting.isVirtual();
  return (
    <div {...styleName("status", `m-${phase}`)}>
      <p className="status_text" role="status">
        {TEXTS[phase](meeting)}
      </p>
      {phase === "ahead" && <Countdown meeting={meeting} />}
      {isRestricted && <p className="status_more">Its videos and files are for those who took part.</p>}
      {meeting.isTalkNow && phase === "now" && live.length === 0 && (
        <p className="status_more">There is no video in this event. Write to each other on this page.</p>
      )}
      {isWatchable && !personId && <SignInLink {...styleName("button")}>Sign in to watch</SignInLink>}
      {personId && (
        <MeetingVideoPicker
          meeting={meeting}
          videos={live}
          userMembership={membership}
          styleName={styleName}
        />
      )}
    </div>
  );
}
