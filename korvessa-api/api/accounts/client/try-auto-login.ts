import { loginWithToken, logout, thisBrowser } from "korvessa-platform/accounts/client";
import { ServerConnection } from "korvessa-platform/client/connection";
import { defaultConnection, defaultSession } from "korvessa-platform/client/default";
import { LOGIN_EXPIRED } from "korvessa-platform/errors";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { AUTH_TOKEN_QUERY_PARAM_NAME, JWT_QUERY_PARAM_NAME } from "korvessa-utilities/constants/auth";
import { withScope } from "korvessa-utilities/lib/scope/client-scope";

const LOGOUT = "logout";
const SECRETS = [AUTH_TOKEN_QUERY_PARAM_NAME, JWT_QUERY_PARAM_NAME, LOGOUT];

type Question = Readonly<Record<"title" | "text" | "okText" | "cancelText", string>>;

export type AutoLogin = Readonly<{
  /** Anybody can write a link: whoever is signed in decides whether it takes that from them. */
  ask: (question: Question) => Promise<boolean>;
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

const presentUser = (): string | null => nonreactive(() => defaultConnection().userId());
const isSignedIn = (): boolean => presentUser() !== null;

/** It stands below the form to which "Sign in" leads from every page. */
const NEW_LINK =
  'Please sign in. If you have no password yet, "Forgot Your Password?" there sends you a new link.';

/** Why nobody could be signed in, for the user: the message of a server's error ends with its code. */
function explain(error: unknown): Error {
  const message =
    memberOf(error, "error") === LOGIN_EXPIRED
      ? `This link has expired. ${isSignedIn() ? "You are still signed in." : NEW_LINK}`
      : (textOf(error, "reason") ?? (error instanceof Error ? error.message : String(error)));
  return new Error(message, { cause: error });
}

/** The session that a link has begun. */
type Begun = Readonly<{
  token: string;
  /** Somebody else is signed in here. */
  isAnothers: boolean;
}>;

async function onOwnConnection<Result>(work: (connection: ServerConnection) => Promise<Result>) {
  const connection = new ServerConnection(defaultConnection().url);
  try {
    return await work(connection);
  } finally {
    connection.disconnect();
  }
}

/**
 * Begins the session of a link over a connection of its own. A link that signs nobody in leaves the present user as they
 * are, and so does one of their own: links in notices open a single event.
 */
const redeem = (options: object): Promise<Begun | undefined> =>
  onOwnConnection(async (connection) => {
    const answer = await connection.callAsync("login", [{ ...options, browser: thisBrowser() }]);
    const [id, token] = [textOf(answer, "id"), textOf(answer, "token")];
    if (!token) throw new Error("The server has answered a sign-in without a token");
    // No call is answered before the server has said whether the present session goes on.
    await defaultConnection().callAsync("users.getCurrentTime", []);
    if (!defaultSession().isWhole(id)) return { token, isAnothers: ![id, null].includes(presentUser()) };
    await connection.callAsync("logout", []);
    return undefined;
  });

const end = ({ token }: Begun): Promise<unknown> =>
  onOwnConnection(async (connection) => {
    await connection.callAsync("login", [{ resume: token }]);
    await connection.callAsync("logout", []);
  });

/** What the start of the page has begun, by the link's token: some links work only once. */
const begun = new Map<string, Promise<Begun | undefined>>();

/**
 * Begins a link's session while somebody is signed in here, and answers it if it is to take their place. `tryAutoLogin`
 * goes on with it.
 */
export function beginLink(authToken: string): Promise<Begun | undefined> {
  const session = redeem({ resume: authToken });
  begun.set(authToken, session);
  return session;
}

const SIGNING_OUT = "korvessa.signing-out";

/** A browser that forbids storage has nothing there. */
function inStorage<Result>(use: (storage: Storage) => Result): Result | undefined {
  try {
    return use(sessionStorage);
  } catch {
    return undefined;
  }
}

/** Whoever leaves for the sign-out of an outside service comes back by a link that signs them out here too. */
export const expectSignOut = (): void => inStorage((storage) => storage.setItem(SIGNING_OUT, "true"));

const cancelText = "Stay signed in";
const REPLACE = {
  title: "Sign in as another person?",
  text: "This link signs in somebody else than you. If you go on, you are signed out here.",
  okText: "Go on",
  cancelText,
};
const SIGN_OUT = {
  title: "Sign out?",
  text: "This link signs you out here.",
  okText: "Sign out",
  cancelText,
};

async function mayTakePlace(session: Begun | undefined, ask: AutoLogin["ask"]): Promise<boolean> {
  if (!session?.isAnothers || (await ask(REPLACE))) return true;
  await end(session);
  return false;
}

function takeExpectedSignOut(): boolean {
  const isExpected = inStorage((storage) => storage.getItem(SIGNING_OUT)) === "true";
  inStorage((storage) => storage.removeItem(SIGNING_OUT));
  return isExpected;
}

/** Signs in whoever has followed a link with a token, and leads them on without it: it must not be passed on. */
export async function tryAutoLogin({
  location = window.location.href,
  ask,
  redirect,
  onLogin,
  onLogout,
  onError,
  ...given
}: AutoLogin): Promise<void> {
  const url = new URL(location, window.location.origin);
  const authToken = given.authToken || url.searchParams.get(AUTH_TOKEN_QUERY_PARAM_NAME);
  const jwt = given.jwt || url.searchParams.get(JWT_QUERY_PARAM_NAME);
  const wantsOut = Boolean(url.searchParams.get(LOGOUT));
  const isLeaving = takeExpectedSignOut();
  const options = authToken ? { resume: authToken } : jwt ? withScope({ jwt }) : undefined;
  try {
    const session = begun.get(authToken ?? "");
    begun.clear();
    if (session || (isSignedIn() && (options || wantsOut))) {
      const found = await (session ?? (options && redeem(options)));
      const next = (await mayTakePlace(found, ask)) ? found : undefined;
      if (next || (wantsOut && (isLeaving || (await ask(SIGN_OUT))))) {
        await logout();
        onLogout?.();
      }
      if (next) {
        await loginWithToken(next.token);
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
