/*
 * Looks up the public open call sessions of a community that collide with a given time span, and
 * turns the first one found into a refusal. The caller passes the span as it will be after the
 * write, and words the message.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isLeaving } from "korvessa-collections/collections/meetings/rules/leaving";
import { refuse } from "korvessa-collections/collections/meetings/rules/meeting-change";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Session = Readonly<{
  startsAt?: Date | undefined;
  _endsAt?: Date | undefined;
  meetingId: string;
  communityId: string;
}>;

/** The other open call sessions that take place, and begin or end during this one. One may follow the other. */
export function findOverlappingCalls({ startsAt, _endsAt, meetingId, communityId }: Session): Meeting[] {
  // A session without a start or a duration has no end, and so collides with nothing.
  if (!startsAt || !_endsAt) return [];
  // Touching is allowed: for 10:00 to 11:00, neither a session that ends at 10:00 nor one that
  // begins at 11:00 matches.
  const others = getCollection(COLLECTIONS_NAMES.MEETINGS).find({
    _id: { $ne: meetingId },
    communityId,
    isTalkNow: true,
    isPrivate: { $in: [null, false] },
    canceledAt: null,
    removedAt: null,
    $or: [{ startsAt: { $gte: startsAt, $lt: _endsAt } }, { _endsAt: { $gt: startsAt, $lte: _endsAt } }],
  });
  return others.fetch().filter(({ _id }) => !isLeaving(_id));
}

export function validateTalkNowOverlap({
  getMessageError,
  ...session
}: Session & Readonly<{ getMessageError(other: Readonly<{ meetingName: string }>): string }>): void {
  const [other] = findOverlappingCalls(session);
  if (other) refuse(getMessageError({ meetingName: other.name ?? "" }));
}
