import { log } from "korvessa-utilities/lib/zoom/manager/helpers";
import type { HeldMeeting } from "korvessa-utilities/lib/zoom/meetings";
import { removeMeeting } from "korvessa-utilities/lib/zoom/zoom-api";

/** Ends what the video service holds of a meeting, which may be gone here. */
export async function removeZoomMeeting(meeting: HeldMeeting): Promise<void> {
  const { _id: meetingId } = meeting;
  log("removing meeting - start", { meetingId });
  await removeMeeting(meeting);
  log("removing meeting - meeting removed from zoom", { meetingId });
}
