import { rememberBrowser } from "korvessa-platform/accounts/known-browsers";
import { openLoginTokens, redeemLoginToken, startSession } from "korvessa-platform/accounts/login-tokens";
import type { LoginToken, SignedIn } from "korvessa-platform/accounts/login-tokens";
import { isGivenPassword } from "korvessa-platform/accounts/passwords";
import { isAwaited, meetOwner, wasLeft } from "korvessa-platform/accounts/owner";
import { beginSession, leaveSession } from "korvessa-platform/accounts/sessions";
import { findUser, hasSamePassword, readUserName, requirePassword } from "korvessa-platform/accounts/users";
import { atomic } from "korvessa-platform/collection/tables";
import type { Document } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import { LEFT_TO_OWNER, LOGIN_EXPIRED, LOGIN_FAILED, MethodError } from "korvessa-platform/errors";
import type { Connection, MethodInvocation } from "korvessa-platform/methods/invocation";
import { registerMethod } from "korvessa-platform/methods/registry";
import { turnsOfTheirOwn } from "korvessa-platform/turns";

/** What the client's method "login" answers. */
type LoginAnswer = LoginToken &
  Readonly<{
    id: string;
    realm?: string | undefined;
    /** Others may have chosen the user's password: a link for another one can go to this address. */
    doubtedAt?: string | undefined;
  }>;

/**
 * Who it is. With a session, that one goes on; else a new one begins. With a realm it holds there alone. A `type` is told
 * instead of the way's name. `isStillTrue` is asked when the new session is stored: another server may have ended meanwhile
 * what the client has come with.
 */
export type Found = SignedIn & Readonly<{ session?: LoginToken; type?: string; isStillTrue?: () => boolean }>;

/**
 * One way to sign in. It answers nothing when the client's argument is not meant for it, and throws a
 * `MethodError` when it is and the client may not come in.
 */
export type LoginHandler = (
  options: Fields,
  address: string,
  connection: Connection | null,
) => Found | undefined | Promise<Found | undefined>;

/** `type` names the way: "password", "resume" for a stored session, "token" for a link, or "provider". */
export type Login = SignedIn &
  Readonly<{
    type: string;
    connection: Connection | null;
    /** What the client has sent. */
    options: Fields;
  }>;
export type Logout = Readonly<{
  userId: string;
  connection: Connection | null;
  /** What was stored of the session that has ended. */
  session: Document | undefined;
}>;

const handlers = new Map<string, LoginHandler>();
const loginHooks = new Set<(login: Login) => void>();
const logoutHooks = new Set<(logout: Logout) => void>();

export function registerLoginHandler(type: string, handler: LoginHandler): void {
  if (handlers.has(type)) throw new Error(`There is already a way to sign in named "${type}"`);
  handlers.set(type, handler);
}

/** Called after each sign-in, with its `type`. A `MethodError` refuses it. Answers the function that ends that. */
export function onLogin(hook: (login: Login) => void): () => void {
  loginHooks.add(hook);
  return () => loginHooks.delete(hook);
}

export function onLogout(hook: (logout: Logout) => void): () => void {
  logoutHooks.add(hook);
  return () => logoutHooks.delete(hook);
}

registerLoginHandler("resume", ({ resume, browser }, address) => {
  if (typeof resume !== "string") return undefined;
  const found = redeemLoginToken(resume, address);
  if (!found && wasLeft(resume))
    throw new MethodError(
      LEFT_TO_OWNER,
      'The owner of your e-mail address has come, and whoever had used it before is signed out. If both are you, please sign in again in the same way, or choose a new password by "Forgot Your Password?".',
    );
  if (!found || !findUser({ _id: found.userId }))
    throw new MethodError(LOGIN_EXPIRED, "You have been signed out. Please sign in again.");
  const { userId, mailedTo } = found;
  const isLink = found.session.token !== resume;
  if (isLink && mailedTo !== undefined) meetOwner(userId, mailedTo, browser);
  return { ...found, type: isLink ? "token" : "resume" };
});

const ownTurn = turnsOfTheirOwn();

registerLoginHandler("password", async ({ user, password, browser }, address, connection) => {
  if (user === undefined || password === undefined) return undefined;
  const wanted = readUserName(user);
  if (!wanted || !isGivenPassword(password))
    throw new MethodError(LOGIN_FAILED, "The user name or the password is wrong");
  await ownTurn();
  const origin = { address, browser, signingIn: connection };
  const found = await requirePassword(findUser(wanted.selector), password, wanted.name, origin);
  rememberBrowser(found._id, browser);
  return { userId: found._id, isStillTrue: () => hasSamePassword(found) };
});

const beginFor = ({ userId, realm, isStillTrue }: Found, address: string): LoginToken =>
  atomic(
    () => {
      if (isStillTrue?.() === false)
        throw new MethodError(LOGIN_FAILED, "This has changed while you were signing in. Please try again.");
      return startSession(userId, address, realm);
    },
    { mayRepeat: true },
  );

async function logIn(this: MethodInvocation, given: unknown): Promise<LoginAnswer> {
  const { connection } = this;
  const address = connection?.clientAddress ?? "server";
  for (const [type, handler] of isFields(given) ? handlers : []) {
    const options = isFields(given) ? given : {};
    const answer = handler(options, address, connection);
    // Nobody waits for a session that goes on: a hall that comes back at once is let in call by call, with others between.
    const found = answer instanceof Promise ? await answer : answer;
    if (!found) continue;
    const { userId, realm, mailedTo } = found;
    for (const hook of loginHooks)
      hook({ type: found.type ?? type, userId, realm, mailedTo, connection, options });
    const session = found.session ?? beginFor(found, address);
    if (connection) beginSession(connection, session.token);
    this.setUserId(userId, realm);
    // A page that only takes up its session again does not tell its browser's name.
    const isDoubted = mailedTo !== undefined && "browser" in options && isAwaited(userId, mailedTo);
    return {
      id: userId,
      ...session,
      ...(realm !== undefined && { realm }),
      ...(isDoubted && { doubtedAt: mailedTo }),
    };
  }
  throw new MethodError("not-found", "There is no such way to sign in");
}

function logOut(this: MethodInvocation): void {
  const { connection, userId } = this;
  const _id = connection && leaveSession(connection);
  const tokens = openLoginTokens();
  const [session] = _id ? tokens.find({ selector: { _id }, limit: 1 }) : [];
  if (_id) tokens.remove({ _id });
  this.setUserId(null);
  if (userId !== null) for (const hook of logoutHooks) hook({ userId, connection, session });
}

if (isServer) {
  registerMethod("login", logIn, { isOfConnection: true });
  registerMethod("logout", logOut, { isOfConnection: true });
}
