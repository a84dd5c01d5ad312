import type Meeting from "korvessa-collections/models/meetings/meeting";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { claimLost, findBooking, setBooking } from "korvessa-utilities/lib/zoom/hosts";
import { updateZoomMeeting } from "korvessa-utilities/lib/zoom/manager/update-zoom-meeting";

const LOOK_AGAIN = 200;
const PATIENCE = 20_000;

const find = (meetingId: string): Meeting | undefined =>
  getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId);

/** The meeting once somebody else has it held anew. */
async function awaitRenewed(meetingId: string, lost: string): Promise<Meeting | undefined> {
  for (const end = Date.now() + PATIENCE; Date.now() < end;) {
    const meeting = find(meetingId);
    if (meeting?.externalWebinar?.id !== lost) return meeting;
    await new Promise((resolve) => void setTimeout(resolve, LOOK_AGAIN));
  }
  // Whoever had it in hand is gone: the next one may try.
  const booking = findBooking(meetingId);
  if (booking && !booking.zoomMeetingId) setBooking(meetingId, { ...booking, zoomMeetingId: lost });
  return undefined;
}

/** Has a meeting held anew that somebody has removed at the video service. Its members get new ways in. */
export async function renewLostMeeting({
  _id: meetingId,
  externalWebinar,
}: Meeting): Promise<Meeting | undefined> {
  const lost = externalWebinar?.id;
  if (!lost) return undefined;
  const booking = findBooking(meetingId);
  if (!claimLost(meetingId, lost)) return awaitRenewed(meetingId, lost);
  try {
    await updateZoomMeeting({ meetingId });
  } catch (error) {
    setBooking(meetingId, booking);
    throw error;
  }
  return find(meetingId);
}
