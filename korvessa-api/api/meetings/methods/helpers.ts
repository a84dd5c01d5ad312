import type { PeopleRoles } from "korvessa-schema/models/meetings/meeting";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";

type Invitation = Readonly<{
  recipientsIds: readonly string[];
  /** Of a meeting that is there already: its people keep their answers. */
  meetingId?: string | undefined;
  /** Who invites. */
  personId: string;
  communityId: string;
}>;

/**
 * The people of a private meeting with their roles: who invites, and those who have yet to answer. Whoever changes a
 * meeting stays in it as what they are.
 */
export function getPeopleRoles({ recipientsIds, meetingId, personId, communityId }: Invitation): PeopleRoles {
  const roles = collectionHere(COLLECTIONS_NAMES.MEETINGS_ROLES);
  const memberships = collectionHere(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  const idsOf = (key: RoleKey): string[] => {
    const role = roles.findOne({ communityId, key }, { fields: { _id: 1 } });
    return role ? [role._id] : [];
  };
  const present = (id: string): string[] => {
    const membership = meetingId ? memberships.findOne({ personId: id, meetingId, communityId }) : undefined;
    return membership?.getRoles().map(({ _id }) => _id) ?? [];
  };
  const unresponded = idsOf(ROLES_KEYS.UNRESPONDED);
  const invited = recipientsIds.map((id) => {
    const rolesIds = present(id);
    return [id, { rolesIds: rolesIds.length > 0 ? rolesIds : unresponded }] as const;
  });
  const own = meetingId ? present(personId) : idsOf(ROLES_KEYS.REQUESTOR);
  return { ...Object.fromEntries(invited), ...(own.length > 0 && { [personId]: { rolesIds: own } }) };
}
