/*
 * Turns a service's OAuth answer into an identity by way of two requests. The grant built from the
 * answer is traded at tokenUrl for an access token, and that token then fetches the member's entry
 * from userInfoUrl. The entry is read by the spellings in NAMES, since services name the same part
 * differently. A missing address, code, token or subject throws, so no identity comes back without
 * a subject.
 */
import { _redirectUri } from "imports/sign-in/redirect-uri";
import { askProvider } from "imports/sign-in/server/ask-provider";
import type { Exchange, Identity } from "imports/sign-in/server/identity";
import type { Fields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";

/** What services call the parts of a member's entry. Case and underscores do not count. */
const NAMES = {
  subject: ["sub", "id", "userid", "memberid", "username"],
  email: ["email", "emailaddress", "mail"],
  isVerified: ["emailverified"],
  firstName: ["givenname", "firstname"],
  lastName: ["familyname", "lastname", "surname"],
} as const;

/**
 * The order of the names decides, not that of the entry: if both "id" and "sub" are filled, "sub"
 * wins. "Given_Name" is found as "givenname". An object under the first name found gives
 * undefined, and later names are not tried.
 */
function partOf(entry: Fields, names: readonly string[]): string | undefined {
  const values = new Map(
    Object.entries(entry).map(([name, value]) => [name.toLowerCase().replaceAll("_", ""), value]),
  );
  const value = names.map((name) => values.get(name)).find((found) => found !== undefined && found !== null);
  return typeof value === "string" || typeof value === "number" || typeof value === "boolean"
    ? String(value)
    : undefined;
}

/** Some hand over a code for a token, others a token that is good for another one. */
function grantOf({ service, answer, provider }: Exchange): Record<string, string> {
  const { code, refresh_token: refreshToken } = answer;
  if (refreshToken) return { grant_type: "refresh_token", refresh_token: refreshToken };
  if (!code) throw new Error("The sign-in service has answered without a code");
  // OAuth has the token endpoint compare this address with the one the sign-in began with, so the
  // two must agree.
  const redirectUri = service === "yourMembership" ? provider.redirectUrl : _redirectUri(service, provider);
  return { grant_type: "authorization_code", code, redirect_uri: redirectUri ?? "" };
}

/** Finds out whom a service has signed in that hands out tokens, and tells whose they are. */
export async function identifyByOAuth(exchange: Exchange): Promise<Identity> {
  const { tokenUrl, userInfoUrl, clientId = "", clientSecret = "", vouchesForEmails } = exchange.provider;
  if (!tokenUrl || !userInfoUrl)
    throw new Error("The event does not say where its sign-in service tells who has signed in");
  const tokens = await askProvider(tokenUrl, {
    form: { ...grantOf(exchange), client_id: clientId, client_secret: clientSecret },
  });
  const token = textOf(tokens, "access_token");
  if (!token) throw new Error("The sign-in service has answered without a token");
  const entry = await askProvider(userInfoUrl, { authorization: `Bearer ${token}` });
  const subject = partOf(entry, NAMES.subject);
  if (!subject) throw new Error("The sign-in service does not say who has signed in");
  // Only true or "true" counts as verified. If the entry has no usable value, the provider's
  // vouchesForEmails decides instead.
  const isVerified = partOf(entry, NAMES.isVerified);
  return {
    issuer: new URL(userInfoUrl).origin,
    subject,
    email: partOf(entry, NAMES.email),
    isEmailVouched: isVerified === undefined ? vouchesForEmails === true : isVerified === "true",
    firstName: partOf(entry, NAMES.firstName),
    lastName: partOf(entry, NAMES.lastName),
  };
}
