import { isMereClaim, noteNewAddresses } from "korvessa-platform/accounts/owner";
import { toAddress } from "korvessa-platform/accounts/users";
import { getCollection } from "korvessa-platform/collection/registry";
import type User from "korvessa-collections/models/users/user";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/*
 * Members can add any address to their own. Who names it means its owner, and not them: their account stays as it is, and
 * the owner begins as somebody new.
 */

/** The user whom somebody else means by an address. */
export function findNamed(address: string | null | undefined, accountId: string): User | undefined {
  const user = getCollection(COLLECTIONS_NAMES.USERS).findOneByEmail(address, accountId);
  return user && address && isMereClaim(user._id, address) ? undefined : user;
}

/** Makes an address free that a user has only added to their own. Answers whether it was so. */
export function endClaim(address: string, accountId: string, isAdministrator = false): boolean {
  const users = getCollection(COLLECTIONS_NAMES.USERS);
  const user = users.findOneByEmail(address, accountId);
  if (!user || !isMereClaim(user._id, address, isAdministrator)) return false;
  const emails = user.emails ?? [];
  const own = emails.filter((email) => email.address !== toAddress(address));
  users.update(user._id, { $set: { emails: own } });
  noteNewAddresses(
    user._id,
    emails.map((email) => email.address),
    own.map((email) => email.address),
  );
  // The links went to the first address.
  if (emails[0] !== own[0]) getCollection(COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS).endAll(user._id);
  return true;
}
