/*
 * Lists the ids of the meetings that a stored meeting would collide with after a change, and
 * refuses nothing itself. A private meeting is compared with the bookings of its location, a
 * public one only if it is a call, and then with overlapping calls.
 */
import { findBookings } from "korvessa-collections/collections/meetings/rules/location";
import { timesAfter, writtenSchema } from "korvessa-collections/collections/meetings/rules/meeting-change";
import { findOverlappingCalls } from "korvessa-collections/collections/meetings/rules/talk-now-overlap";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The meetings that have the time or the room which a change would give to another one. */
export function findInTheWay(stored: Meeting, $set: Readonly<Fields>): readonly string[] {
  const written = writtenSchema.parse($set);
  const { _id: meetingId, communityId, isPrivate, isTalkNow } = stored;
  // The times are those after the change, but the id and the community come from the stored
  // meeting, whatever $set holds.
  const session = { ...timesAfter({ written, stored }), meetingId, communityId };
  if (!isPrivate) return isTalkNow ? findOverlappingCalls(session).map(({ _id }) => _id) : [];
  const locationId = written.locationId ?? stored.locationId;
  const location = locationId && getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).findOne(locationId);
  // Bookings that belong to no meeting are left out, and without a location nothing is in the way.
  return location ? findBookings(location, session).flatMap((period) => period.meetingId ?? []) : [];
}
