import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import type Community from "korvessa-collections/models/communities/community";
import { requireAccessCode } from "korvessa-collections/collections/users/sign-up";
import { hashPassword } from "korvessa-platform/accounts/passwords";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { RateLimit } from "korvessa-platform/rate-limit";
import type { Connection, MethodInvocation } from "korvessa-platform/methods/invocation";
import { SignUpSchema } from "korvessa-schema/components/sign-up/sign-up";
import { change, type DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR, SCOPE_NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { omitNullAndUndefinedValues } from "korvessa-utilities/common/objects";
import { maxBy, minBy } from "korvessa-vendor/lodash";

/** A form may ask for the names or not. */
const argumentSchema = change(SignUpSchema, {
  firstName: { optional: true },
  lastName: { optional: true },
}).extend(scopedSchema);

/* For one network address: a whole conference hall may share it. */
const signUps = new RateLimit("sign-up", 3000);
const wrongCodes = new RateLimit("wrong access code", 300);

/** In milliseconds. Where many codes were wrong, the next one is looked at so long after each further wrong one. */
const PAUSE = 250;
const MOST_WAITING = 1000;

const tooMany = (wait: string) =>
  new MethodError("too-many-requests", `Too many people are signing up here. Please try again in ${wait}.`);

type Attempt = Readonly<{
  connection: object;
  /** How many codes from this connection were wrong before. */
  wrongBefore: number;
  /** Answers whether the code was right. */
  look: () => boolean;
  turnAway: () => void;
}>;

const wrongByConnection = new WeakMap<object, number>();
const wrongFrom = (connection: object): number => wrongByConnection.get(connection) ?? 0;

/** Those whose codes wait to be looked at, by network address and event. */
const lines = new Map<string, Set<Attempt>>();

async function lookInTurn(place: string, line: Set<Attempt>): Promise<void> {
  for (;;) {
    const next = minBy([...line], "wrongBefore");
    if (!next) break;
    line.delete(next);
    if (!next.look()) await new Promise((resolve) => setTimeout(resolve, PAUSE));
  }
  lines.delete(place);
}

/**
 * Looks at one code after the other, so that trying many is slow also for whoever has many connections. Those who were
 * wrong least often come first: who knows the code gets in past all who guess. Nobody learns anything from the time, since
 * a right code waits like a wrong one.
 */
function checkInTurn(place: string, connection: Connection, check: () => void): Promise<void> {
  const line = lines.get(place) ?? new Set();
  const wrongBefore = wrongFrom(connection);
  if ([...line].some((attempt) => attempt.connection === connection)) throw tooMany("a minute");
  if (line.size >= MOST_WAITING) {
    const last = maxBy([...line], "wrongBefore");
    if (!last || last.wrongBefore <= wrongBefore) throw tooMany("a minute");
    line.delete(last);
    last.turnAway();
  }
  return new Promise((resolve, reject) => {
    const look = (): boolean => {
      try {
        check();
        resolve();
        return true;
      } catch (error) {
        reject(error);
        return false;
      }
    };
    const attempt = { connection, wrongBefore, look, turnAway: () => reject(tooMany("a minute")) };
    line.add(attempt);
    connection.onClose(() => {
      if (line.delete(attempt)) attempt.turnAway();
    });
    if (lines.has(place)) return;
    lines.set(place, line);
    void lookInTurn(place, line);
  });
}

/** Hashing takes a while: nobody gets it who cannot sign up anyway. */
async function requireChance(
  community: Community,
  given: unknown,
  { connection }: MethodInvocation,
): Promise<void> {
  const address = connection?.clientAddress ?? "";
  const place = `${address} ${community._id}`;
  const check = (): void => {
    try {
      requireAccessCode(community, given);
    } catch (error) {
      wrongCodes.take(place);
      if (connection) wrongByConnection.set(connection, wrongFrom(connection) + 1);
      throw error;
    }
  };
  if (!connection || wrongCodes.allows(place)) check();
  else await checkInTurn(place, connection, check);
  if (!signUps.take(address)) throw tooMany("a quarter of an hour");
}

type SignedUp = Readonly<{ isNewUser: boolean; isNewProfile: boolean }>;

async function signUpIn(
  call: MethodInvocation,
  { email, password, firstName, lastName, signUpAccessCode }: DocumentOf<typeof argumentSchema>,
): Promise<SignedUp> {
  const { accountId, communityId } = call;
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  if (!accountId || !community)
    throw new MethodError(SCOPE_NOT_FOUND_ERROR, "The event to sign up for could not be found.");
  if (!community.isSignUpEnabled)
    throw new MethodError(NOT_ALLOWED_ERROR, "This event does not take new members by sign-up.");
  await requireChance(community, signUpAccessCode, call);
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
