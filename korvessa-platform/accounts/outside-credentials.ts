import type { Table } from "korvessa-platform/collection/table";
import { atomic, currentTables } from "korvessa-platform/collection/tables";
import { hashLoginToken } from "korvessa-platform/accounts/login-tokens";
import { LOGIN_EXPIRED, registerLoginHandler } from "korvessa-platform/accounts/login";
import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { randomSecret } from "korvessa-platform/random";

/** Long enough for the way from the provider's answer back into the page. */
const VALID_FOR = 5 * 60 * 1000;

const INDEXES = { value: [["expiresAt"]] } as const;

const openCredentials = (): Table => currentTables().open("loginCredentials", INDEXES);

/**
 * Keeps whom an outside provider has signed in until the browser comes for it. The token names the attempt and
 * has been on its way through other hands; the secret that is answered goes to the returning browser alone.
 */
export function keepCredential(token: string, userId: string): string {
  const secret = randomSecret();
  const credentials = openCredentials();
  const now = Date.now();
  atomic(() => {
    credentials.remove({ expiresAt: { $lt: new Date(now) } });
    credentials.insert({
      _id: hashLoginToken(`${token}/${secret}`),
      userId,
      expiresAt: new Date(now + VALID_FOR),
    });
  });
  return secret;
}

/** Answers the user once; a second time there is nothing. */
function takeCredential(token: string, secret: string): string | undefined {
  const credentials = openCredentials();
  const selector = { _id: hashLoginToken(`${token}/${secret}`), expiresAt: { $gt: new Date() } };
  return atomic(() => {
    const userId = credentials.find({ selector, limit: 1 })[0]?.["userId"];
    credentials.remove(selector);
    return typeof userId === "string" ? userId : undefined;
  });
}

registerLoginHandler("provider", ({ oauth }) => {
  if (!isFields(oauth)) return undefined;
  const { credentialToken, credentialSecret } = oauth;
  const userId =
    typeof credentialToken === "string" && typeof credentialSecret === "string"
      ? takeCredential(credentialToken, credentialSecret)
      : undefined;
  if (!userId) throw new MethodError(LOGIN_EXPIRED, "This sign-in has expired. Please try again.");
  return { userId };
});
