import { type Fields, isFields } from "korvessa-platform/ejson";

/** What the server hands to the browser that has come back from a provider. */
export type Credential = Readonly<{ credentialToken: string; credentialSecret: string }>;

/** One attempt to sign in elsewhere. */
export type Attempt = Readonly<{
  /** Names the attempt. It is made from the verifier, and travels to the provider and back. */
  credentialToken: string;
  /** Never leaves whoever began the attempt until they come to the server with the provider's answer. */
  verifier: string;
}>;

/** A provider's answer in the hands of whoever has asked for it. */
export type OwnCredential = Credential & Attempt;

/** The page leaves for the provider, so the attempt is noted where only this tab finds it again. */
const ATTEMPT_KEY = "korvessa.login-attempt";

/**
 * Remembers the attempt until its answer has come, and the page that is wanted then. A later one takes its place.
 */
export const noteAttempt = (attempt: Attempt, page?: string): void =>
  sessionStorage.setItem(ATTEMPT_KEY, JSON.stringify({ ...attempt, page }));

/**
 * The credential with which the browser has come back, once. It stands behind "#", and some providers know nothing of
 * the page from which they were asked: the address becomes again the one that was wanted.
 */
export function takeReturnedCredential(): OwnCredential | undefined {
  if (!location.hash.includes("credentialToken")) return undefined;
  const credential = readCredential(location.hash.slice(1));
  if (!credential) return undefined;
  const { page } = readAttempt();
  const own = withAttempt(credential);
  const isWanted = own && typeof page === "string" && new URL(page, location.href).origin === location.origin;
  history.replaceState(history.state, "", isWanted ? page : `${location.pathname}${location.search}`);
  dispatchEvent(new PopStateEvent("popstate", { state: history.state }));
  return own;
}

/**
 * One that belongs to no attempt of this very tab is passed over: a link could otherwise sign people in to somebody
 * else's account.
 */
export function withAttempt(credential: Credential): OwnCredential | undefined {
  const { credentialToken, verifier } = readAttempt();
  if (credentialToken !== credential.credentialToken || typeof verifier !== "string") return undefined;
  sessionStorage.removeItem(ATTEMPT_KEY);
  return { ...credential, verifier };
}

function readAttempt(): Fields {
  const attempt: unknown = JSON.parse(sessionStorage.getItem(ATTEMPT_KEY) ?? "{}");
  return isFields(attempt) ? attempt : {};
}

/** The credential in an address' fragment. */
export function readCredential(fragment: string): Credential | undefined {
  try {
    const read: unknown = JSON.parse(decodeURIComponent(fragment));
    if (!isFields(read)) return undefined;
    const { credentialToken, credentialSecret } = read;
    return typeof credentialToken === "string" && typeof credentialSecret === "string"
      ? { credentialToken, credentialSecret }
      : undefined;
  } catch {
    // A fragment of the page's own, such as a route, is no credential.
    return undefined;
  }
}
