import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import type { Fields } from "korvessa-platform/ejson";
import { checkRoomGivenUp } from "korvessa-collections/collections/meetings/rules/location";
import { updateBookedPeriods } from "korvessa-collections/collections/mixins/bookable";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Refuses memberships with these roles when somebody would come to a meeting whose room others have by now. */
export function checkRoom(memberships: readonly Readonly<Fields>[], rolesIds: unknown): void {
  if (!isServer || !Array.isArray(rolesIds)) return;
  const _id = { $in: memberships.map(({ meetingId }) => meetingId) };
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).find({ _id, isPrivate: true });
  for (const meeting of meetings.fetch()) checkRoomGivenUp(meeting, rolesIds);
}

/** Whether a private meeting needs its room depends on who comes. Others keep theirs whoever does. */
export function updateLocation(meeting: Meeting): void {
  if (meeting.isPrivate && meeting.locationId) updateBookedPeriods(meeting);
}
