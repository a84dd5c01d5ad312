/*
 * Reads a community's key, a person and their profile there, and returns the names and e-mail
 * address encrypted with that key, or null if one of the three is missing.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { encryptAndEncode } from "korvessa-utilities/common/encryption";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type EncryptedData = Readonly<Record<"firstName" | "lastName" | "fullName" | "email", string>>;

/** Who somebody is, for the outside service that shares the community's key. Without a key nobody is told. */
export function findEncryptedPIIData({
  personId,
  communityId,
}: Readonly<{ personId: string; communityId: string }>): EncryptedData | null {
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  // A missing community becomes an empty object, so it ends in the same null as a community
  // without a key.
  const { tokenEncryptionKey: key } =
    communities.findOne(communityId, { fields: { tokenEncryptionKey: 1 } }) ?? {};
  const person = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(personId, { fields: { userId: 1 } });
  const profile = person?.profileFor(communityId, { firstName: 1, lastName: 1 });
  // An empty key counts as none, so nothing is ever encrypted with it.
  if (!key || !person || !profile) return null;
  const encrypt = (value: string | undefined): string => encryptAndEncode(value, key);
  return {
    firstName: encrypt(profile.firstName),
    lastName: encrypt(profile.lastName),
    fullName: encrypt(profile.getFullName()),
    email: encrypt(person.primaryEmail()),
  };
}
