import { getCollection } from "korvessa-platform/collection/registry";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MEETINGS_ZEMLO_GRACE_PERIODS } from "korvessa-utilities/constants/meetings";
import { findOverdue, noteOver } from "korvessa-utilities/lib/zoom/hosts";
import { endMeeting } from "korvessa-utilities/lib/zoom/meetings";

const { END_AFTER_MINUTES } = MEETINGS_ZEMLO_GRACE_PERIODS;

/** Ends what still runs a while after its time. A call between two members goes on for as long as they like. */
export async function endOverdueMeetings(): Promise<void> {
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  for (const { meetingId, zoomMeetingId, isWebinar } of findOverdue()) {
    const meeting = meetings.findOne(meetingId);
    const isCall = meeting?.isTalkNow && meeting.isPrivate;
    // It was prolonged here, and the service does not know it yet.
    if (meeting && !isCall && !meeting.hasEnded(END_AFTER_MINUTES)) continue;
    try {
      if (meeting && zoomMeetingId && !isCall) await endMeeting({ zoomMeetingId, isWebinar });
      noteOver(meetingId);
    } catch (error) {
      _console.error(`The meeting ${meetingId} may still run, and is to be ended again:`, error);
    }
  }
}
