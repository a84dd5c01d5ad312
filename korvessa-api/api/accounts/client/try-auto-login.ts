import { loginWithToken, logout } from "korvessa-platform/accounts/client";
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
      ? "This link has expired. Please sign in, or ask for a new link."
      : (textOf(error, "reason") ?? (error instanceof Error ? error.message : String(error)));
  return new Error(message, { cause: error });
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
  try {
    if ((authToken || jwt || wantsOut) && isSignedIn()) {
      await logout();
      onLogout?.();
    }
    if (authToken) await loginWithToken(authToken);
    else if (jwt) await defaultSession().logIn("jwt", withScope({ jwt }));
    if (authToken || jwt) onLogin?.();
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
