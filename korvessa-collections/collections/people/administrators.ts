/*
 * Finds the profiles of one community that are marked as administrator and not removed, and
 * follows their person ids to the user ids it returns.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The ids of the users who look after a community. */
export function findAdministrators(communityId: string): string[] {
  const administrators = { communityId, "membership.isAdmin": true, removedAt: null };
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).find(administrators, {
    fields: { personId: 1 },
  });
  // Without administrators this list is empty, and $in then matches nobody.
  const _id = { $in: profiles.map(({ personId }) => personId) };
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE).find({ _id }, { fields: { userId: 1 } });
  return people.map(({ userId }) => userId);
}
