import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

export type Appointment = Readonly<{ startsAt: Date; _endsAt: Date; isPrivate: boolean }>;

/** What somebody has to do from now on. A booth, which is a meeting too, keeps nobody from another. */
export function findAppointments(personId: string, communityId: string): Appointment[] {
  const now = new Date();
  const ids = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).getActiveOrPendingMeetingsIds(
    communityId,
    personId,
  );
  return getCollection(COLLECTIONS_NAMES.MEETINGS)
    .find(
      {
        _id: { $in: ids },
        communityId,
        $or: [{ _endsAt: { $gt: now } }, { _endsAt: null, startsAt: { $ne: null } }],
        isTradeShow: { $ne: true },
        isChildTradeShow: { $ne: true },
        canceledAt: null,
        removedAt: null,
      },
      { fields: { startsAt: 1, _endsAt: 1, duration: 1, isPrivate: 1 } },
    )
    .fetch()
    .flatMap((meeting) => {
      // One without an end takes as long as calendars show it.
      const { startsAt, isPrivate } = meeting;
      const _endsAt = meeting.endsAt();
      return startsAt && _endsAt && _endsAt > now ? { startsAt, _endsAt, isPrivate: Boolean(isPrivate) } : [];
    });
}
