import { getCollection } from "korvessa-platform/collection/registry";
import { labelsInTheWay } from "korvessa-collections/collections/meetings/memberships/admission";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Gives the seats that have just become free to those who have waited longest. Who has chosen another session of which
 * one can only have one goes on waiting.
 */
export function giveSeats(meetingId: unknown, freed: number): void {
  const meeting =
    typeof meetingId === "string" ? getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId) : undefined;
  if (!meeting?.waitListCount || meeting.canceledAt || meeting.removedAt || meeting.hasEnded()) return;
  const seats = Math.min(freed, meeting.freeSeats());
  if (seats <= 0) return;
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  const waiting = memberships.find(
    { meetingId, communityId: meeting.communityId, waitListedAt: { $ne: null } },
    { sort: { waitListedAt: 1 }, fields: { personId: 1 } },
  );
  let given = 0;
  for (const { _id, personId } of waiting.fetch()) {
    if (given >= seats) return;
    if (!personId || labelsInTheWay(meeting, personId).length > 0) continue;
    memberships.update({ _id }, { $set: { _waitListNow: false } });
    given++;
  }
}
