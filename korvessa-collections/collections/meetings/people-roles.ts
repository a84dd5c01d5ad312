import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type { PeopleRoles } from "korvessa-schema/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { partition } from "korvessa-vendor/lodash";

type Kind = Readonly<{
  communityId: string;
  isPrivate?: boolean | undefined;
  mandatory?: boolean | undefined;
}>;

/** Who is in the meeting by its own choice of people. At a public one the others have come by themselves. */
function chosenPeople(
  meetingId: string,
  { communityId, isPrivate }: Kind,
  defaultRolesIds: string[],
): Selector {
  const rolesIds = isPrivate ? { $exists: true } : { $exists: true, $nin: defaultRolesIds };
  return { meetingId, communityId, rolesIds };
}

/** The people whom a meeting has chosen become its audience when it is mandatory, else they leave it. */
export function clearPeopleRoles(meetingId: string, kind: Kind, who: Selector = {}): void {
  const { communityId, mandatory } = kind;
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  const defaultRolesIds = [
    ...getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).findDefaultRolesIds(communityId),
  ];
  const selector = { ...chosenPeople(meetingId, kind, defaultRolesIds), ...who };
  if (mandatory) {
    const isNoAudience = { rolesIds: { $exists: true, $nin: defaultRolesIds } };
    memberships.update(
      { ...selector, ...isNoAudience },
      { $set: { rolesIds: defaultRolesIds } },
      { multi: true },
    );
  } else memberships.remove(selector, { checkMandatory: false });
}

/**
 * Makes the meeting's people those that a write has named, with the roles that it gives them. Whoever has asked for it
 * comes first: the others hear by whom they are asked.
 */
export function updateMemberships(
  meetingId: string,
  { _peopleRoles, ...kind }: Kind & Readonly<{ _peopleRoles: PeopleRoles }>,
  skipReset = false,
): void {
  if (!skipReset) clearPeopleRoles(meetingId, kind, { personId: { $nin: Object.keys(_peopleRoles) } });
  const { communityId } = kind;
  const requestor = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).findRolesIdsByKey(
    [communityId],
    ROLES_KEYS.REQUESTOR,
  );
  const inOrder = partition(Object.entries(_peopleRoles), ([, { rolesIds }]) =>
    rolesIds.some((id) => requestor.includes(id)),
  ).flat();
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  for (const [personId, { rolesIds, position }] of inOrder) {
    const membership = { meetingId, personId, communityId };
    memberships.upsert(membership, {
      $setOnInsert: membership,
      $set: { rolesIds, ...(position !== undefined && { position }) },
    });
  }
}
