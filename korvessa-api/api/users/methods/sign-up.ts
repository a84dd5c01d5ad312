import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import type Community from "korvessa-collections/models/communities/community";
import { requireAccessCode } from "korvessa-collections/collections/users/sign-up";
import { hashPassword } from "korvessa-platform/accounts/passwords";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { TRY_LATER } from "korvessa-platform/methods/caller-error";
import type { Connection, MethodInvocation } from "korvessa-platform/methods/invocation";
import { RateLimit } from "korvessa-platform/rate-limit";
import { turnsOfTheirOwn } from "korvessa-platform/turns";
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

/* For one network address: a whole conference hall may share it. */
const signUps = new RateLimit("sign-up", 3000);
const wrongCodes = new RateLimit("wrong access code", 300);

/**
 * In milliseconds. Where many codes were wrong, a connection has one looked at so long after that, after it was opened, or after
 * the one before. Nobody waits for others, however many guess, and whoever has filled in the form meanwhile hardly waits at all.
 */
const PAUSE = 30_000;

const tooMany = (wait: string) =>
  new MethodError("too-many-requests", `Too many people are signing up here. Please try again in ${wait}.`);

/** What many have waited for comes at the same moment. */
const ownTurn = turnsOfTheirOwn();

const nextLooks = new WeakMap<Connection, number>();

/** How long somebody had still to wait when their connection was lost, by their address: with the next one they go on. */
const rests = new Map<string, number>();

/** Right codes wait like wrong ones: who breaks off and comes back has learned nothing, and waits for the rest. */
function untilNextLook(connection: Connection, email: string, since: number): Promise<void> {
  const now = Date.now();
  const next = nextLooks.get(connection) ?? connection.openedAt + PAUSE;
  // A page waits for one answer. What a program has wait by the thousand takes up the time of everybody else.
  if (next > now + PAUSE) throw tooMany("a minute");
  const own = Math.max(next, since + PAUSE);
  const at = Math.max(now, Math.min(own, now + (rests.get(email) ?? Infinity)));
  rests.delete(email);
  nextLooks.set(connection, at + PAUSE);
  return new Promise((resolve, reject) => {
    const timer = setTimeout(resolve, at - now);
    connection.onClose(() => {
      clearTimeout(timer);
      const rest = at - Date.now();
      if (rest > 0) {
        rests.set(email, rest);
        // A later loss has its own time.
        setTimeout(() => rests.get(email) === rest && rests.delete(email), PAUSE).unref();
      }
      // A page that has only lost its connection asks again.
      reject(new MethodError(TRY_LATER, "Nobody waits for the answer any more"));
    });
  });
}

/** Hashing takes a while: nobody gets it who cannot sign up anyway. */
async function requireChance(
  community: Community,
  { email, signUpAccessCode }: DocumentOf<typeof argumentSchema>,
  { connection }: MethodInvocation,
): Promise<void> {
  const address = connection?.clientAddress ?? "";
  const place = `${address} ${community._id}`;
  if (connection && !wrongCodes.allows(place)) {
    await untilNextLook(connection, email, wrongCodes.countedAt(place));
    await ownTurn();
  }
  try {
    requireAccessCode(community, signUpAccessCode);
  } catch (error) {
    wrongCodes.take(place);
    throw error;
  }
  if (!signUps.take(address)) throw tooMany("a quarter of an hour");
}

type SignedUp = Readonly<{ isNewUser: boolean; isNewProfile: boolean }>;

async function signUpIn(call: MethodInvocation, given: DocumentOf<typeof argumentSchema>): Promise<SignedUp> {
  const { email, password, firstName, lastName, signUpAccessCode } = given;
  const { accountId, communityId } = call;
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  if (!accountId || !community)
    throw new MethodError(SCOPE_NOT_FOUND_ERROR, "The event to sign up for could not be found.");
  if (!community.isSignUpEnabled)
    throw new MethodError(NOT_ALLOWED_ERROR, "This event does not take new members by sign-up.");
  await requireChance(community, given, call);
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
