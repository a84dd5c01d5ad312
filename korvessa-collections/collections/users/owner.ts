import * as accounts from "korvessa-platform/accounts/owner";
import { findUser } from "korvessa-platform/accounts/users";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { outbox } from "korvessa-platform/jobs/outbox";
import { Id, schema } from "korvessa-platform/schema/schema";
import { addressWord, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import type Community from "korvessa-collections/models/communities/community";
import type User from "korvessa-collections/models/users/user";
import { findAdministrators } from "korvessa-collections/collections/people/administrators";
import { endClaim, findNamed } from "korvessa-collections/collections/users/claims";
import { updateLoginQrCodeUrl } from "korvessa-collections/collections/users/hooks";
import { mayAnybodyJoin } from "korvessa-collections/collections/users/sign-up";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The outside work that asks an address' owner whether it was they who have signed up with it. */
export const OWNER_NOTICE = "OWNER_NOTICE";

export const ownerNoticeSchema = schema({ userId: Id, communityId: Id });

export const askOwner = (userId: string, communityId: string): void =>
  outbox.add(OWNER_NOTICE, { userId, communityId }, { isAwaited: false });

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

/** Ends what was set up for a user before the owner of the address came, other addresses included. */
export function beginAnew(userId: string, address: string): void {
  const users = getCollection(COLLECTIONS_NAMES.USERS);
  if ((users.findOne(userId, { fields: { emails: 1 } })?.emails?.length ?? 0) > 1)
    users.update(userId, { $set: { emails: [{ address: address.trim().toLowerCase(), verified: false }] } });
  accounts.leaveToOwner(userId, address);
  getCollection(COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS).endAll(userId);
  forgetPhones(userId);
}

/**
 * Somebody else vouches that whoever comes is the owner of an address. Answers whether its user is theirs: one who has only
 * added it to their own keeps the account.
 */
export function admitOwner(community: Community, userId: string, address: string, browser: unknown): boolean {
  if (accounts.meetOwner(userId, address, browser)) return true;
  if (endClaim(address, community.accountId)) return false;
  if (!accounts.doubtOf(userId, address)) return true;
  atomic(() => {
    beginAnew(userId, address);
    const fields = { loginQrCode: 1 } as const;
    if (getCollection(COLLECTIONS_NAMES.USERS).findOne(userId, { fields })?.loginQrCode)
      updateLoginQrCodeUrl(community, userId);
  });
  return true;
}

/**
 * What an address gets in a community: a `role` there for it alone, as on a stage or at a booth; `membership`, which anybody
 * can take where sign-up is open; or the `name` of somebody else, for a member who was another one.
 */
export type Gain = "role" | "membership" | "name";

/** What is kept for an address' owner: all of an event, or only as long as not anybody can come in. */
const keptOf = (communityId: string, isRole: boolean): string =>
  isRole ? communityId : `${communityId}/member`;

/** Who looks after an event has all of it already, also under a new address. */
function administers(userId: string, { _id: communityId }: Community): boolean {
  const personId = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne({ userId })?._id;
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const own = personId ? profiles.findOne({ personId, communityId, removedAt: null }) : undefined;
  return own?.isAdmin() === true;
}

/** What an operator lets somebody do for an event. */
export type Office = "isAdmin" | "isEventStaff";

/**
 * Before an address gets something in a community. Whoever signs up chooses an address without showing that it is theirs: what
 * not anybody can take waits there until its owner has come, and who uses the address is a visitor meanwhile. Nobody's
 * password ends by that. In an open event, and where an operator appoints somebody, they hear of it at once.
 */
export function keepForOwner(community: Community, address: string, gain: Gain | Office = "role"): void {
  const { _id: communityId, accountId, hasLaunched } = community;
  const isOffice = gain === "isAdmin" || gain === "isEventStaff";
  const isRole = isOffice || gain === "role";
  const userId = findNamed(address, accountId)?._id;
  const doubt = userId && accounts.doubtOf(userId, address, gain === "isAdmin");
  if (!doubt || (gain === "name" && doubt !== "later")) return;
  if (!isOffice && administers(userId, community)) return;
  if (hasLaunched && !isRole && mayAnybodyJoin(community)) return;
  atomic(() => {
    const here = keptHere(community);
    const isAsked =
      hasLaunched && accounts.keptIn(findUser({ _id: userId })).some(({ what }) => here.includes(what));
    accounts.keepForOwner(userId, address, keptOf(communityId, isRole));
    if (isAsked || !(hasLaunched || isOffice)) return;
    accounts.askSessions(userId, address);
    askOwner(userId, communityId);
  });
}

/** Who administers a new event since they do so in another one: what waits there for an address' owner waits here too. */
export function keepAsElsewhere({ _id: communityId }: Community): void {
  for (const userId of findAdministrators(communityId))
    for (const { address } of accounts.keptIn(findUser({ _id: userId })))
      accounts.keepForOwner(userId, address, keptOf(communityId, true));
}

/** Who comes while anybody may is a member in their own right, also when that ends. */
export function noteComing(community: Community, userId: string): void {
  if (mayAnybodyJoin(community)) accounts.release(userId, keptOf(community._id, false));
}

/** What of it is kept in an event now. */
export const keptHere = (community: Community): readonly string[] =>
  [true, ...(mayAnybodyJoin(community) ? [] : [false])].map((isRole) => keptOf(community._id, isRole));

/** For whom a list has named by an address: it may be one that they had, and somebody else's now. */
export function registerListed(
  community: Community,
  personId: string | undefined,
  address: string,
  gain?: Gain,
): void {
  const { userId } = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(personId) ?? {};
  if (userId && findNamed(address, community.accountId)?._id === userId)
    keepForOwner(community, address, gain);
}

/**
 * The addresses by which lists know a person, and which nobody has shown to be theirs. Lists go on meaning the same person
 * when that one takes another address, who would get there what the owner is given.
 */
export function findListedUnproven(user: User, personId: string): readonly string[] {
  const addresses = (user.emails ?? []).flatMap(({ address }) => address ?? []);
  const doubted = addresses.filter((address) => accounts.doubtOf(user._id, address));
  if (doubted.length === 0) return [];
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).find({ personId }).fetch();
  const recordId = { $in: profiles.map(({ _id }) => _id) };
  return doubted.filter(
    (address) => lastImports.findOne({ recordId, words: addressWord(address) }) !== undefined,
  );
}

/** For whom a list has named by an id: it may stand for the owner of an address, with which somebody else has signed up. */
export function registerKnown(community: Community, personId: string): void {
  const { userId } = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(personId) ?? {};
  const user = userId && getCollection(COLLECTIONS_NAMES.USERS).findOne(userId);
  for (const address of user ? findListedUnproven(user, personId) : []) keepForOwner(community, address);
}
