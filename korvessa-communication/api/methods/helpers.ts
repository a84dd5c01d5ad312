/*
 * Resolves an email address, an account and a community to the user and profile behind them, or
 * throws an error that a form can show. The search narrows step by step: the community, the user
 * within the account, the person of that user, and the person's profile in the community.
 */
import { profileIn } from "korvessa-api/api/users/list-profile";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import type Community from "korvessa-collections/models/communities/community";
import type Profile from "korvessa-collections/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SCOPE_NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";

/**
 * Both may be undefined, so callers can pass on what they have and leave the refusal to
 * findMember.
 */
type Place = Readonly<{ accountId: string | undefined; communityId: string | undefined }>;
type Found = Readonly<{ community: Community; userId: string; profile: Profile }>;

export const PASSWORD_RESET_NOT_FOUND = "communication.sendPasswordReset.notFound";

/** Finds who takes part in the community with this address. The error says which field of the form is wrong. */
export function findMember(
  email: string | undefined,
  { accountId, communityId }: Place,
  code: string,
): Found {
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  // Carries no field, since a missing account or community is not the fault of what was typed; the
  // errors made by fail point at "email".
  if (!accountId || !community) throw new MethodError(SCOPE_NOT_FOUND_ERROR, "There is no such community");
  const fail = (reason: string) => new MethodError(code, reason, [{ name: "email" }]);
  const user = getCollection(COLLECTIONS_NAMES.USERS).findOneByEmail(email, accountId);
  if (!user) throw fail("Failed to find user by email and accountId.");
  const person = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne({ userId: user._id });
  // A user without a person ends in the same error as a person without a profile here.
  const profile = person && profileIn(person, community);
  if (!profile) throw fail("This user does not have permission to access this community.");
  return { community, userId: user._id, profile };
}

export function buildDetailsForPasswordReset(
  email: string | undefined,
  accountId: string | undefined,
  communityId: string | undefined,
): Readonly<{ community: Community; userId: string }> {
  return findMember(email, { accountId, communityId }, PASSWORD_RESET_NOT_FOUND);
}
