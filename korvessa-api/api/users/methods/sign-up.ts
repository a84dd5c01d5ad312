import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import type Community from "korvessa-collections/models/communities/community";
import { requireAccessCode } from "korvessa-collections/collections/users/sign-up";
import { hashPassword } from "korvessa-platform/accounts/passwords";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { RateLimit } from "korvessa-platform/rate-limit";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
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

/** In milliseconds. Where many codes were wrong, each further one costs as much. */
const PAUSE = 1000;
const MOST_WAITING = 30;

const tooMany = (wait: string) =>
  new MethodError("too-many-requests", `Too many people are signing up here. Please try again in ${wait}.`);

/** Those whose codes are looked at one after the other, by network address and event. */
const lines = new Map<string, { readonly waiting: Set<unknown>; last: Promise<unknown> }>();

/**
 * Looks at a code when it is its turn, so that whoever tries many is slow, and those who know the code get in beside them.
 * Each connection has one place in the line.
 */
function checkInTurn(place: string, { connection }: MethodInvocation, check: () => void): Promise<void> {
  const line = lines.get(place) ?? { waiting: new Set(), last: Promise.resolve() };
  const { waiting } = line;
  if (waiting.has(connection) || waiting.size >= MOST_WAITING) throw tooMany("a minute");
  lines.set(place, line);
  waiting.add(connection);
  const checked = line.last.then(check);
  line.last = checked
    .catch(() => new Promise((resolve) => setTimeout(resolve, PAUSE)))
    .then(() => {
      waiting.delete(connection);
      if (waiting.size === 0) lines.delete(place);
    });
  return checked;
}

/** Hashing takes a while: nobody gets it who cannot sign up anyway. */
async function requireChance(community: Community, given: unknown, call: MethodInvocation): Promise<void> {
  const address = call.connection?.clientAddress ?? "";
  const place = `${address} ${community._id}`;
  const check = (): void => requireAccessCode(community, given);
  if (wrongCodes.allows(place))
    try {
      check();
    } catch (error) {
      wrongCodes.take(place);
      throw error;
    }
  else await checkInTurn(place, call, check);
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
