import { endClaim } from "korvessa-collections/collections/users/claims";
import { keepForOwner, type Office } from "korvessa-collections/collections/users/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type Community from "korvessa-collections/models/communities/community";
import type Profile from "korvessa-collections/models/people/profile";
import { email } from "korvessa-schema/types/helpers";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { createPasswordResetUrl } from "korvessa-utilities/lib/accounts/authenticated-url";

const { PASSWORD_RESET_TOKENS, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

const addressSchema = email("email", { optional: false });

export const readAddress = (given: string): string => addressSchema.parse({ email: given }).email;

/** Gives somebody an office, who need not have been heard of before. Answers the id of the user. */
export function appoint(event: Community, address: string, office: Office = "isAdmin"): string {
  const { _id: communityId, accountId } = event;
  return atomic(() => {
    endClaim(address, accountId, office === "isAdmin");
    const { userId, profileId } = getCollection(USERS).findOrCreatePersonProfile(
      { accountId, communityId, email: address },
      { membership: { [office]: true } },
    );
    keepForOwner(event, address, office);
    if (profileId)
      getCollection(PEOPLE_PROFILES).update(profileId, { $set: { [`membership.${office}`]: true } });
    return userId;
  });
}

/** Those whose addresses these are, as they take part in the event. */
export const findMembers = (event: Community, addresses: readonly string[]): readonly Profile[] =>
  addresses.map((address) => {
    const [person] = getCollection(USERS).getPeopleByEmails([address], event.accountId);
    const profile = person?.profileFor(event._id);
    if (!profile)
      throw new Error(`Nobody with the address ${address} takes part in ${event.name ?? event._id}`);
    return profile;
  });

/** Takes an office back. They go on taking part. */
export const dismiss = ({ _id, communityId }: Profile, office: Office): void =>
  void getCollection(PEOPLE_PROFILES).update(
    _id,
    { $set: { [`membership.${office}`]: false } },
    { communityId },
  );

/** For a day this link lets whoever has it choose the user's password, once. */
function passwordLink(event: Community, userId: string): string {
  const communityId = event._id;
  const { token } = getCollection(PASSWORD_RESET_TOKENS).createNew({ userId, communityId });
  return createPasswordResetUrl(event.appHost(), { token, communityId });
}

export const describeAdministrator = (event: Community, address: string, userId: string): string =>
  `${address} administers it and sets a password here, until this time tomorrow:
  ${passwordLink(event, userId)}`;

export const describeStaff = (event: Community, address: string, userId: string): string =>
  `${address} checks people in and sets a password here, until this time tomorrow:
  ${passwordLink(event, userId)}`;
