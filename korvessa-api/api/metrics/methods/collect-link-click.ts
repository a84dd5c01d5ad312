import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { isAdministrator, isMember, isStaffOf } from "korvessa-api/utils/access/standing";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type LinkClick = Readonly<
  Fields & { communityId: string; organizationId?: string | undefined; personEventId?: string | undefined }
>;

/** Exhibitors present sessions: what is followed on the page of one counts as theirs too. */
export const presentersOf = (meetingId: string | undefined, communityId: string): readonly string[] =>
  (meetingId &&
    getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(
      { _id: meetingId, communityId },
      { fields: { organizationIds: 1 } },
    )?.organizationIds) ||
  [];

/** Notes that a member has followed a link. Visitors and administrators do not count: false. */
export function captureLog({
  communityId,
  organizationId,
  personEventId,
  organizationIds: _organizationIds,
  ...event
}: LinkClick): string | false {
  if (!isMember(personEventId, communityId) || isAdministrator(personEventId, communityId)) return false;
  const organizationIds = presentersOf(textOf(event, "meetingId"), communityId);
  const isStaff = [...organizationIds, organizationId].some(
    (id) => id !== undefined && isStaffOf(id, personEventId, communityId),
  );
  const click = { ...event, personEventId, communityId, organizationId, organizationIds, isStaff };
  return getCollection(COLLECTIONS_NAMES.SYSTEM_EVENTS).registerLinkClickEvent(click);
}
