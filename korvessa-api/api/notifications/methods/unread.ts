/*
 * Lowers the unread count that is stored on a member's profile; without a profile, or with nothing
 * to take off, it writes nothing.
 */
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import type { participant } from "korvessa-api/utils/methods/participant";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Takes notifications off the number that a member sees at the bell. */
export function lowerUnreadCount(member: ReturnType<typeof participant>, by: number): void {
  const { communityId } = member;
  const profiles = collectionHere(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const profile = profiles.findOne(member, { fields: { unreadNotificationsCount: 1 } });
  if (!profile || by === 0) return;
  // A missing count is taken as 0, and the result stops at 0: 3 less 5 gives 0, 9 less 5 gives 4.
  const unreadNotificationsCount = Math.max((profile.unreadNotificationsCount ?? 0) - by, 0);
  profiles.update(profile._id, { $set: { unreadNotificationsCount } }, { noHooks: true, communityId });
}
