import { isFields } from "korvessa-platform/ejson";

/** What the server's redirect page hands to the browser that has come back from a provider. */
export type Credential = Readonly<{ credentialToken: string; credentialSecret: string }>;

/** The page leaves for the provider, so the attempt is noted where only this tab finds it again. */
const ATTEMPT_KEY = "korvessa.login-attempt";

/** The text that travels to the provider and back, and tells the server which attempt its answer belongs to. */
export const loginState = (
  credentialToken: string,
  redirectUrl: string | undefined,
  extra: Readonly<Record<string, unknown>> = {},
): string => {
  const state = JSON.stringify({ ...extra, loginStyle: "redirect", credentialToken, redirectUrl });
  return btoa(String.fromCharCode(...new TextEncoder().encode(state)));
};

/** Leaves the page for the provider's sign-in. */
export function launchLogin(loginUrl: string, credentialToken: string): void {
  sessionStorage.setItem(ATTEMPT_KEY, credentialToken);
  location.assign(loginUrl);
}

/**
 * The credential with which the browser has come back, once. One that belongs to no attempt of this very tab is
 * passed over: a link could otherwise sign people in to somebody else's account.
 */
export function takeReturnedCredential(): Credential | undefined {
  const attempt = sessionStorage.getItem(ATTEMPT_KEY);
  if (attempt === null || !location.hash.includes("credentialToken")) return undefined;
  sessionStorage.removeItem(ATTEMPT_KEY);
  const credential = readCredential(location.hash.slice(1));
  history.replaceState(history.state, "", `${location.pathname}${location.search}`);
  return credential?.credentialToken === attempt ? credential : undefined;
}

function readCredential(fragment: string): Credential | undefined {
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
