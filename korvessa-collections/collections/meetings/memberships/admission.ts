import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import type Label from "korvessa-collections/models/labels/label";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";

type Seat = Readonly<{ meetingId: string; personId: string }>;

/**
 * Refuses somebody who may not put a meeting on their agenda. Its answer holds until another member comes: whoever
 * writes the membership asks in the same `atomic`.
 */
export function canCreateOrThrow({ meetingId, personId }: Seat, { overCapacityCheck = true } = {}): void {
  const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId);
  if (!meeting) return;
  const refuse = (reason: string): never => {
    throw new MethodError(NOT_ALLOWED_ERROR, reason, { meetingId });
  };
  if (overCapacityCheck && !meeting.enabledForWaitList && meeting.isOverCapacity())
    refuse("This meeting is filled to capacity and may not be added to your agenda.");
  if (meeting.isWaitListOnly()) return;
  const exclusive = exclusiveLabelsOf(meeting);
  if (!hasSeatElsewhere(personId, meeting, exclusive)) return;
  refuse(`You may only choose one session with the label "${exclusive.map(({ name }) => name).join(", ")}"`);
}

/** Refuses a session that was called off, and those who would come to one that is over for what it has left behind. */
export function checkIsOpen(meeting: Meeting | undefined): void {
  const reason =
    (meeting?.canceledAt && "This session has been canceled.") ||
    (meeting?.isClosedToNewcomers() && "This session is over. Nobody can join it any more.");
  if (reason) throw new MethodError(NOT_ALLOWED_ERROR, reason, { meetingId: meeting?._id });
}

/** The labels of which everybody can have one session alone. */
export const exclusiveLabelsOf = (meeting: Meeting): Label[] =>
  meeting.getLabels().filter(({ isExclusiveOnMyAgenda }) => isExclusiveOnMyAgenda);

/** Whether the person has a seat in another meeting with one of the labels, and it takes place. */
export function hasSeatElsewhere(
  personId: string | undefined,
  { _id, communityId }: Meeting,
  labels: readonly Readonly<{ _id: string }>[],
): boolean {
  if (labels.length === 0) return false;
  const seats = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).find(
    { personId, communityId, waitListedAt: null, meetingId: { $ne: _id } },
    { fields: { meetingId: 1 } },
  );
  const selector = {
    _id: { $in: seats.map(({ meetingId }) => meetingId) },
    labelsIds: { $in: labels.map((label) => label._id) },
    canceledAt: null,
    removedAt: null,
  };
  return getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(selector, { fields: { _id: 1 } }) !== undefined;
}
