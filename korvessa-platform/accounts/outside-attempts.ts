import {
  type Attempt,
  type Credential,
  noteAttempt,
  type OwnCredential,
  withAttempt,
} from "korvessa-platform/accounts/outside-login";
import { randomSecret } from "korvessa-platform/random";

/** How a sign-in at an outside provider begins. `outside-login` ends it, and comes with every page. */

/** Before a credential's token in the names under which the secrets are kept that come from a window of its own. */
export const _storageTokenPrefix = "korvessa.login-credential.";

const toBase64 = (bytes: Uint8Array): string => btoa(String.fromCharCode(...bytes));

/** Begins an attempt. Only encrypted pages can: on others its secrets would be everybody's. */
export async function drawAttempt(): Promise<Attempt> {
  if (!globalThis.crypto.subtle)
    throw new Error("Signing in through another service needs an encrypted page");
  const verifier = randomSecret();
  const hash = await crypto.subtle.digest("SHA-256", new TextEncoder().encode(verifier));
  const credentialToken = toBase64(new Uint8Array(hash))
    .replaceAll("+", "-")
    .replaceAll("/", "_")
    .replace("=", "");
  return { credentialToken, verifier };
}

/** The text that travels to the provider and back, and tells the server which attempt its answer belongs to. */
export const loginState = (
  credentialToken: string,
  redirectUrl: string | undefined,
  extra: Readonly<Record<string, unknown>> = {},
): string =>
  toBase64(
    new TextEncoder().encode(
      JSON.stringify({ ...extra, loginStyle: "redirect", credentialToken, redirectUrl }),
    ),
  );

/** Leaves the page for the provider's sign-in, to come back to the given one. */
export function launchLogin(loginUrl: string, attempt: Attempt, page?: string): void {
  noteAttempt(attempt, page);
  location.assign(loginUrl);
}

/** Keeps what has come in a window of its own until `claimCredential` asks for it. */
export const keepCredentialSecret = ({ credentialToken, credentialSecret }: Credential): void =>
  sessionStorage.setItem(_storageTokenPrefix + credentialToken, credentialSecret);

/** The credential of an attempt that was made in a window of its own, once. */
export function claimCredential(credentialToken: string): OwnCredential | undefined {
  const key = _storageTokenPrefix + credentialToken;
  const credentialSecret = sessionStorage.getItem(key);
  sessionStorage.removeItem(key);
  return credentialSecret === null ? undefined : withAttempt({ credentialToken, credentialSecret });
}
