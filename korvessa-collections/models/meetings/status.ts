import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import { MEETINGS_ZEMLO_GRACE_PERIODS } from "korvessa-utilities/constants/meetings";
import type { IntlShape } from "korvessa-vendor/react-intl";

/** How a live meeting stands for one of its members. */
export type MeetingStatus = Readonly<{
  text: string;
  /** What the link into the meeting says. */
  linkText: string;
  /** Why there is no way in yet. */
  helpText: string;
  isAllowedToStart: boolean;
  isAllowedToJoin: boolean;
  isStarted: boolean;
}>;

type Viewer = Readonly<{
  intl: Pick<IntlShape, "formatMessage">;
  userId?: string | null | undefined;
  userMembership?: Membership | null | undefined;
}>;

const { START_BEFORE_MINUTES, JOIN_BEFORE_MINUTES, END_AFTER_MINUTES } = MEETINGS_ZEMLO_GRACE_PERIODS;

/** So many minutes before the start the doors open: for those who can start the meeting earlier. */
function minutesBefore(meeting: Meeting, membership: Viewer["userMembership"]): number {
  const isPresenting =
    membership?.externalWebinar && (membership.includesWebinarHost() || membership.includesWebinarPanelist());
  return isPresenting || meeting.anyoneIsAllowedToStart() ? START_BEFORE_MINUTES : JOIN_BEFORE_MINUTES;
}

export function statusFor(meeting: Meeting, { intl, userId, userMembership }: Viewer): MeetingStatus {
  const minutes = minutesBefore(meeting, userMembership);
  const say = (id: string, defaultMessage: string): string =>
    intl.formatMessage({ id: `meeting.status.${id}`, defaultMessage }, { minutes });
  const isWaiting = Boolean(userMembership?.isWaitListed);
  const isMember = Boolean(userId && userMembership) && !isWaiting;
  const isCanceled = Boolean(meeting.canceledAt);
  const isLive = Boolean(meeting.externalWebinar?.isStarted);
  // Its recording often comes before the minutes are over for which it may take longer.
  const isRecorded = !isLive && meeting.hasEnded(0) && meeting.checkIsRecorded();
  const isEnded = isCanceled || isRecorded || meeting.hasEnded();
  const isStarted = !isEnded && isLive;
  const isAllowedToStart =
    isMember && !isEnded && meeting.checkCanBeStarted({ membership: userMembership ?? undefined });
  const isOpen = !isEnded && (isStarted || meeting.isHappeningNow(JOIN_BEFORE_MINUTES, END_AFTER_MINUTES));
  const isAllowedToJoin = isMember && isOpen;
  const adviceToOthers = isWaiting
    ? say("full", "This meeting is full. You are on the wait list")
    : say("members", "Add this meeting to your agenda to join it");
  const permissions = { isAllowedToStart, isAllowedToJoin, isStarted };

  if (isCanceled)
    return {
      text: say("canceled", "This meeting has been canceled"),
      linkText: "",
      helpText: "",
      ...permissions,
    };
  if (isEnded)
    return { text: say("ended", "This meeting has ended"), linkText: "", helpText: "", ...permissions };
  const asOpen = {
    linkText: say("join", "Join the meeting"),
    helpText: isMember ? "" : adviceToOthers,
    ...permissions,
  };
  if (isStarted) return { text: say("live", "Live now"), ...asOpen };
  if (isAllowedToStart)
    return {
      text: say("ready", "Ready to start"),
      linkText: say("start", "Start the meeting"),
      helpText: "",
      ...permissions,
    };
  // Whether somebody is there already, the video service does not always say.
  if (isOpen) return { text: say("open", "The meeting is open"), ...asOpen };
  return {
    text: say("waiting", "This meeting has not started yet"),
    linkText: say("join", "Join the meeting"),
    helpText: isWaiting ? adviceToOthers : say("early", "You can join {minutes} minutes before the start"),
    ...permissions,
  };
}
