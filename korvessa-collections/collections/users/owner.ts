import * as accounts from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { outbox } from "korvessa-platform/jobs/outbox";
import { Id, schema } from "korvessa-platform/schema/schema";
import type Community from "korvessa-collections/models/communities/community";
import { updateLoginQrCodeUrl } from "korvessa-collections/collections/users/hooks";
import { mayAnybodyJoin } from "korvessa-collections/collections/users/sign-up";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";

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

/** Where somebody takes part whose sessions end: here, and in all that is open and not over. Each has a page of its own. */
function eventsOf(userId: string, here: string): ReadonlySet<string> {
  const { COMMUNITIES, PEOPLE, PEOPLE_PROFILES } = COLLECTIONS_NAMES;
  const personId = getCollection(PEOPLE).findOne({ userId })?._id;
  const profiles = personId ? getCollection(PEOPLE_PROFILES).find({ personId, removedAt: null }).fetch() : [];
  const _id = { $in: profiles.map(({ communityId }) => communityId) };
  const type = { $ne: COMMUNITY_TYPES.ACCOUNT_CONTAINER.value };
  const open = getCollection(COMMUNITIES).findHasNotEnded({ _id, type, hasLaunched: true, removedAt: null });
  return new Set([here, ...open.map((event) => event._id)]);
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
 * Whoever signs up chooses an address without showing that it is theirs. Before the user whom it has named gets more in a
 * community than anybody can take, they begin anew, and mails lead the owner in. Does nothing for all others, nor a second
 * time.
 */
export function leaveToOwner(
  community: Community,
  userId: string,
  address: string,
  { isAdministrator = false } = {},
): void {
  atomic(() => {
    if (!accounts.doubtOf(userId, address, isAdministrator)) return;
    beginAnew(userId, address);
    const fields = { loginQrCode: 1 } as const;
    if (getCollection(COLLECTIONS_NAMES.USERS).findOne(userId, { fields })?.loginQrCode)
      updateLoginQrCodeUrl(community, userId);
    for (const communityId of eventsOf(userId, community._id))
      outbox.add(OWNER_NOTICE, { userId, communityId }, { isAwaited: false });
  });
}

/**
 * What an address gets in a community: a `role` there for it alone, as on a stage or at a booth; `membership`, which anybody
 * can take where sign-up is open; or the `name` of somebody else, for a member who was another one.
 */
export type Gain = "role" | "membership" | "name";

/** What awaits the launch. Whether anybody can come in is known by then. */
const dueAt = (communityId: string, isRole: boolean): string =>
  isRole ? communityId : `${communityId}/member`;

/** Before an address gets something. An event that is not open yet gives nothing: there it waits. */
export function registerOwner(community: Community, address: string, gain: Gain = "role"): void {
  const userId = getCollection(COLLECTIONS_NAMES.USERS).findOneByEmail(address, community.accountId)?._id;
  const doubt = userId && accounts.doubtOf(userId, address);
  if (!doubt || (gain === "name" && doubt !== "later")) return;
  const isRole = gain === "role";
  if (!community.hasLaunched) accounts.askOwnerLater(userId, address, dueAt(community._id, isRole));
  else if (isRole || !mayAnybodyJoin(community)) leaveToOwner(community, userId, address);
}

/** For whom a list has named by an address: it may be one that they had, and somebody else's now. */
export function registerListed(
  community: Community,
  personId: string | undefined,
  address: string,
  gain?: Gain,
): void {
  const { userId } = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(personId) ?? {};
  const named = getCollection(COLLECTIONS_NAMES.USERS).findOneByEmail(address, community.accountId);
  if (userId && named?._id === userId) registerOwner(community, address, gain);
}

/** The event is open now, and gives what has waited for that. */
export function registerOwnersAtLaunch(community: Community): void {
  const due = [true, ...(mayAnybodyJoin(community) ? [] : [false])].map((isRole) =>
    dueAt(community._id, isRole),
  );
  for (const { userId, address } of accounts.findDue(due)) leaveToOwner(community, userId, address);
}
