/*
 * Seals a service's answer into text that can be stored, and registers the handler that later
 * signs a member in with it. The handler opens the text, checks that the community still uses this
 * service, decrypts the provider's settings and lets the function listed for the service find the
 * identity. That identity goes on to findOrAddMember with the community and the browser.
 */
import { isLoginService, LOGIN_NAMES, type LoginServiceName } from "imports/sign-in/login-names";
import type { Exchange, Identity } from "imports/sign-in/server/identity";
import { findOrAddMember } from "imports/sign-in/server/members";
import { identifyByOpenId } from "imports/sign-in/server/open-id";
import { identifyByOAuth } from "imports/sign-in/server/plain-oauth";
import { readAnswersBy } from "korvessa-platform/accounts/outside-credentials";
import { getCollection } from "korvessa-platform/collection/registry";
import { isFields } from "korvessa-platform/ejson";
import { LOGIN_FAILED, MethodError } from "korvessa-platform/errors";
import { SSO_STRATEGIES } from "korvessa-schema/models/communities/oauth/services";
import { _console } from "korvessa-utilities/common/console";
import { decrypt, decryptAll, encrypt } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";

/**
 * This shape goes through JSON between sealAnswer and openAnswer, so a new field must survive that
 * and be checked and returned by openAnswer, or it is lost.
 */
type Answer = Readonly<{
  service: LoginServiceName;
  communityId: string;
  /** What the service has sent with the browser. */
  parameters: Readonly<Record<string, string>>;
}>;

/**
 * The Record type makes the compiler ask for an entry here whenever LoginServiceName grows.
 */
const IDENTIFY: Readonly<Record<LoginServiceName, (exchange: Exchange) => Promise<Identity>>> = {
  vostrel: identifyByOAuth,
  imis: identifyByOAuth,
  yourMembership: identifyByOAuth,
  oidc: identifyByOpenId,
  quorvel: identifyByOAuth,
  azureAd: identifyByOpenId,
};

/** A service's answer as it may be stored: with it somebody else could ask for the member's data. */
export const sealAnswer = (answer: Answer): string => encrypt(JSON.stringify(answer));

/**
 * Decrypted text has no type, so each field is checked again before use. Anything of another shape
 * throws.
 */
function openAnswer(text: string): Answer {
  const answer: unknown = JSON.parse(decrypt(text));
  if (isFields(answer)) {
    const { service, communityId, parameters } = answer;
    if (isLoginService(service) && typeof communityId === "string" && isFields(parameters)) {
      const texts = Object.entries(parameters).map(([name, value]) => [name, String(value)]);
      return { service, communityId, parameters: Object.fromEntries(texts) };
    }
  }
  throw new Error("A stored answer of a sign-in service cannot be read");
}

readAnswersBy(async (text, attempt, browser) => {
  const { service, communityId, parameters } = openAnswer(text);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne({
    _id: communityId,
    removedAt: null,
  });
  const strategy = SSO_STRATEGIES[community?.ssoStrategy ?? ""];
  // The service comes from the answer, not from the community. Without this comparison, a member
  // could sign in by a service that the community has not chosen.
  if (!community?.isSingleSignOnEnabled() || strategy?.loginWith !== LOGIN_NAMES[service])
    throw new MethodError(NOT_ALLOWED_ERROR, "Members of this event sign in in another way.");
  // OAuth services report a refusal in this parameter. It is handled before the settings are
  // decrypted or the service is asked.
  if (parameters["error"])
    throw new MethodError(LOGIN_FAILED, "The sign-in was ended before you were signed in. Please try again.");
  const provider = decryptAll(community.oAuthProvider ?? {});
  try {
    const identity = await IDENTIFY[service]({ service, answer: parameters, attempt, provider });
    // Whom the service names, the event's administrators decide: it holds for their event alone.
    return findOrAddMember(service, identity, community, browser);
  } catch (error) {
    // A MethodError already carries its text for the member and passes unchanged. Others, such as
    // a missing token in identifyByOAuth, are logged in full while the member gets a general text.
    if (error instanceof MethodError) throw error;
    _console.error(`Signing in to the event ${communityId} by ${service} has failed`, error);
    throw new MethodError(
      LOGIN_FAILED,
      "The sign-in service could not say who you are. Please try again later.",
    );
  }
});
