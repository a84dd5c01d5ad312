/*
 * Checks in an emulated browser what each login service sends to its provider, and how the phone's
 * window brings the credential back. On the web, requestCredential leaves the page, and the query
 * is read from the fragment where it lands. For phones, a pretend shell collects the windows
 * opened and lets the test play their events in order.
 */
import { showPopup } from "imports/sign-in/login-window";
import { LOGIN_SERVICES } from "imports/sign-in/services";
import { claimCredential, drawAttempt } from "korvessa-platform/accounts/outside-attempts";
import { noteAttempt } from "korvessa-platform/accounts/outside-login";
import { isFields } from "korvessa-platform/ejson";
import { getCookie } from "korvessa-utilities/cookie";
import { setCookieScope } from "korvessa-utilities/lib/scope/client-scope";
import { afterEach, expect, test, vi } from "vitest";

const communityId = "communityOfScope1";

/** The emulated page cannot leave, so the service lies in its fragment. */
const SERVICE = "#in";
const RETURN = "http://localhost:3000/_oauth/";

/**
 * The space and the ampersand in the client id would break the query if the values were not
 * encoded.
 */
const config = {
  clientId: "an & id",
  scopes: "openid email",
  communityId: "communityOfConfig",
  authorizationUrl: SERVICE,
  vostrelSsoUrl: SERVICE,
  ymLoginUrl: SERVICE,
  ymRedirectUrl: "https://event.example/back",
  signInUrl: SERVICE,
};

const code = { response_type: "code" };
const clientId = { client_id: config.clientId };
const state = expect.any(String);
const proof = { nonce: state, code_challenge: state, code_challenge_method: "S256" };

/**
 * The services' addresses begin with "#in", so leaving changes only the fragment, and what follows
 * the "?" in it is the query. A service that adds none gives an empty one.
 */
const ask = async (name: string, options = { config }): Promise<URLSearchParams> => {
  await LOGIN_SERVICES.find((service) => service.name === name)?.requestCredential(options);
  return new URLSearchParams(location.hash.split("?")[1]);
};

test.each([
  ["vostrel", { ...clientId, ...code, redirect_uri: `${RETURN}vostrel`, state }],
  ["imis", {}],
  [
    "yourMembership",
    { app_id: config.clientId, ...code, redirect_uri: config.ymRedirectUrl, scope: "basic_profile" },
  ],
  ["oidc", { ...clientId, redirect_uri: `${RETURN}oidc`, ...code, scope: config.scopes, state, ...proof }],
  ["quorvel", { ...clientId, redirect_uri: `${RETURN}quorvel`, state, response_mode: "form_post" }],
  [
    "azureAd",
    { ...clientId, redirect_uri: `${RETURN}azureAd`, ...code, scope: config.scopes, state, ...proof },
  ],
])("the sign-in of %s is asked for what it reads", async (name, expected) => {
  const asked = await ask(name);
  expect(Object.fromEntries(asked)).toEqual(expected);
  // toEqual ignores the order of keys, so the order of the parameters is compared separately.
  expect([...asked.keys()]).toEqual(Object.keys(expected));
  // The state is JSON in base64; "{}" stands in for services that send none.
  const sent: unknown = JSON.parse(atob(asked.get("state") ?? btoa("{}")));
  if (asked.has("state")) expect(sent).toMatchObject({ communityId: config.communityId });
});

test("services that answer without a state find the attempt beside the scope", async () => {
  setCookieScope({ communityId });
  await ask("imis", { config });
  const cookie: unknown = JSON.parse(getCookie("scope") ?? "");
  // A SHA-256 hash has 32 bytes, which base64url writes in 43 characters without padding.
  expect(cookie).toMatchObject({ signInUrl: SERVICE, credentialToken: expect.stringMatching(/^[\w-]{43}$/) });
});

test("a community without an address for its sign-in is told apart from a service that fails", async () => {
  // A function as the first argument is taken as the callback, so the configuration is empty and
  // the OpenID service finds no address.
  await expect(LOGIN_SERVICES[3].requestCredential(() => {})).rejects.toThrow("does not say where");
});

type Listener = (event: { url: string }, goOn?: (url: string) => void) => void;

/** A window of the phone shell, with what the app has done to it. */
class Shell {
  static opened: Shell[] = [];
  readonly #listeners = new Map<string, Listener>();
  /**
   * Closing reports "exit" to the listener, so whatever waits for that event hears it here too.
   */
  readonly close = vi.fn(() => this.tell("exit"));
  readonly show = vi.fn();
  constructor(readonly address: string) {
    Shell.opened.push(this);
  }
  /**
   * Keeps one listener for each event name; a second one replaces the first.
   */
  addEventListener = (name: string, listener: Listener) => void this.#listeners.set(name, listener);
  removeEventListener = (name: string) => void this.#listeners.delete(name);
  tell = (name: string, url = "") => this.#listeners.get(name)?.({ url });
}

// A "cordova" left behind would make later tests take the phone's path.
afterEach(() => vi.unstubAllGlobals());

test("the phone's login window asks again with the community, and ends with the credential", async () => {
  vi.stubGlobal("cordova", { InAppBrowser: { open: (address: string) => new Shell(address) } });
  setCookieScope({ communityId });
  const attempt = await drawAttempt();
  // The attempt has to be noted before the window opens, for the credential is claimed by its
  // token.
  noteAttempt(attempt);
  const credential = { credentialToken: attempt.credentialToken, credentialSecret: "secret" };
  const callback = vi.fn();
  showPopup(`https://id.example/in?redirect_uri=${encodeURIComponent(`${RETURN}oidc`)}`, callback);
  const [first] = Shell.opened;
  // A step within the provider's own pages must not be taken for the answer; only the return
  // address opens the second window.
  first?.tell("loadstart", "https://id.example/step");
  first?.tell("loadstart", `${RETURN}oidc?code=1&state=2`);
  const [, second] = Shell.opened;
  expect(second?.address).toBe(`${RETURN}oidc?code=1&state=2&community_id=${communityId}`);
  second?.tell("loadstop", `${RETURN}oidc#${encodeURIComponent(JSON.stringify(credential))}`);
  expect(callback).toHaveBeenCalledOnce();
  expect(first?.close).toHaveBeenCalledOnce();
  expect(isFields(claimCredential(attempt.credentialToken))).toBe(true);
  // A credential can be claimed once, and then it is gone.
  expect(claimCredential(attempt.credentialToken)).toBeUndefined();
});
