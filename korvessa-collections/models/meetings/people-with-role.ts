import { getCollection } from "korvessa-platform/collection/registry";
import type { FieldChoice } from "korvessa-platform/documents/types";
import type Person from "korvessa-collections/models/people/person";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { RoleKey } from "korvessa-utilities/constants/roles";

type Wanted = Readonly<{
  meetingId: string;
  communityId: string;
  /** With the comparisons `$in` and `$nin` several keys. */
  key?: RoleKey | readonly RoleKey[];
  /** In place of the key. */
  rolesIds?: readonly string[];
  personFields?: FieldChoice | undefined;
}>;

/** The people who take part in a meeting in a role whose key compares like this with the given one. */
export function peopleWithRoleKey(
  { meetingId, communityId, key, rolesIds, personFields }: Wanted,
  comparison: "$eq" | "$in" | "$nin" = "$eq",
): Person[] {
  const roles = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES);
  const ids =
    rolesIds ??
    roles.find({ communityId, key: { [comparison]: key } }, { fields: { _id: 1 } }).map(({ _id }) => _id);
  const peopleIds = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
    .find({ meetingId, communityId, rolesIds: { $in: ids } }, { fields: { personId: 1 } })
    .map(({ personId }) => personId);
  return getCollection(COLLECTIONS_NAMES.PEOPLE)
    .find({ _id: { $in: peopleIds } }, { fields: personFields })
    .fetch();
}
