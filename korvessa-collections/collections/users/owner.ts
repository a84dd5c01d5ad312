import { endSessions } from "korvessa-platform/accounts/login-tokens";
import * as accounts from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { outbox } from "korvessa-platform/jobs/outbox";
import { Id, schema } from "korvessa-platform/schema/schema";
import type Community from "korvessa-collections/models/communities/community";
import { updateLoginQrCodeUrl } from "korvessa-collections/collections/users/hooks";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The outside work that tells an address' owner that the user is theirs now, and how they come in. */
export const OWNER_NOTICE = "OWNER_NOTICE";

export const ownerNoticeSchema = schema({ userId: Id, communityId: Id });

/** Whoever has come without the mails of the address hears nothing more of its owner on their phone, which notes itself anew. */
export function forgetPhones(userId: string): void {
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE).table.find({
    selector: { userId },
    fields: { _id: 1 },
  });
  getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).table.update(
    { personId: { $in: people.map(({ _id }) => _id) } },
    { $unset: { playerIds: "", eventPlayerIds: "" } },
    { multi: true },
  );
}

/**
 * Whoever signs up chooses an address without showing that it is theirs. Before the user whom it has named gets more in a
 * community than anybody can take, what was set up by then ends, other addresses included. Does nothing for all others, nor
 * a second time.
 */
export function leaveToOwner(
  community: Community,
  userId: string,
  address: string,
  { isAdministrator = false } = {},
): boolean {
  return atomic(() => {
    if (!accounts.isDoubted(userId, isAdministrator)) return false;
    const users = getCollection(COLLECTIONS_NAMES.USERS);
    const { emails = [], loginQrCode } =
      users.findOne(userId, { fields: { emails: 1, loginQrCode: 1 } }) ?? {};
    if (emails.length > 1) {
      const own = [{ address: address.trim().toLowerCase(), verified: false }];
      users.update(userId, { $set: { emails: own } });
      // The mails may have gone to another of them.
      endSessions(userId);
    }
    accounts.leaveToOwner(userId);
    getCollection(COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS).endAll(userId);
    forgetPhones(userId);
    if (loginQrCode) updateLoginQrCodeUrl(community, userId);
    return true;
  });
}

/** For whom a list of the organisers has named by their address. Who had signed up with it hears how they come in. */
export function registerOwner(community: Community, personId: string | undefined, address: string): void {
  const { userId } = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(personId) ?? {};
  if (!userId || !accounts.isDoubted(userId)) return;
  // A list may go on naming somebody by the address that they had.
  const named = getCollection(COLLECTIONS_NAMES.USERS).findOneByEmail(address, community.accountId);
  if (named?._id === userId && leaveToOwner(community, userId, address) && community.hasLaunched)
    outbox.add(OWNER_NOTICE, { userId, communityId: community._id }, { isAwaited: false });
}
