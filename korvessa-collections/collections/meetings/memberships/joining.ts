import type { NewDocument } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import type Membership from "korvessa-collections/models/meetings/membership";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { isEmpty, isEqual, sortBy } from "korvessa-vendor/lodash";

const { CANCELED, DECLINED, TENTATIVE, UNRESPONDED } = ROLES_KEYS;

/** The roles of those who are asked, but have no seat. */
const NOT_COMING: readonly string[] = [CANCELED, DECLINED, TENTATIVE, UNRESPONDED];

/** Whether somebody has a part in the meeting, be it on the wait list. */
export const isComing = (membership: Membership | undefined): boolean =>
  Boolean(membership?.getRoles().some(({ key }) => !NOT_COMING.includes(key)));

export const areSameRoles = (some: unknown, others: unknown): boolean =>
  isEqual(sortBy(Array.isArray(some) ? some : []), sortBy(Array.isArray(others) ? others : []));

function defaultRolesIdsOf(communityId: unknown): string[] {
  return typeof communityId === "string"
    ? getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).findDefaultRolesIds(communityId)
    : [];
}

/** Read in the transaction that takes the seat, so no two members get the last one. */
function isFull(meetingId: unknown): boolean {
  const meeting =
    typeof meetingId === "string" ? getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId) : undefined;
  return Boolean(meeting?.isWaitListOnly());
}

/**
 * Who comes without a role belongs to the audience. When that is full they wait for a seat; speakers and others with
 * a role of their own don't, nor do those whom an administrator adds.
 */
export function withSeat(membership: NewDocument): NewDocument {
  const { communityId, meetingId, rolesIds: given } = membership;
  const defaultRolesIds = defaultRolesIdsOf(communityId);
  const rolesIds = Array.isArray(given) && given.length > 0 ? given : defaultRolesIds;
  const hasToWait = !isAdmin && areSameRoles(rolesIds, defaultRolesIds) && isFull(meetingId);
  return {
    ...membership,
    ...(rolesIds.length > 0 && { rolesIds }),
    ...(hasToWait && { _waitListNow: true }),
  };
}

/**
 * The same for an upsert. It may find somebody who is in the meeting already, since calls are repeated: they keep their
 * role, and their seat or their place on the wait list.
 */
export function withSeatForUpsert(
  selector: Selector,
  modifier: Modifier,
  present: Membership | undefined,
): Modifier {
  const { $set, $setOnInsert } = modifier;
  if (isEmpty($set)) return modifier;
  const { communityId, meetingId } = { ...selector, ...$setOnInsert, ...$set };
  const defaultRolesIds = defaultRolesIdsOf(communityId);
  const own = (isComing(present) && present?.rolesIds) || defaultRolesIds;
  const rolesIds = $set["rolesIds"] ?? own;
  const takesSeat =
    areSameRoles(rolesIds, defaultRolesIds) && !(present && areSameRoles(present.rolesIds, defaultRolesIds));
  return {
    ...modifier,
    $set: {
      ...$set,
      ...(!isEqual(rolesIds, []) && { rolesIds }),
      ...(takesSeat && isFull(meetingId) && { waitListedAt: new Date() }),
    },
  };
}
