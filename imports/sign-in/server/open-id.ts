/*
 * Turns the answer that a browser brings back from an OpenID Connect service into an identity for
 * the rest of the sign-in. `identifyByOpenId` leads through it: it fetches the service's
 * description, exchanges the code for tokens, has the identity token checked against the service's
 * keys and this attempt, and asks for further claims where the e-mail address is missing. A check
 * that fails throws, so no identity comes out half proven. Descriptions and keys are kept in
 * memory for an hour and shared by all attempts.
 */
import { AZURE_CLAIMS } from "imports/sign-in/azure-fields";
import { _redirectUri } from "imports/sign-in/redirect-uri";
import { askProvider, type Question } from "imports/sign-in/server/ask-provider";
import type { Exchange, Identity } from "imports/sign-in/server/identity";
import { nodeCrypto } from "korvessa-vendor/crypto/node-crypto";
import { type Fields, isFields } from "korvessa-platform/ejson";
import type { OAuthProvider } from "korvessa-schema/models/communities/oauth/provider";
import { textOf } from "korvessa-utilities/common/operation";
import { jwtHelper as jwt } from "korvessa-vendor/jsonwebtoken";

/** Signatures that only the service's own private key can make. */
const ALGORITHMS = ["RS256", "RS384", "RS512", "PS256", "PS384", "PS512", "ES256", "ES384", "ES512"] as const;

/**
 * In seconds, as `clockTolerance` wants it: a token that ended 30 seconds ago still passes, one
 * that ended 90 seconds ago does not.
 */
const CLOCK_DIFFERENCE = 60;
const HOUR = 60 * 60 * 1000;

/** Stands in the name of a service that speaks for many directories, where a token names the directory. */
const ANY_DIRECTORY = "{tenantid}";

const withoutSlash = (address: string): string => address.replace(/\/+$/, "");

/**
 * An empty text counts as absent too.
 */
const required = (owner: Fields, name: string): string => {
  const text = textOf(owner, name);
  if (!text) throw new Error(`The sign-in service does not say its ${name}`);
  return text;
};

/**
 * A configured issuer wins. Otherwise it is derived from the address to sign in: for azureAd the
 * path `/abc/oauth2/v2.0/authorize` gives the origin with `/abc/v2.0`, for others the origin
 * alone.
 */
function issuerOf({ service, provider: { issuer, authorizationUrl } }: Exchange): string {
  if (issuer) return withoutSlash(issuer);
  if (!authorizationUrl) throw new Error("The event does not say where its members sign in");
  const { origin, pathname } = new URL(authorizationUrl);
  return service === "azureAd" ? `${origin}/${pathname.split("/")[1]}/v2.0` : origin;
}

/** What services tell of themselves changes seldom. */
const known = new Map<string, Readonly<{ until: number; answer: Promise<Fields> }>>();

/**
 * Keeps the promise and not its result, so that members who arrive together share one request.
 */
function ask(address: string): Promise<Fields> {
  const last = known.get(address);
  if (last && last.until > Date.now()) return last.answer;
  const answer = askProvider(address);
  known.set(address, { until: Date.now() + HOUR, answer });
  // Clears a failed request, which would otherwise be repeated to everybody for an hour. The
  // caller still gets the failure through `answer`.
  answer.catch(() => known.delete(address));
  return answer;
}

async function discover(issuer: string): Promise<Fields> {
  const address = `${issuer}/.well-known/openid-configuration`;
  const found = await ask(address);
  // What does not describe a service is a passing fault of it: the next member asks again.
  if (!textOf(found, "issuer")) known.delete(address);
  const named = required(found, "issuer");
  // A name with the placeholder cannot equal the issuer. It passes here, and `readToken` compares
  // it once the token has named its directory.
  const isSame = withoutSlash(named) === issuer || named.includes(ANY_DIRECTORY);
  if (!isSame) throw new Error(`The sign-in service ${issuer} says that it is ${named}`);
  return found;
}

/** The service's key of this id, or its only one. */
async function findKey(address: string, id: string | undefined): Promise<Fields | undefined> {
  const { keys } = await ask(address);
  // A key that does not state its use counts as one for signing.
  const signing = Array.isArray(keys) ? keys.filter(isFields).filter(({ use = "sig" }) => use === "sig") : [];
  // An id that is not listed gives undefined instead of some other key, which is what makes
  // `readToken` ask again.
  return signing.find(({ kid }) => kid === id) ?? (id === undefined ? signing[0] : undefined);
}

/** What the service has signed, once everything about it is right: by whom, for whom, when and for which attempt. */
async function readToken(token: string, service: Fields, { provider, attempt }: Exchange): Promise<Fields> {
  const address = required(service, "jwks_uri");
  // Read before anything is verified, so it may do no more than choose among the service's keys.
  const id = jwt.decode(token, { complete: true })?.header.kid;
  let key = await findKey(address, id);
  if (!key) {
    // The service may have begun to use a new one.
    known.delete(address);
    key = await findKey(address, id);
  }
  // Without a client id, `verify` would have no audience to compare and would leave that check
  // out.
  if (!key || !provider.clientId)
    throw new Error("The sign-in service has signed with a key that is not its own");
  const claims = jwt.verify(token, nodeCrypto.createPublicKey({ key, format: "jwk" }), {
    algorithms: [...ALGORITHMS],
    audience: provider.clientId,
    clockTolerance: CLOCK_DIFFERENCE,
  });
  if (!isFields(claims)) throw new Error("The sign-in service has signed something that is no identity");
  const { iss, aud, azp, exp, nonce, tid } = claims;
  // With the directory "abc", an issuer that ends in `{tenantid}/v2.0` becomes one that ends in
  // `abc/v2.0`.
  const issuer = required(service, "issuer").replace(ANY_DIRECTORY, String(tid));
  if (iss !== issuer) throw new Error(`The identity is signed by ${String(iss)} instead of ${issuer}`);
  // `verify` checks an end where there is one, but accepts a token without it.
  if (typeof exp !== "number") throw new Error("The identity has no end");
  // Two audiences and no `azp` are refused as well, since undefined is not the client id.
  if ((azp !== undefined || (Array.isArray(aud) && aud.length > 1)) && azp !== provider.clientId)
    throw new Error("The identity was made for another application");
  // Ties the token to the attempt that asked for it; one from another attempt fails here.
  if (nonce !== attempt.credentialToken)
    throw new Error("The identity belongs to another attempt to sign in");
  return claims;
}

/** How the service wants to hear who asks. */
function credentialsFor(service: Fields, { clientId = "", clientSecret }: OAuthProvider): Question {
  if (!clientSecret) return { form: { client_id: clientId } };
  const ways = service["token_endpoint_auth_methods_supported"];
  // A service that lists no methods gets the Basic header, too.
  if (Array.isArray(ways) && !ways.includes("client_secret_basic"))
    return { form: { client_id: clientId, client_secret: clientSecret } };
  // Encoded before they are joined, so a colon within either part cannot be taken for the
  // separator: `a:b` becomes `a%3Ab`.
  const pair = [clientId, clientSecret].map(encodeURIComponent).join(":");
  return { form: {}, authorization: `Basic ${Buffer.from(pair).toString("base64")}` };
}

/** What the service tells beside the identity, which holds no more than it has to. */
async function completeClaims(claims: Fields, tokens: Fields, address: string | undefined): Promise<Fields> {
  const token = textOf(tokens, "access_token");
  if (claims["email"] !== undefined || !address || !token) return claims;
  const told = await askProvider(address, { authorization: `Bearer ${token}` });
  // This answer is not signed, so it has to be about the same subject before it is merged. The
  // signed claims are spread last and win.
  if (told["sub"] !== claims["sub"]) throw new Error("The sign-in service tells of somebody else");
  return { ...told, ...claims };
}

const entryOf = (claims: Fields): Record<string, string> =>
  Object.fromEntries(
    Object.entries(AZURE_CLAIMS).flatMap(([field, claim]) => {
      const value = textOf(claims, claim);
      return value === undefined ? [] : [[field, value]];
    }),
  );

/** Finds out whom a service has signed in that speaks OpenID Connect. */
export async function identifyByOpenId(exchange: Exchange): Promise<Identity> {
  const { service: name, provider, answer, attempt } = exchange;
  const service = await discover(issuerOf(exchange));
  const isForMany = required(service, "issuer").includes(ANY_DIRECTORY);
  // A service for many directories has only a pattern for a name, so there the comparison is left
  // to `readToken`.
  if (answer["iss"] !== undefined && answer["iss"] !== service["issuer"] && !isForMany)
    throw new Error(`The answer comes from ${answer["iss"]}`);
  const { form, ...authorization } = credentialsFor(service, provider);
  const tokens = await askProvider(provider.tokenUrl || required(service, "token_endpoint"), {
    form: {
      grant_type: "authorization_code",
      code: answer["code"] ?? "",
      redirect_uri: _redirectUri(name, provider),
      code_verifier: attempt.verifier,
      ...form,
    },
    ...authorization,
  });
  const signed = await readToken(required(tokens, "id_token"), service, exchange);
  const userInfoUrl = provider.userInfoUrl || textOf(service, "userinfo_endpoint");
  const claims = await completeClaims(signed, tokens, userInfoUrl);
  // The first claim that is present decides: an `email_verified` of false is not overruled by the
  // event's own setting, as `??` passes over null and undefined alone.
  const isVouched =
    claims["email_verified"] ?? claims["xms_edov"] ?? (provider.vouchesForEmails && !isForMany);
  // Issuer and subject are required because `findOrAddMember` recognises people by the two
  // together.
  return {
    issuer: required(signed, "iss"),
    subject: required(signed, "sub"),
    email: textOf(claims, "email"),
    isEmailVouched: isVouched === true || isVouched === "true",
    firstName: textOf(claims, "given_name"),
    lastName: textOf(claims, "family_name"),
    ...(name === "azureAd" && { entry: entryOf(claims) }),
  };
}
