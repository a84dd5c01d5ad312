import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

/** Who administers the community in which the account gathers its people. */
function findAccountAdmins(accountId: string): string[] {
  const container = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOneContainerByAccountId(accountId);
  if (!container) return [];
  const admins = { communityId: container._id, "membership.isAdmin": true, removedAt: null };
  return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
    .find(admins)
    .map(({ personId }) => personId);
}

/**
 * Lets those administer a new community who administer its account's container, and the user who makes it. Who
 * looks after another event of the account gets no rights by that.
 */
export function createAdmins(accountId: string, communityId: string, userId?: string): void {
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const administrators = getCollection(COLLECTIONS_NAMES.PEOPLE).find({
    accountId,
    $or: [{ _id: { $in: findAccountAdmins(accountId) } }, ...(userId ? [{ userId }] : [])],
  });
  for (const person of administrators.fetch()) {
    const { _id: personId } = person;
    const present = profiles.findOne({ personId, communityId });
    const membership = { isAdmin: true };
    if (present) profiles.update(present._id, { $set: { "membership.isAdmin": true } }, { communityId });
    else profiles.insert({ ...pick(person, "firstName", "lastName"), personId, communityId, membership });
  }
}
