import { endClaim } from "korvessa-collections/collections/users/claims";
import { keepForOwner, type Office } from "korvessa-collections/collections/users/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Selector } from "korvessa-platform/documents/types";
import type Community from "korvessa-collections/models/communities/community";
import type Profile from "korvessa-collections/models/people/profile";
import { email } from "korvessa-schema/types/helpers";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { createPasswordResetUrl } from "korvessa-utilities/lib/accounts/authenticated-url";

const { COMMUNITIES, PASSWORD_RESET_TOKENS, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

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

/** Who administers an event now, by their addresses. */
const findAddresses = ({ _id: communityId }: Community, also: Selector = {}): readonly string[] =>
  getCollection(PEOPLE_PROFILES)
    .find({ communityId, "membership.isAdmin": true, removedAt: null, ...also })
    .map((profile) => profile.primaryEmail() ?? profile.getFullName());

export const describeAdministrators = (event: Community): string =>
  `Administered by: ${findAddresses(event).join(", ")}`;

/** Fails where nobody would look after the event any more. */
export function requireAdministrator(event: Community, former: readonly Profile[], coming?: string): void {
  const left = findAddresses(event, { _id: { $nin: former.map(({ _id }) => _id) } });
  const isReplaced = coming !== undefined && !former.some((profile) => profile.primaryEmail() === coming);
  if (former.length > 0 && left.length === 0 && !isReplaced)
    throw new Error(
      `Nobody would administer ${event.name ?? event._id} any more. First let somebody else do so: --administrator ADDRESS`,
    );
}

/** What those may do all the same from whom an office was taken. */
export const describeRest = (event: Community, addresses: readonly string[]): readonly string[] =>
  findMembers(event, addresses).flatMap(({ membership: { isAdmin, isEventStaff } }, index) => {
    if (isAdmin)
      return `${addresses[index]} administers it all the same, and so checks people in: --remove-administrator takes that back.`;
    return isEventStaff
      ? `${addresses[index]} checks people in all the same: --remove-event-staff takes that back.`
      : [];
  });

/** Which other events somebody administers all the same: a copy of an event takes its administrators over. */
export function describeElsewhere({ personId, communityId }: Profile, address: string): readonly string[] {
  const others = getCollection(PEOPLE_PROFILES)
    .find({ personId, communityId: { $ne: communityId }, "membership.isAdmin": true, removedAt: null })
    .map((profile) => profile.communityId);
  const slugs = getCollection(COMMUNITIES)
    .find({ _id: { $in: others }, removedAt: null }, { sort: { slug: 1 } })
    .map(({ _id, slug = _id }) => slug);
  if (slugs.length === 0) return [];
  return [
    `${address} goes on administering ${slugs.join(", ")}: --remove-administrator takes that back there as well.`,
  ];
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

export const describeStaff = (event: Community, address: string, userId: string): string =>
  `${address} checks people in and sets a password here, until this time tomorrow:
  ${passwordLink(event, userId)}`;
