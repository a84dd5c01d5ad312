import { doubtOwner } from "korvessa-platform/accounts/owner";
import type { StoredPassword } from "korvessa-platform/accounts/passwords";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import type Community from "korvessa-collections/models/communities/community";
import { endClaim } from "korvessa-collections/collections/users/claims";
import { updateLoginQrCodeUrl } from "korvessa-collections/collections/users/hooks";
import type { Person as PersonFields } from "korvessa-schema/models/people/person";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";

type Newcomer = Readonly<{
  email?: string | null | undefined;
  accountId: string;
  communityId?: string | null | undefined;
  isSample?: boolean | undefined;
}>;

type Member = Readonly<{
  userId: string;
  personId: string;
  profileId: string | undefined;
  isNewUser: boolean;
  isNewProfile: boolean;
}>;

/** Whether somebody can come into an event without its organisers. */
export const mayAnybodyJoin = ({ isSignUpEnabled, signUpAccessCode }: Community): boolean =>
  Boolean(isSignUpEnabled) && !signUpAccessCode?.trim();

const isSameCode = (given: unknown, wanted: string): boolean =>
  typeof given === "string" && given.trim().toLowerCase() === wanted.toLowerCase();

/** Throws unless the event has no access code, or this one. */
export function requireAccessCode(community: Community | undefined, given: unknown): void {
  const wanted = community?.signUpAccessCode?.trim();
  if (wanted && !isSameCode(given, wanted))
    throw new MethodError(
      NOT_ALLOWED_ERROR,
      "Your access code is not correct. Your account was not created.",
    );
}

/**
 * Makes somebody a member of a community: as a user, as a person of the account and with a profile, each of which is
 * made where it is missing. All of it happens or nothing, and once, however many ask at the same time. Only a new
 * user gets the password; `hashPassword` prepares it. The option `checkSignUpCode` is for those who sign up themselves.
 */
export function findOrCreatePersonProfile(
  { email, accountId, communityId, isSample = false }: Newcomer,
  profileFields: Fields = {},
  personFields: Partial<PersonFields> = {},
  password?: StoredPassword,
  { checkSignUpCode = false }: Readonly<{ checkSignUpCode?: boolean }> = {},
): Member {
  const users = getCollection(COLLECTIONS_NAMES.USERS);
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE);
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  return atomic(
    () => {
      const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
      if (checkSignUpCode) requireAccessCode(community, profileFields["signUpAccessCode"]);

      // Who signs up may be anybody; all others mean the owner.
      if (email && !checkSignUpCode) endClaim(email, accountId);
      const known = users.findOneByEmail(email, accountId);
      const isNewUser = Boolean(email) && !known;
      const userId =
        known?._id ?? users.create({ accountId, email, isSample }, isNewUser ? password : undefined);
      // Nobody has shown that this address is theirs.
      if (email && isNewUser && checkSignUpCode) doubtOwner(userId, email);
      const personId = people.findOrCreate({
        ...(email && { _email: email }),
        isSample,
        ...personFields,
        userId,
        accountId,
      });
      const present = { personId, communityId, removedAt: null };
      const isNewProfile = profiles.table.count({ selector: present, limit: 1 }) === 0;
      const profileId = communityId
        ? profiles.findOrCreate({ isSample, ...profileFields, personId, communityId })
        : undefined;
      if (isNewUser && community) updateLoginQrCodeUrl(community, userId);
      return { userId, personId, profileId, isNewUser, isNewProfile };
    },
    { mayRepeat: true },
  );
}
