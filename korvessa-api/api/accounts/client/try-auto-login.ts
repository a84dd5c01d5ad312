import { loginWithToken, logout } from "korvessa-platform/accounts/client";
import { ServerConnection } from "korvessa-platform/client/connection";
import { defaultConnection, defaultSession } from "korvessa-platform/client/default";
import { LOGIN_EXPIRED } from "korvessa-platform/errors";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { AUTH_TOKEN_QUERY_PARAM_NAME, JWT_QUERY_PARAM_NAME } from "korvessa-utilities/constants/auth";
import { withScope } from "korvessa-utilities/lib/scope/client-scope";

const LOGOUT = "logout";
const SECRETS = [AUTH_TOKEN_QUERY_PARAM_NAME, JWT_QUERY_PARAM_NAME, LOGOUT];

export type AutoLogin = Readonly<{
  authToken?: string | null | undefined;
  jwt?: string | null | undefined;
  /** The link that was followed; without it that of the page. */
  location?: string | undefined;
  /** Hears which page to show afterwards, or of none. */
  redirect?: ((path?: string) => void) | undefined;
  onLogin?: (() => void) | undefined;
  onLogout?: (() => void) | undefined;
  onError?: ((error: Error) => void) | undefined;
}>;

const isSignedIn = (): boolean => nonreactive(() => defaultConnection().userId()) !== null;

/** Why nobody could be signed in, for the user: the message of a server's error ends with its code. */
function explain(error: unknown): Error {
  const message =
    memberOf(error, "error") === LOGIN_EXPIRED
      ? `This link has expired. ${isSignedIn() ? "You are still signed in." : "Please sign in, or ask for a new link."}`
      : (textOf(error, "reason") ?? (error instanceof Error ? error.message : String(error)));
  return new Error(message, { cause: error });
}

/** Whether the present session, which may have ended at the server, opens as much to this user as a link can. */
async function isHereAlready(userId: string | undefined): Promise<boolean> {
  // No call is answered before the server has said whether the session goes on.
  await defaultConnection().callAsync("users.getCurrentTime", []);
  return defaultSession().isWhole(userId);
}

/**
 * Begins the session of a link over a connection of its own, and answers its token. A link that signs nobody in leaves
 * the present user as they are, and so does one of their own: links in notices open a single event.
 */
async function redeem(options: object): Promise<string | undefined> {
  const connection = new ServerConnection(defaultConnection().url);
  try {
    const answer = await connection.callAsync("login", [options]);
    const token = textOf(answer, "token");
    if (!token) throw new Error("The server has answered a sign-in without a token");
    if (!(await isHereAlready(textOf(answer, "id")))) return token;
    await connection.callAsync("logout", []);
    return undefined;
  } finally {
    connection.disconnect();
  }
}

/** What the start of the page has begun, by the link's token: some links work only once. */
const begun = new Map<string, Promise<string | undefined>>();

/**
 * Begins a link's session while somebody is signed in here, and answers its token if it is to take their place.
 * `tryAutoLogin` goes on with it.
 */
export function beginLink(authToken: string): Promise<string | undefined> {
  const session = redeem({ resume: authToken });
  begun.set(authToken, session);
  return session;
}

/** Signs in whoever has followed a link with a token, and leads them on without it: it must not be passed on. */
export async function tryAutoLogin({
  location = window.location.href,
  redirect,
  onLogin,
  onLogout,
  onError,
  ...given
}: AutoLogin = {}): Promise<void> {
  const url = new URL(location, window.location.origin);
  const authToken = given.authToken || url.searchParams.get(AUTH_TOKEN_QUERY_PARAM_NAME);
  const jwt = given.jwt || url.searchParams.get(JWT_QUERY_PARAM_NAME);
  const wantsOut = Boolean(url.searchParams.get(LOGOUT));
  const options = authToken ? { resume: authToken } : jwt ? withScope({ jwt }) : undefined;
  try {
    const session = begun.get(authToken ?? "");
    begun.clear();
    if (session || (isSignedIn() && (options || wantsOut))) {
      const token = await (session ?? (options && redeem(options)));
      if (token || wantsOut) {
        await logout();
        onLogout?.();
      }
      if (token) {
        await loginWithToken(token);
        onLogin?.();
      }
    } else if (options) {
      await defaultSession().logIn(authToken ? "token" : "jwt", options);
      onLogin?.();
    }
  } catch (error) {
    onError?.(explain(error));
    return;
  }
  const hadSecret = SECRETS.some((name) => url.searchParams.has(name));
  for (const name of SECRETS) url.searchParams.delete(name);
  redirect?.(
    hadSecret || given.authToken || given.jwt ? `${url.pathname}${url.search}${url.hash}` : undefined,
  );
}
