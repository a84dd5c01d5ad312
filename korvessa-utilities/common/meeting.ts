import { MEETINGS_TYPES_LABELS, type MeetingVideoMode } from "korvessa-utilities/constants/meetings";

type Meeting = Readonly<{
  isTalkNow?: boolean | null;
  isPoster?: boolean | null;
  /** The meeting uses the built-in video service. */
  enabledForZEMLO?: boolean | null;
  meetingZEMLOMode?: MeetingVideoMode | null;
  isVirtual(): boolean;
}>;

/** What kind of meeting people see it as. */
export function getMeetingTypeLabel(meeting: Meeting): string {
  const { POSTER, PRE_RECORDED, TALK_NOW, TRADE_SHOW } = MEETINGS_TYPES_LABELS;
  const { isTalkNow, isPoster, enabledForZEMLO, meetingZEMLOMode } = meeting;
  if (isTalkNow) return TALK_NOW;
  const isVirtual = meeting.isVirtual();
  if (isPoster) return isVirtual && !enabledForZEMLO ? `${POSTER} & ${PRE_RECORDED}` : POSTER;
  if (!isVirtual) return TRADE_SHOW;
  return enabledForZEMLO && meetingZEMLOMode ? MEETINGS_TYPES_LABELS[meetingZEMLOMode] : PRE_RECORDED;
}

type Access = Readonly<{
  community?: Readonly<{ restrictContentAfterMeeting?: boolean | null }> | null;
  membership?: Readonly<{ canAccessPostMeetingContent(): boolean }> | null;
}>;

/** Whether somebody may not see what a meeting has left behind. */
export const shouldRestrictContentAccess = ({ community, membership }: Access): boolean =>
  membership
    ? membership.canAccessPostMeetingContent() !== true
    : Boolean(community?.restrictContentAfterMeeting);
