import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { outbox } from "korvessa-platform/jobs/outbox";
import { createNotificationCampaign } from "korvessa-collections/collections/meetings/memberships/campaigns";
import { disableVideo } from "korvessa-collections/collections/meetings/video/disable-video";
import { videoService } from "korvessa-collections/collections/meetings/video/video-service";
import { updateBookedPeriods } from "korvessa-collections/collections/mixins/bookable";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import meetingSchema from "korvessa-schema/models/meetings/meeting";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { _console } from "korvessa-utilities/common/console";
import { logZEMLO } from "korvessa-utilities/common/logs/zemlo";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { UNKNOWN_ERROR } from "korvessa-utilities/constants/errors";
import { isEqual, pick } from "korvessa-vendor/lodash";

export const VIDEO_WORK = {
  CREATE: "createVideoMeeting",
  UPDATE: "updateVideoMeeting",
  REMOVE: "removeVideoMeeting",
} as const;

/** What is restored when the service refuses a change. */
export const RESTORED_FIELDS = [
  "enabledForZEMLO",
  "startsAt",
  "duration",
  "capacity",
  "meetingZEMLOMode",
  "enabledForAutoRecord",
] as const;

const restored = { type: meetingSchema.pick(...RESTORED_FIELDS), optional: true } as const;
const flag = { type: Boolean, optional: true } as const;

/** Work on a meeting that is still there. */
const workSchema = schema({
  meetingId: Id,
  communityId: Id,
  zoomUserId: { type: String, optional: true },
  _forceReCreate: flag,
  /** The meeting before the change, and after it. */
  before: restored,
  after: restored,
  isNew: flag,
  /** Who has been asked to it since then has not heard of it yet. */
  askedSince: { type: Date, optional: true },
});

type VideoWork = DocumentOf<typeof workSchema>;

/** What the service needs to know of a meeting that is gone here. */
export const leftBehindSchema = meetingSchema
  .pick("communityId", "meetingZEMLOMode", "externalWebinar")
  .extend(schema({ _id: Id }));

const find = (meetingId: string): Meeting | undefined =>
  getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId);

/** The end of the last work for each meeting: it is created there before it is changed. */
const ends = new Map<string, Promise<unknown>>();

async function inTurn(meetingId: string, work: () => Promise<void>): Promise<void> {
  const end = (ends.get(meetingId) ?? Promise.resolve()).then(work);
  const settled = end.catch(() => undefined);
  ends.set(meetingId, settled);
  await settled;
  if (ends.get(meetingId) === settled) ends.delete(meetingId);
  await end;
}

/** Somebody may hang up before the service has answered. */
const isCallOver = (meeting: Meeting): boolean =>
  Boolean(meeting.isPrivate && meeting.isTalkNow) && meeting.hasEnded(0);

/** A meeting that was held there before goes on there, or else makes room for a new one. */
async function create({ meetingId, zoomUserId }: VideoWork): Promise<void> {
  const meeting = find(meetingId);
  if (!meeting?.enabledForZEMLO || isCallOver(meeting)) return;
  const service = videoService.get();
  if (meeting.externalWebinar?.id) {
    logZEMLO("[zoom] creating meeting - meeting with zoom data - trying to update it first", { meetingId });
    try {
      await service.updateZoomMeeting({ meetingId, zoomUserId });
      return;
    } catch (error) {
      const ignoring = "ignoring error while trying to update it - trying to remove the old meeting";
      logZEMLO(`[zoom] creating meeting - ${ignoring}`, { meetingId, error });
    }
    try {
      await service.removeZoomMeeting(leftBehindSchema.parse(meeting));
    } catch (error) {
      logZEMLO("[zoom] creating meeting - error trying to remove the old meeting", { meetingId, error });
      throw error;
    }
    const options = { noHooks: true, communityId: meeting.communityId };
    getCollection(COLLECTIONS_NAMES.MEETINGS).update(meetingId, { $unset: { externalWebinar: "" } }, options);
  }
  await service.createZoomMeeting({ meetingId, zoomUserId });
  const held = find(meetingId);
  if (held && isCallOver(held)) await service.removeZoomMeeting(leftBehindSchema.parse(held));
}

/** What the service has said is for the log. Whoever waits for the work hears what they can do. */
async function explained(work: Promise<void>): Promise<void> {
  try {
    await work;
  } catch (error) {
    if (error instanceof MethodError) throw error;
    _console.error("The video service does not hold a meeting:", error);
    throw new MethodError(
      UNKNOWN_ERROR,
      "The video service cannot hold this meeting at the moment. Please try again later.",
    );
  }
}

/** Now that it is known how a private meeting is held, those who are asked to it hear of it, and who asks gets their points. */
function invite({ meetingId, askedSince }: VideoWork): void {
  const meeting = find(meetingId);
  if (!meeting || !askedSince) return;
  const asked = { meetingId, createdAt: { $gte: askedSince } };
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  for (const membership of memberships.find(asked).fetch()) {
    createNotificationCampaign(membership, meeting);
    memberships.awardUpdated(membership._id);
  }
}

/** Members cannot meet at a place that there is not: their new meeting goes. Others go on without video. */
function undoCreate(work: VideoWork): void {
  const { meetingId, communityId, isNew } = work;
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  if (isNew) meetings.remove({ _id: meetingId, communityId, isPrivate: true });
  disableVideo({ meetingId, communityId });
  invite(work);
}

async function update({ meetingId, zoomUserId, _forceReCreate }: VideoWork): Promise<void> {
  if (find(meetingId)?.enabledForZEMLO)
    await videoService.get().updateZoomMeeting({ meetingId, zoomUserId, _forceReCreate });
}

/** The meeting is again as the service knows it, unless somebody has changed it since. */
function undoUpdate({ meetingId, communityId, before = {}, after = {} }: VideoWork): void {
  const meeting = find(meetingId);
  if (!meeting || !isEqual(pick(meeting, RESTORED_FIELDS), pick(after, RESTORED_FIELDS))) return;
  const lost = RESTORED_FIELDS.filter((field) => before[field] === undefined);
  const $unset = Object.fromEntries([...lost, "externalWebinar.autoUpdated"].map((field) => [field, ""]));
  const options = { noHooks: true, communityId };
  getCollection(COLLECTIONS_NAMES.MEETINGS).update(meetingId, { $set: before, $unset }, options);
  const changedBack = find(meetingId);
  if (changedBack) updateBookedPeriods(changedBack);
}

if (isServer) {
  outbox.define(VIDEO_WORK.CREATE, {
    run: (data) => {
      const work = workSchema.parse(data);
      return explained(inTurn(work.meetingId, () => create(work))).then(() => invite(work));
    },
    undo: (data) => undoCreate(workSchema.parse(data)),
  });

  outbox.define(VIDEO_WORK.UPDATE, {
    run: (data) => {
      const work = workSchema.parse(data);
      return explained(inTurn(work.meetingId, () => update(work)));
    },
    undo: (data) => undoUpdate(workSchema.parse(data)),
  });

  outbox.define(VIDEO_WORK.REMOVE, {
    run: (data) => {
      const meeting = leftBehindSchema.parse(data);
      return inTurn(meeting._id, () => videoService.get().removeZoomMeeting(meeting));
    },
  });
}
