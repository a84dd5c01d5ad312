import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** They help in every community of an account, and nobody finds them in its lists. */
const membership = { isKorvessaAdmin: true, isVisible: false };

/**
 * The user of the platform's own administrator in an account, who gets a profile in the community where they have none.
 * Without them the answer is null, or with `create` a new one.
 */
export function findKorvessaAdmin(accountId: string, communityId: string, create = false): string | null {
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE);
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  return atomic(() => {
    const known = people.findOne({ accountId, "membership.isKorvessaAdmin": true });
    if (!known && !create) return null;
    const userId = known?.userId ?? getCollection(COLLECTIONS_NAMES.USERS).create({ accountId });
    const personId = known?._id ?? people.insert({ accountId, userId, membership });
    if (!known) _console.log(`--> Creating user ${userId}, person ${personId} for isKorvessaAdmin`);

    const profile = profiles.findOne({ personId, communityId });
    if (!profile) {
      _console.log(`--> Creating profile for isKorvessaAdmin, user ${userId}, person ${personId}`);
      profiles.insert({ communityId, personId, membership });
    } else if (!profile.membership?.isKorvessaAdmin)
      profiles.update(profile._id, { $set: { "membership.isKorvessaAdmin": true } }, { communityId });
    return userId;
  });
}
