import { MethodError } from "korvessa-platform/errors";
import { _console } from "korvessa-utilities/common/console";
import { INVALID_ERROR } from "korvessa-utilities/constants/errors";
import {
  log,
  requireMeeting,
  storeMeeting,
  updateRegistrants,
} from "korvessa-utilities/lib/zoom/manager/helpers";
import { createMeeting } from "korvessa-utilities/lib/zoom/zoom-api";

const WORK = "creating meeting";

/**
 * Has the video service hold a meeting and stores where. After a failure the meeting is as it was: whoever has asked
 * for this knows whether it is tried again or goes on without video.
 */
export async function createZoomMeeting({
  meetingId,
  zoomUserId,
}: Readonly<{ meetingId: string; zoomUserId?: string | undefined }>): Promise<void> {
  log(`${WORK} - start`, { meetingId });
  const meeting = requireMeeting(meetingId, WORK, "Meeting now found");
  const { communityId, externalWebinar } = meeting;
  if (externalWebinar?.id) {
    const details = { zoomMeetingId: externalWebinar.id, meetingId, communityId };
    log(`${WORK} - error - Zoom meeting ID already exists`, details);
    throw new MethodError(INVALID_ERROR, "Zoom meeting ID already exists", details);
  }
  try {
    log(`${WORK} - api create method - start`, { meetingId, communityId });
    const created = await createMeeting(meeting, zoomUserId);
    const zoomMeetingId = created.zoomMeetingId;
    log(`${WORK} - api create method - end`, { meetingId, communityId, zoomMeetingId });
    storeMeeting(meeting, created);
    log(`${WORK} - meeting updated`, { meetingId, communityId, zoomMeetingId });
  } catch (error) {
    _console.error("Error creating zoom meeting", error);
    log(`${WORK} - error`, { meetingId, communityId, error });
    throw error;
  }
  updateRegistrants(meeting);
  log(`${WORK} - end`, { meetingId, communityId });
}
