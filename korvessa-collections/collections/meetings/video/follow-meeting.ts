import { isServer } from "korvessa-platform/environment";
import { outbox } from "korvessa-platform/jobs/outbox";
import { disableVideo } from "korvessa-collections/collections/meetings/video/disable-video";
import {
  leftBehindSchema,
  RESTORED_FIELDS,
  VIDEO_WORK,
} from "korvessa-collections/collections/meetings/video/outside-work";
import { videoService } from "korvessa-collections/collections/meetings/video/video-service";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type { Meeting as MeetingFields } from "korvessa-schema/models/meetings/meeting";
import { isEqual, pick } from "korvessa-vendor/lodash";

/** What a meeting was like before a write; of a new one nothing is known. */
export type PreviousMeeting = Readonly<Partial<MeetingFields>>;

export type FollowOptions = Readonly<{
  /** The host account that shall hold the meeting from now on. */
  zoomUserId?: string | undefined;
  forceUpdate?: boolean | undefined;
  forceReCreate?: boolean | undefined;
  /** The meeting has just been stored: a private one goes again when it cannot be held. */
  isNew?: boolean | undefined;
  /** Whoever caused the change need not hear that the service refuses it. */
  isOptional?: boolean | undefined;
}>;

/** What the video service knows of a meeting. */
const KNOWN_THERE = [
  "startsAt",
  "duration",
  "enabledForAutoRecord",
  "capacity",
  "meetingZEMLOMode",
  "name",
  "description",
] as const;

/** Has the meeting at the video service created, changed or removed, as the meeting here has changed. */
export function followMeeting(
  meeting: Meeting,
  previous: PreviousMeeting = {},
  { zoomUserId, forceUpdate, forceReCreate, isNew, isOptional = false }: FollowOptions = {},
): void {
  const isOn = Boolean(meeting.enabledForZEMLO);
  const wasOn = Boolean(previous.enabledForZEMLO);
  if (!isServer || (!isOn && !wasOn)) return;
  const isCall = Boolean(meeting.isPrivate && meeting.isTalkNow);
  // A call to a booth stays as it was made.
  if (isCall && Object.keys(previous).length > 0) return;

  if (!isOn) {
    removeVideoMeeting(meeting);
    disableVideo({ meetingId: meeting._id, communityId: meeting.communityId });
    return;
  }
  // Members who meet in private are not kept from it by an installation that has no video service.
  if (!wasOn && !videoService.get().isThere()) {
    disableVideo({ meetingId: meeting._id, communityId: meeting.communityId });
    return;
  }
  const work = {
    meetingId: meeting._id,
    communityId: meeting.communityId,
    zoomUserId,
    before: pick(previous, RESTORED_FIELDS),
    after: pick(meeting, RESTORED_FIELDS),
    isNew: isNew && !isCall,
  };
  if (!wasOn) {
    // Two who are in a call go on without video until it is there.
    const askedSince = isCall ? undefined : meeting.updatedAt;
    outbox.add(VIDEO_WORK.CREATE, { ...work, askedSince }, { isAwaited: !isCall });
    return;
  }
  const isOtherHost = zoomUserId !== undefined && zoomUserId !== meeting.externalWebinar?.zoomUserId;
  const isChanged = KNOWN_THERE.some((field) => !isEqual(meeting[field], previous[field]));
  if (isOtherHost || isChanged || forceUpdate || forceReCreate)
    outbox.add(VIDEO_WORK.UPDATE, { ...work, _forceReCreate: forceReCreate }, { isAwaited: !isOptional });
}

/** Nobody waits until the meeting is gone there too, so it is tried until the service answers. */
export function removeVideoMeeting(meeting: Meeting): void {
  if (meeting.externalWebinar)
    outbox.add(VIDEO_WORK.REMOVE, leftBehindSchema.parse(meeting), { isAwaited: false });
}
