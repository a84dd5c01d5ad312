import { updateBookedPeriods } from "korvessa-collections/collections/mixins/bookable";
import type Meeting from "korvessa-collections/models/meetings/meeting";

/** Whether a private meeting needs its room depends on who comes. Others keep theirs whoever does. */
export function updateLocation(meeting: Meeting): void {
  if (meeting.isPrivate && meeting.locationId) updateBookedPeriods(meeting);
}
