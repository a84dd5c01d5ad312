import { getCollection } from "korvessa-platform/collection/registry";
import {
  exclusiveLabelsOf,
  hasSeatElsewhere,
} from "korvessa-collections/collections/meetings/memberships/admission";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { uniq } from "korvessa-vendor/lodash";

const { MEETINGS, MEETINGS_MEMBERSHIPS } = COLLECTIONS_NAMES;

/**
 * Gives the free seats of a meeting to those who have waited longest, in the transaction in which they have got free: so
 * nobody comes before them. Who has a seat in a session that excludes this one goes on waiting, as does whoever an
 * administrator has just sent back to the list. What is over or called off stays as it is.
 */
export function fillSeats(meetingId: string, sentBackId?: string): void {
  const meeting = getCollection(MEETINGS).findOne({ _id: meetingId, canceledAt: null, removedAt: null });
  if (!meeting?.waitListCount || meeting.hasEnded()) return;
  const seatsLeft = meeting.seatsLeft();
  if (seatsLeft === 0) return;
  const { communityId } = meeting;
  const memberships = getCollection(MEETINGS_MEMBERSHIPS);
  const waiting = { meetingId, communityId, waitListedAt: { $ne: null }, _id: { $ne: sentBackId } };
  const exclusive = exclusiveLabelsOf(meeting);
  const next: string[] = [];
  for (const { _id, personId } of memberships.find(waiting, { sort: { waitListedAt: 1 } }).fetch()) {
    if (next.length === seatsLeft) break;
    if (!hasSeatElsewhere(personId, meeting, exclusive)) next.push(_id);
  }
  const selector = { _id: { $in: next }, communityId };
  memberships.update(selector, { $set: { _waitListNow: false } }, { multi: true });
}

/** Somebody has given a seat up: whoever waits gets it, and the person one that they could not have beside it. */
export function passSeatOn({ _id, meetingId, personId }: Membership): void {
  const meeting = meetingId ? getCollection(MEETINGS).findOne(meetingId) : undefined;
  if (!meeting) return;
  fillSeats(meeting._id, _id);
  if (personId && exclusiveLabelsOf(meeting).length > 0) seatElsewhere(meeting, [personId]);
}

/** People who have lost a seat get those for which they have waited beside it, and could not have with it. */
export function seatElsewhere({ _id, communityId }: Meeting, peopleIds: readonly string[]): void {
  const waiting = { communityId, personId: { $in: peopleIds }, waitListedAt: { $ne: null } };
  const others = getCollection(MEETINGS_MEMBERSHIPS).find(
    { ...waiting, meetingId: { $ne: _id } },
    { fields: { meetingId: 1 } },
  );
  for (const meetingId of uniq(others.map((membership) => membership.meetingId)))
    if (meetingId) fillSeats(meetingId);
}

/** For a meeting that no longer excludes others. */
export function seatMembersElsewhere(meeting: Meeting): void {
  const { _id: meetingId, communityId } = meeting;
  const seated = { meetingId, communityId, waitListedAt: null };
  const members = getCollection(MEETINGS_MEMBERSHIPS).find(seated, { fields: { personId: 1 } });
  seatElsewhere(
    meeting,
    members.map(({ personId }) => personId).filter((personId) => personId !== undefined),
  );
}
