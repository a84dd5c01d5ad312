/*
 * Turns a visitor into a user with a profile in the event of the call. `signUpIn` refuses an event
 * that is unknown or closed to sign-up, has `requireChance` check the access code and the limit
 * per network address, and then hashes the password and hands over to `findOrCreatePersonProfile`.
 * The answer says whether the user and the profile are new, so signing up again is answered with
 * two times false and not with an error.
 */
import { checkAccessCode } from "korvessa-api/api/users/access-codes";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import type Community from "korvessa-collections/models/communities/community";
import { hashPassword } from "korvessa-platform/accounts/passwords";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { logRefusal, RateLimit } from "korvessa-platform/rate-limit";
import { SignUpSchema } from "korvessa-schema/components/sign-up/sign-up";
import { change, type DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR, SCOPE_NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { omitNullAndUndefinedValues } from "korvessa-utilities/common/objects";

/** A form may ask for the names or not. */
const argumentSchema = change(SignUpSchema, {
  firstName: { optional: true },
  lastName: { optional: true },
}).extend(scopedSchema);

/** From one network address: a whole conference hall may share it. */
const signUps = new RateLimit("sign-up", 3000);

/** Hashing takes a while: nobody gets it who cannot sign up anyway. */
async function requireChance(
  community: Community,
  given: DocumentOf<typeof argumentSchema>,
  { connection }: MethodInvocation,
): Promise<void> {
  // Comes before the limit, so a call that fails on its code takes nothing from what its network
  // address has left.
  await checkAccessCode(community, given, connection);
  // Connections that show no address are counted together under one key.
  const address = connection?.clientAddress ?? "";
  if (!signUps.take(address)) {
    logRefusal("Nobody can sign up for a while after too many others", `from ${address}`);
    throw new MethodError(
      "too-many-requests",
      "Too many people are signing up here. Please try again in a quarter of an hour.",
    );
  }
}

type SignedUp = Readonly<{ isNewUser: boolean; isNewProfile: boolean }>;

async function signUpIn(call: MethodInvocation, given: DocumentOf<typeof argumentSchema>): Promise<SignedUp> {
  const { email, password, firstName, lastName, signUpAccessCode } = given;
  const { accountId, communityId } = call;
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  if (!accountId || !community)
    throw new MethodError(SCOPE_NOT_FOUND_ERROR, "The event to sign up for could not be found.");
  // Checked before the access code, so a closed event gives the same answer whatever code was
  // sent.
  if (!community.isSignUpEnabled)
    throw new MethodError(NOT_ALLOWED_ERROR, "This event does not take new members by sign-up.");
  await requireChance(community, given, call);
  // The hash is awaited among the arguments, so it is finished before the call begins. Names that
  // the form did not ask for are dropped, not passed on as undefined.
  const { isNewUser, isNewProfile } = getCollection(COLLECTIONS_NAMES.USERS).findOrCreatePersonProfile(
    { email, accountId, communityId: community._id },
    omitNullAndUndefinedValues({
      firstName,
      lastName,
      signUpAccessCode,
      _templateId: community.signUpCampaignTemplateId,
    }),
    {},
    await hashPassword(password),
    { checkSignUpCode: true },
  );
  // Picks out the two flags, so whatever else the result may hold does not reach the visitor.
  return { isNewUser, isNewProfile };
}

/**
 * Makes a visitor a member of the event. Whoever is known in the account keeps their password, and signs in with it.
 */
export const signUp = new ValidatedMethod<DocumentOf<typeof argumentSchema>, Promise<SignedUp> | null>({
  name: "users.signUp",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: { loggedInOnly: false },
  mixins: [scoped],
  run(given) {
    return this.isSimulation ? null : signUpIn(this, given);
  },
});
