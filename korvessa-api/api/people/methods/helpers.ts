import { isKeptFrom } from "korvessa-api/utils/access/kept-for-owner";
import { administersAllEventsOf, takesPartElsewhere } from "korvessa-api/utils/access/standing";
import { ADDRESS_NOTICE } from "korvessa-collections/collections/users/address-notice";
import { findListedUnproven } from "korvessa-collections/collections/users/owner";
import { keptIn, noteNewAddresses } from "korvessa-platform/accounts/owner";
import { followSession, signInOf } from "korvessa-platform/accounts/sessions";
import { checkPassword, findUser, hasPassword } from "korvessa-platform/accounts/users";
import type Person from "korvessa-collections/models/people/person";
import type User from "korvessa-collections/models/users/user";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { step } from "korvessa-api/utils/methods/step";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { MethodError, VALIDATION_ERROR } from "korvessa-platform/errors";
import { outbox } from "korvessa-platform/jobs/outbox";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { RateLimit } from "korvessa-platform/rate-limit";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PERMISSION_DENIED_ERROR, UNKNOWN_ERROR } from "korvessa-utilities/constants/errors";
import generateUserName from "korvessa-utilities/lib/accounts/generate-user-name";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { storeImageOnFilestack } from "korvessa-utilities/lib/files/filestack";
import { isEqual } from "korvessa-vendor/lodash";

const fieldsOf = (value: unknown): Readonly<Fields> => (isFields(value) ? value : {});

async function storePhoto(url: string, { communityId }: MethodInvocation): Promise<unknown> {
  const stored = await storeImageOnFilestack({ url });
  if (!stored) return undefined;
  const _id = getCollection(COLLECTIONS_NAMES.IMAGES).insert({ ...stored, communityId });
  return { ...stored, _id, communityId };
}

/**
 * A new photo comes as an address. It becomes a picture of the community before the profile refers to it. Where the
 * file service does not take it, everything else is saved, and then the member hears of it.
 */
export const scopePhoto = step((call, { selector, changes }, next) => {
  const { profilePhoto, photo, ...profile } = fieldsOf(memberOf(changes, "profile"));
  const goOn = (chosen: unknown): unknown =>
    next?.({
      selector,
      changes: {
        ...fieldsOf(changes),
        profile: { ...profile, ...(chosen !== undefined && { photo: chosen }) },
      },
    });
  if (typeof profilePhoto !== "string" || profilePhoto === "")
    return goOn(isFields(photo) ? { ...photo, communityId: call.communityId } : photo);
  if (call.isSimulation) return goOn(photo);
  return storePhoto(profilePhoto, call).then(async (stored) => {
    const answer = await goOn(stored ?? photo);
    if (!stored)
      throw new MethodError(
        UNKNOWN_ERROR,
        "The new photo could not be stored. Please try again in a moment. Everything else is saved.",
      );
    return answer;
  });
});

type Addresses = readonly (string | undefined)[];

const addressesOf = (emails: unknown): Addresses =>
  Array.isArray(emails) ? emails.map((email) => textOf(email, "address")) : [];

/** Whether the address is the user's own was found out for those that they had. */
const withStanding = (addresses: Addresses, present: unknown): Fields[] =>
  addresses
    .filter((address) => address !== undefined)
    .map((address) => {
      const known = Array.isArray(present) ? present : [];
      const verified = known.some(
        (email) => textOf(email, "address") === address.toLowerCase() && memberOf(email, "verified") === true,
      );
      return { address, verified };
    });

const MOST_ADDRESSES = 20;

const refuse = (reason: string): never => {
  throw new MethodError(VALIDATION_ERROR, reason);
};

type Change = Readonly<{ person: Person; user: User; addresses: Addresses; isChanged: boolean }>;

function requireChangeable(call: MethodInvocation, { person, user, addresses, isChanged }: Change): void {
  const { communityId, accountId = "" } = call;
  const users = collectionHere(COLLECTIONS_NAMES.USERS);
  if (addresses.length > MOST_ADDRESSES) refuse(`Nobody has more than ${MOST_ADDRESSES} e-mail addresses`);
  const isTaken = (given: string | undefined): boolean =>
    ![undefined, user._id].includes(users.findOneByEmail(given, accountId)?._id);
  if (addresses.some(isTaken)) refuse("There already exists a user with the specified email address");
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  if (isChanged && !isAdmin && !community?.isEmailChangeAllowed)
    refuse("E-mail change is not allowed to this event");
  const isVisitor = (event: string): boolean =>
    isKeptFrom(call.userId, event, () => signInOf(call.connection));
  const isOwn = person._id === call.personId;
  if (isChanged && !isOwn && !administersAllEventsOf(call.personId, person._id, isVisitor))
    throw new MethodError(
      PERMISSION_DENIED_ERROR,
      "Only who administers all events of this person can change the e-mail address.",
    );
  // They would leave it with the account, or have its mails sent to themselves.
  const isAwaited = (): boolean =>
    keptIn(findUser({ _id: user._id })).length > 0 || findListedUnproven(user, person._id).length > 0;
  if (isChanged && isOwn && isAwaited())
    refuse(
      'An event waits for the owner of your present e-mail address. Please show first that it is yours, by "Forgot Your Password".',
    );
  if (isChanged && call.realm !== undefined && takesPartElsewhere(person._id, call.realm))
    throw new MethodError(
      PERMISSION_DENIED_ERROR,
      "This e-mail address holds in other events too. Please sign in with your password to change it.",
    );
}

/** Of one user. Each writes to an address that may have been a stranger's. */
const addressChanges = new RateLimit("change of address", 5);

/** The address that was the first one until now hears of it. */
function storeAddresses(call: MethodInvocation, { user, addresses, isChanged }: Change): void {
  const { communityId, accountId = "" } = call;
  const [address] = addresses;
  const username = address ? generateUserName(address, accountId) : undefined;
  if (isChanged || user.username !== username)
    collectionHere(COLLECTIONS_NAMES.USERS).updateWithHooks(user._id, {
      $set: {
        emails: withStanding(addresses, user.emails),
        updatedAt: new Date(),
        ...(username && { username }),
      },
      ...(!username && { $unset: { username: "" } }),
    });
  const earlier = getEmailAddress(user);
  noteNewAddresses(user._id, addressesOf(user.emails), addresses);
  // A link for a new password has gone to the address that was the first one.
  if (earlier?.toLowerCase() !== address?.toLowerCase())
    getCollection(COLLECTIONS_NAMES.PASSWORD_RESET_TOKENS).endAll(user._id);
  if (communityId && earlier && earlier !== address?.toLowerCase())
    outbox.add(ADDRESS_NOTICE, { userId: user._id, communityId, address: earlier }, { isAwaited: false });
}

/** Who has found a page open must not get the account with it. */
async function requireOwnPassword(userId: string, password: string | undefined): Promise<void> {
  if (!password) refuse("Please give your password as well to change the e-mail address");
  const error = await checkPassword(userId, password ?? "");
  if (error) throw error;
}

/**
 * Gives the user of the person other e-mail addresses, by the first of which they sign in. Which user that is follows
 * from the person, not from what the client sends. Whoever has a user's addresses can sign in as that user, in all
 * events of the account, so the administrator of one of them alone does not change them.
 */
export const updateUser = step((call, argument, next) => {
  const { selector, changes } = argument;
  const emails = memberOf(memberOf(changes, "user"), "emails");
  if (!Array.isArray(emails) || call.isSimulation) return next?.(argument);
  const { accountId, connection } = call;
  const addresses = addressesOf(emails);
  const requireSession = followSession(connection);
  const findChange = (): Change | undefined => {
    const _id = textOf(selector, "_id");
    const person = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne({ _id, accountId });
    const user = person && collectionHere(COLLECTIONS_NAMES.USERS).findOne(person.userId);
    if (!user) return undefined;
    const change = { person, user, addresses, isChanged: !isEqual(addresses, addressesOf(user.emails)) };
    requireChangeable(call, change);
    return change;
  };
  const store = (): unknown => {
    // Meanwhile others may have taken the address, ended the session, or given the present address what is its owner's.
    atomic(
      () => {
        requireSession();
        const change = findChange();
        if (change?.isChanged && !addressChanges.take(change.user._id))
          refuse("This e-mail address has changed very often. Please go on in a quarter of an hour.");
        if (change) storeAddresses(call, change);
      },
      { mayRepeat: true },
    );
    return next?.(argument);
  };
  const { person, user, isChanged = false } = findChange() ?? {};
  if (!user || !isChanged || person?._id !== call.personId || !hasPassword(user._id)) return store();
  return requireOwnPassword(user._id, textOf(memberOf(changes, "user"), "password")).then(store);
});
