import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { isAdministrator, isMember, isStaffOf } from "korvessa-api/utils/access/standing";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type LinkClick = Readonly<
  Fields & { communityId: string; organizationId?: string | undefined; personEventId?: string | undefined }
>;

/** Notes that a member has followed a link. Visitors and administrators do not count: false. */
export function captureLog({
  communityId,
  organizationId,
  personEventId,
  ...event
}: LinkClick): string | false {
  if (!isMember(personEventId, communityId) || isAdministrator(personEventId, communityId)) return false;
  const isStaff = organizationId !== undefined && isStaffOf(organizationId, personEventId, communityId);
  const click = { ...event, personEventId, communityId, organizationId, isStaff };
  return getCollection(COLLECTIONS_NAMES.SYSTEM_EVENTS).registerLinkClickEvent(click);
}
