import type { Table } from "korvessa-platform/collection/table";
import { atomic, currentTables } from "korvessa-platform/collection/tables";
import { hashLoginToken } from "korvessa-platform/accounts/login-tokens";
import { type Found, registerLoginHandler } from "korvessa-platform/accounts/login";
import type { Attempt } from "korvessa-platform/accounts/outside-login";
import { isFields } from "korvessa-platform/ejson";
import { LOGIN_EXPIRED, MethodError } from "korvessa-platform/errors";
import { randomSecret } from "korvessa-platform/random";

/** Long enough for the way from the provider's answer back into the page. */
const VALID_FOR = 5 * 60 * 1000;

const INDEXES = { value: [["expiresAt"]] } as const;

const openCredentials = (): Table => currentTables().open("loginCredentials", INDEXES);

/**
 * Finds out from a provider's answer who has signed in there, and where this holds. Throws a `MethodError` for who may
 * not come in. `browser` is the name by which the server knows the caller's again.
 */
export type AnswerReader = (answer: string, attempt: Attempt, browser: unknown) => Promise<Found>;

let readAnswer: AnswerReader | undefined;

/** The application says how the answers are read that it keeps. */
export function readAnswersBy(reader: AnswerReader): void {
  readAnswer = reader;
}

/**
 * Keeps a provider's answer until the browser comes for it. The token names the attempt and has been on its way through
 * other hands; the secret that is answered goes to the returning browser. Both together are worth nothing without the
 * attempt's verifier, which only that browser has which began it.
 */
export function keepCredential(token: string, answer: string): string {
  const secret = randomSecret();
  const credentials = openCredentials();
  const now = Date.now();
  atomic(
    () => {
      credentials.remove({ expiresAt: { $lt: new Date(now) } });
      credentials.insert({
        _id: hashLoginToken(`${token}/${secret}`),
        answer,
        expiresAt: new Date(now + VALID_FOR),
      });
    },
    { mayRepeat: true },
  );
  return secret;
}

/** Answers what was kept once; a second time there is nothing. */
function takeCredential(token: string, secret: string): string | undefined {
  const credentials = openCredentials();
  const selector = { _id: hashLoginToken(`${token}/${secret}`), expiresAt: { $gt: new Date() } };
  return atomic(
    () => {
      const answer = credentials.find({ selector, limit: 1 })[0]?.["answer"];
      credentials.remove(selector);
      return typeof answer === "string" ? answer : undefined;
    },
    { mayRepeat: true },
  );
}

registerLoginHandler("provider", async ({ oauth, browser }) => {
  if (!isFields(oauth)) return undefined;
  const { credentialToken, credentialSecret, verifier } = oauth;
  const isOwn =
    typeof credentialToken === "string" &&
    typeof credentialSecret === "string" &&
    typeof verifier === "string" &&
    hashLoginToken(verifier) === credentialToken;
  const answer = isOwn ? takeCredential(credentialToken, credentialSecret) : undefined;
  if (!isOwn || answer === undefined || !readAnswer)
    throw new MethodError(LOGIN_EXPIRED, "This sign-in has expired. Please try again.");
  return readAnswer(answer, { credentialToken, verifier }, browser);
});
