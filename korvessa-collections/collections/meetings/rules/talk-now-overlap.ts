import { getCollection } from "korvessa-platform/collection/registry";
import { refuse } from "korvessa-collections/collections/meetings/rules/meeting-change";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Session = Readonly<{
  startsAt?: Date | undefined;
  _endsAt?: Date | undefined;
  meetingId: string;
  communityId: string;
  getMessageError(other: Readonly<{ meetingName: string }>): string;
}>;

/** Throws when another open call session, which takes place, begins or ends during this one. One may follow the other. */
export function validateTalkNowOverlap({
  startsAt,
  _endsAt,
  meetingId,
  communityId,
  getMessageError,
}: Session): void {
  if (!startsAt || !_endsAt) return;
  const other = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({
    _id: { $ne: meetingId },
    communityId,
    isTalkNow: true,
    isPrivate: { $in: [null, false] },
    canceledAt: null,
    removedAt: null,
    $or: [{ startsAt: { $gte: startsAt, $lt: _endsAt } }, { _endsAt: { $gt: startsAt, $lte: _endsAt } }],
  });
  if (other) refuse(getMessageError({ meetingName: other.name ?? "" }));
}
