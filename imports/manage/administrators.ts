import { leaveToOwner } from "korvessa-collections/collections/users/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type Community from "korvessa-collections/models/communities/community";
import { email } from "korvessa-schema/types/helpers";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { createPasswordResetUrl } from "korvessa-utilities/lib/accounts/authenticated-url";

const { PASSWORD_RESET_TOKENS, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

const addressSchema = email("email", { optional: false });

export const readAddress = (given: string): string => addressSchema.parse({ email: given }).email;

/** Lets somebody administer an event, who need not have been heard of before. Answers the id of the user. */
export function appoint(event: Community, address: string): string {
  const { _id: communityId, accountId } = event;
  const membership = { isAdmin: true };
  return atomic(() => {
    const { userId, profileId } = getCollection(USERS).findOrCreatePersonProfile(
      { accountId, communityId, email: address },
      { membership },
    );
    leaveToOwner(event, userId, { isAdministrator: true });
    if (profileId) getCollection(PEOPLE_PROFILES).update(profileId, { $set: { "membership.isAdmin": true } });
    return userId;
  });
}

/** For a day this link lets whoever has it choose the user's password, once. */
function passwordLink(event: Community, userId: string): string {
  const communityId = event._id;
  const { token } = getCollection(PASSWORD_RESET_TOKENS).createNew({ userId, communityId });
  return createPasswordResetUrl(event.appHost(), { token, communityId });
}

export const describeAdministrator = (event: Community, address: string, userId: string): string =>
  `${address} administers it and sets a password here, until this time tomorrow:
  ${passwordLink(event, userId)}`;
