import type { LoginServiceName } from "imports/sign-in/login-names";
import type { Identity } from "imports/sign-in/server/identity";
import { join } from "korvessa-api/api/users/methods/check-or-create-profile";
import type Community from "korvessa-collections/models/communities/community";
import { admitOwner } from "korvessa-collections/collections/users/owner";
import { mayAnybodyJoin } from "korvessa-collections/collections/users/sign-up";
import type { Found } from "korvessa-platform/accounts/login";
import { doubtOwner } from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { equals } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { omitNullAndUndefinedValues } from "korvessa-utilities/common/objects";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";

const refuse = (reason: string): never => {
  throw new MethodError(NOT_ALLOWED_ERROR, reason);
};

const STRANGER = "You are not registered for this event. Please ask the organisers.";

/** What decides whom an event's sign-in service can name. */
const wordOf = ({ ssoStrategy, oAuthProvider }: Community) => {
  const { authorizationUrl, tokenUrl, userInfoUrl, issuer, vouchesForEmails } = oAuthProvider ?? {};
  return omitNullAndUndefinedValues({
    ssoStrategy,
    authorizationUrl,
    tokenUrl,
    userInfoUrl,
    issuer,
    vouchesForEmails,
  });
};

/**
 * Whether somebody looks after the platform, or administers another event, whose word on who its people are is not
 * this event's.
 */
export function administersElsewhere(
  userId: string,
  community: Community,
  word: (event: Community) => unknown = wordOf,
): boolean {
  const supervisor = { selector: { _id: userId, isSupervisor: true }, limit: 1 };
  if (getCollection(COLLECTIONS_NAMES.USERS).table.count(supervisor) > 0) return true;
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE).table.find({
    selector: { userId },
    fields: { _id: 1 },
  });
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).table.find({
    selector: {
      personId: { $in: people.map(({ _id }) => _id) },
      communityId: { $ne: community._id },
      $or: [{ "membership.isAdmin": true }, { "membership.isKorvessaAdmin": true }],
      removedAt: null,
    },
    fields: { communityId: 1 },
  });
  return profiles.some(({ communityId }) => {
    const other = communities.findOne(typeof communityId === "string" ? communityId : null);
    return other !== undefined && !equals(word(other), word(community));
  });
}

/** The user of the account who has the address that the service has made sure of. */
function findByAddress(
  { email, isEmailVouched }: Identity,
  community: Community,
  browser: unknown,
): string | undefined {
  const user = getCollection(COLLECTIONS_NAMES.USERS).findOneByEmail(email, community.accountId);
  if (!user) return undefined;
  if (!isEmailVouched)
    refuse(
      "There is already an account with your e-mail address, and the sign-in service does not say that the address is yours. Please ask the organisers.",
    );
  // The service is the choice of this event's administrators, who could otherwise become those of all events.
  if (administersElsewhere(user._id, community))
    refuse("You administer other events too. Please sign in with your e-mail address and password.");
  return !email || admitOwner(community, user._id, email, browser) ? user._id : undefined;
}

/** Who is new can come in where anybody may, as by the form to sign up. */
function addMember({ email, isEmailVouched, firstName, lastName }: Identity, community: Community): string {
  if (!mayAnybodyJoin(community)) refuse(STRANGER);
  const { _id: communityId, accountId, signUpCampaignTemplateId: _templateId } = community;
  const { userId } = getCollection(COLLECTIONS_NAMES.USERS).findOrCreatePersonProfile(
    { email, accountId, communityId },
    omitNullAndUndefinedValues({ firstName, lastName, _templateId }),
  );
  if (email && !isEmailVouched) doubtOwner(userId, email, "slight");
  return userId;
}

/**
 * The user whom an outside service has signed in to an event. They are found again by what the service calls them, until the
 * account is left to the owner of its address.
 */
export function findOrAddMember(
  service: LoginServiceName,
  identity: Identity,
  community: Community,
  browser: unknown,
): Found {
  const { accountId, _id: communityId } = community;
  const { issuer, subject, entry = {} } = identity;
  const known = `${service} ${issuer} ${subject}`;
  const { table } = getCollection(COLLECTIONS_NAMES.USERS);
  const userId = atomic(() => {
    const [user] = table.find({ selector: { accountId, "services.identities": known }, limit: 1 });
    const _id = user?._id ?? findByAddress(identity, community, browser) ?? addMember(identity, community);
    const isSame = user && equals(memberOf(user["services"], service), { id: subject, ...entry });
    if (!isSame)
      table.update(
        { _id },
        {
          $addToSet: { "services.identities": known },
          $set: { [`services.${service}`]: { id: subject, ...entry } },
        },
      );
    // Whoever is known from another event would be signed in as nobody.
    if (join(_id, accountId, communityId) === false) refuse(STRANGER);
    return _id;
  });
  const same = { selector: { _id: userId, "services.identities": known }, limit: 1 };
  return { userId, realm: communityId, isStillTrue: () => table.count(same) > 0 };
}
