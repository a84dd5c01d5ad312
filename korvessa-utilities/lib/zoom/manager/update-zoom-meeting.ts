/*
 * Brings the service's copy of a meeting in line with the stored one, then the registrants where
 * needed. The id in the answer decides the rest: an unchanged one ends the work unless
 * `forceUpdateAll` is set, a different one is stored before the registrants are updated. A failed
 * update is logged and thrown on.
 */
import {
  log,
  requireMeeting,
  storeMeeting,
  updateRegistrants,
} from "korvessa-utilities/lib/zoom/manager/helpers";
import { updateMeeting } from "korvessa-utilities/lib/zoom/zoom-api";

const WORK = "updating meeting";

/** Tells the video service how a meeting is now. When it makes a new one of it, the members get new ways in. */
export async function updateZoomMeeting({
  meetingId,
  forceUpdateAll,
  zoomUserId,
  _forceReCreate,
}: Readonly<{
  meetingId: string;
  forceUpdateAll?: boolean | undefined;
  zoomUserId?: string | undefined;
  _forceReCreate?: boolean | undefined;
}>): Promise<void> {
  log(`${WORK} - start`, { meetingId });
  const meeting = requireMeeting(meetingId, WORK, "The meeting doesn't exist");
  let isNew: boolean;
  try {
    const updated = await updateMeeting(meeting, zoomUserId, _forceReCreate);
    const { zoomMeetingId } = updated;
    log(`${WORK} - zoom meeting updated`, { meetingId, zoomMeetingId });
    // A meeting with no id yet counts as new too, since undefined equals no string.
    isNew = zoomMeetingId !== meeting.externalWebinar?.id;
    if (isNew) {
      storeMeeting(meeting, updated);
      log(`${WORK} - meeting data updated`, { meetingId, zoomMeetingId });
    }
  } catch (error) {
    log(`${WORK} - error`, { meetingId, error });
    throw error;
  }
  if (isNew || forceUpdateAll) updateRegistrants(meeting);
  log(`${WORK} - end`, { meetingId });
}
