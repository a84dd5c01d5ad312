import { findKnownBrowser, forgetBrowsers } from "korvessa-platform/accounts/known-browsers";
import { beginAttempt } from "korvessa-platform/accounts/login-attempts";
import type { Origin } from "korvessa-platform/accounts/login-attempts";
import { endSessions } from "korvessa-platform/accounts/login-tokens";
import { askInTurn, hashPassword, isGivenPassword, isPassword } from "korvessa-platform/accounts/passwords";
import type { GivenPassword, StoredPassword } from "korvessa-platform/accounts/passwords";
import { sessionOf } from "korvessa-platform/accounts/sessions";
import { Collection } from "korvessa-platform/collection/collection";
import { findCollection } from "korvessa-platform/collection/registry";
import type { Table } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import { LOGIN_FAILED, MethodError } from "korvessa-platform/errors";
import { currentCaller } from "korvessa-platform/methods/invocation";

export const USERS = "users";

const KEPT_FAILURES = 20;

/** The collection as the application has defined it, with its hooks; a plain one without such. */
const usersCollection = (): Collection => findCollection(USERS) ?? new Collection(USERS);

/** Sign-in data is read and written past the hooks: they are for what the application keeps of a user. */
export const openUsers = (): Table => usersCollection().table;

export const findUser = (selector: Selector): Document | undefined => {
  // An address can belong to users of several accounts; then it does not say which one is meant.
  const found = openUsers().find({ selector, limit: 2 });
  return found.length === 1 ? found[0] : undefined;
};

/** Names a user to sign in: by user name or address in one text, or by one of the two. */
export function readUserName(user: unknown): Readonly<{ name: string; selector: Selector }> | undefined {
  if (typeof user === "string")
    return readUserName(user.includes("@") ? { email: user } : { username: user });
  if (!isFields(user)) return undefined;
  const { username, email } = user;
  if (typeof username === "string") return { name: username, selector: { username } };
  if (typeof email !== "string") return undefined;
  const address = toAddress(email);
  return { name: address, selector: { "emails.address": address } };
}

/** Addresses are kept and looked up in one form, however somebody types them. */
export const toAddress = (email: string): string => email.trim().toLowerCase();

const storedPassword = (user: Document | undefined): StoredPassword | undefined => {
  const services = user?.["services"];
  const password = isFields(services) ? services["password"] : undefined;
  return isFields(password) && typeof password["hash"] === "string" ? { hash: password["hash"] } : undefined;
};

export const hasPassword = (userId: string): boolean =>
  storedPassword(findUser({ _id: userId })) !== undefined;

/** Whether a user has the password that they had when they were read. */
export const hasSamePassword = (user: Document | undefined): boolean =>
  storedPassword(findUser({ _id: user?._id }))?.hash === storedPassword(user)?.hash;

/**
 * In milliseconds. Where somebody guesses, whoever fails hears of it some time after a full step, or several: it does not tell
 * what was computed meanwhile, guessing is slow, and many guessers do not all come back at once.
 */
const STEP = 5000;

const afterFullStep = (begun: number): Promise<void> =>
  new Promise((resolve) =>
    setTimeout(resolve, STEP * (1 + Math.random()) - ((performance.now() - begun) % STEP)),
  );

/** By this the log names somebody: many have a name that says nothing. */
function addressIn(user: Document | undefined): string | undefined {
  const emails = user?.["emails"];
  const first: unknown = Array.isArray(emails) ? emails[0] : undefined;
  return isFields(first) && typeof first["address"] === "string" ? first["address"] : undefined;
}

/**
 * Throws unless this is the user's password. Nobody can tell from the answer or its time whether the user
 * exists, or has a password at all.
 */
export async function requirePassword(
  user: Document | undefined,
  password: GivenPassword,
  name: string,
  origin: Origin,
): Promise<Document> {
  const begun = performance.now();
  const tryPassword = async () => {
    const { isAttack, takeBack } = beginAttempt(addressIn(user) ?? name, user?._id, origin);
    const stored = storedPassword(user);
    try {
      // Under an attack nothing is computed for all the names that somebody invents: who fails learns nothing from the time.
      const isRight = (stored !== undefined || !isAttack) && (await isPassword(password, stored));
      return { isAttack, isRight, takeBack };
    } catch (error) {
      takeBack(false);
      throw error;
    }
  };
  const { isAttack, isRight, takeBack } = await askInTurn(tryPassword, {
    connection: origin.signingIn,
    account: `${origin.address} ${user?._id ?? name}`,
    isKnown: findKnownBrowser(user?._id, origin.browser) !== undefined,
  });
  // It may be another one by the time that the answer is known, or none any more.
  if (isRight && user && hasSamePassword(user)) {
    takeBack();
    return user;
  }
  if (user) noteFailure(user);
  if (isAttack) await afterFullStep(begun);
  throw new MethodError(LOGIN_FAILED, "The user name or the password is wrong");
}

/** For whoever looks after the account; what is refused is decided by the attempts themselves. */
function noteFailure({ _id, failedLoginAttempts: earlier }: Document): void {
  const failedLoginAttempts = [...(Array.isArray(earlier) ? earlier : []), new Date()].slice(-KEPT_FAILURES);
  openUsers().update({ _id }, { $set: { failedLoginAttempts } });
}

/** Answers why this is not the user's password, or nothing when it is. */
export async function checkPassword(
  userId: string,
  password: GivenPassword,
): Promise<MethodError | undefined> {
  const caller = currentCaller();
  const address = caller?.connection?.clientAddress ?? "server";
  const origin = { address, ...(caller?.userId === userId && { signedIn: caller }) };
  try {
    if (!isGivenPassword(password)) throw new MethodError(LOGIN_FAILED, "This cannot be a password");
    await requirePassword(findUser({ _id: userId }), password, userId, origin);
    return undefined;
  } catch (error) {
    if (error instanceof MethodError) return error;
    throw error;
  }
}

export type SetPasswordOptions = Readonly<{
  /** Signs the user out everywhere but in the session that asks for it. */
  endsSessions?: boolean | undefined;
}>;

export async function setPassword(
  userId: string,
  password: GivenPassword,
  options?: SetPasswordOptions,
): Promise<void> {
  storePassword(userId, await hashPassword(password), options);
}

/** Like `setPassword`, for who has hashed the password before and writes more with it at once. */
export function storePassword(
  userId: string,
  password: StoredPassword,
  { endsSessions = true }: SetPasswordOptions = {},
): void {
  atomic(
    () => {
      const changes = { $set: { "services.password": password } };
      if (openUsers().update({ _id: userId }, changes).numberAffected === 0)
        throw new MethodError("not-found", "There is no such user");
      if (!endsSessions) return;
      endSessions(userId, sessionOf(currentCaller()?.connection));
      forgetBrowsers(userId);
    },
    { mayRepeat: true },
  );
}

export type NewUser = Readonly<{ username?: string; email?: string; [field: string]: unknown }>;

/** Stores a new user with whatever further fields the application gives it. Answers its id. */
export function createUser({ email, ...fields }: NewUser, password?: StoredPassword): string {
  return atomic(
    () => {
      const { username } = fields;
      if (username !== undefined && openUsers().count({ selector: { username }, limit: 1 }) > 0)
        throw new MethodError("already-exists", "There is already a user with this name");
      return usersCollection().insert({
        createdAt: new Date(),
        ...(email === undefined ? {} : { emails: [{ address: toAddress(email), verified: false }] }),
        ...fields,
        ...(password ? { services: { password } } : {}),
      });
    },
    { mayRepeat: true },
  );
}
