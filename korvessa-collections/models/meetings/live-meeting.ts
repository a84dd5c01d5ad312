import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type File from "korvessa-collections/models/file";
import { AttendedMeeting } from "korvessa-collections/models/meetings/attended-meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import type { MeetingStatus } from "korvessa-collections/models/meetings/status";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { JOB_STATUS } from "korvessa-utilities/constants/jobs/status";
import {
  MEETINGS_ZEMLO_GRACE_PERIODS,
  MEETINGS_ZEMLO_HOST_TYPES,
  MEETINGS_ZEMLO_MODE,
  MEETINGS_ZEMLO_VANITY_URL,
} from "korvessa-utilities/constants/meetings";

/** A recording that has not come by then will not come. */
const MOST_HOURS_OF_PROCESSING = 24;

const { START_BEFORE_MINUTES, END_AFTER_MINUTES } = MEETINGS_ZEMLO_GRACE_PERIODS;

/** A meeting that can be held at the video service, with its files and recordings. */
export class LiveMeeting extends AttendedMeeting {
  isWebinar(): boolean {
    return this.meetingZEMLOMode === MEETINGS_ZEMLO_MODE.WEBINAR;
  }

  isMeeting(): boolean {
    return this.meetingZEMLOMode === MEETINGS_ZEMLO_MODE.GROUP_MEETING;
  }

  /** Whether each member needs a registration of their own there. */
  registrationRequired(): boolean {
    return this.isWebinar() || this.isMeeting();
  }

  /** The kind of host account that can hold the meeting. */
  getZoomLicenseType(): number {
    const { BASIC, LICENSED } = MEETINGS_ZEMLO_HOST_TYPES;
    return this.meetingZEMLOMode === MEETINGS_ZEMLO_MODE.PRIVATE_MEETING ? BASIC : LICENSED;
  }

  preferNativeClient(): boolean {
    const { meetingZEMLOMode, isTalkNow } = this;
    return Boolean(this.community()?.getPreferNativeClient(meetingZEMLOMode, Boolean(isTalkNow)));
  }

  /** The page of the host account, or that of the meeting itself. */
  getZoomAdminURL(ofMeeting = false): string {
    const { id = "", zoomUserId = "" } = this.externalWebinar ?? {};
    const page = ofMeeting ? [this.isWebinar() ? "webinar" : "meeting", id] : ["profile"];
    return `${MEETINGS_ZEMLO_VANITY_URL}/user/${[zoomUserId, ...page].join("/")}`;
  }

  /** Among members who meet in private nobody is the host. */
  anyoneIsAllowedToStart(): boolean {
    return Boolean(this.isPrivate && this.enabledForZEMLO);
  }

  checkAnyoneCanStart(): boolean {
    return this.anyoneIsAllowedToStart() && this.isHappeningNow(START_BEFORE_MINUTES, END_AFTER_MINUTES);
  }

  checkCanBeStarted({
    membership,
    hostOnly = false,
  }: Readonly<{ membership?: Membership | undefined; hostOnly?: boolean }>): boolean {
    if (!hostOnly && this.checkAnyoneCanStart()) return true;
    const { startUrl, joinUrl } = membership?.externalWebinar ?? {};
    const isPresenting =
      (startUrl && membership?.includesWebinarHost()) || (joinUrl && membership?.includesWebinarPanelist());
    return Boolean(isPresenting) && this.isHappeningNow(START_BEFORE_MINUTES, END_AFTER_MINUTES);
  }

  getVideoIcon({
    meetingStatus,
    isLiveMeetingVideo,
  }: Readonly<{ meetingStatus: MeetingStatus; isLiveMeetingVideo?: boolean | undefined }>): string {
    if (!isLiveMeetingVideo) return "play-circle";
    const { isStarted, isAllowedToStart, isAllowedToJoin } = meetingStatus;
    return isStarted || isAllowedToStart || isAllowedToJoin ? "video-camera" : "clock-circle";
  }

  /** Whether the job that makes the booths of the trade show has yet to begin. */
  getStatusLastTradeShowJob(): Readonly<{ isReady: boolean }> {
    const id = this.tradeShowData?.lastJobId;
    const status = id ? getCollection("jobs").findOne(id)?.status : undefined;
    return { isReady: status === JOB_STATUS.WAITING.value || status === JOB_STATUS.READY.value };
  }

  getFiles(selector: Selector = {}): File[] {
    const { filesIds = [], communityId } = this;
    if (filesIds.length === 0) return [];
    return getCollection(COLLECTIONS_NAMES.FILES)
      .find({ ...selector, _id: { $in: filesIds }, removedAt: null, communityId })
      .fetch();
  }

  checkIsRecorded(): boolean {
    return this.getFiles({ type: FILE_TYPES.VIDEO_RECORDED }).length > 0;
  }

  checkIsProcessingRecording(): boolean {
    const isExpected = this.enabledForZEMLO && this.enabledForAutoRecord && this.hasEnded(0);
    return Boolean(isExpected && !this.hasEnded(MOST_HOURS_OF_PROCESSING * 60) && !this.checkIsRecorded());
  }
}
