import type { LoginHook, LogoutHook } from "korvessa-platform/accounts/login-session";
import type { OwnCredential } from "korvessa-platform/accounts/outside-login";
import { defaultSession } from "korvessa-platform/client/default";

/** Signing in and out in the browser. On the server these names stand in `accounts/login`. */

export type UserName = string | Readonly<{ username: string }> | Readonly<{ email: string }>;

/** The name by which the server knows this browser again. */
export const thisBrowser = (): string => defaultSession().browser();

/** The place is for who decides at the server whether somebody may come in there. */
export const loginWithPassword = async (
  user: UserName,
  password: string,
  place: object = {},
): Promise<void> => defaultSession().logIn("password", { ...place, user, password: await digest(password) });

/** Signs in with the token of a link or a QR code. */
export const loginWithToken = (token: string): Promise<void> =>
  defaultSession().logIn("token", { resume: token });

/** Ends a provider's sign-in that has gone on in a window of its own. A page that comes back does this by itself. */
export const loginWithCredential = (credential: OwnCredential): Promise<void> =>
  defaultSession().logIn("provider", { oauth: credential });

/** Until the server has heard of it, the signal takes it back. */
export const logout = (signal?: AbortSignal): Promise<void> => defaultSession().logOut(signal);

/** Reactive sources. */
export const isLoggingIn = (): boolean => defaultSession().isLoggingIn();
export const isLoggingOut = (): boolean => defaultSession().isLoggingOut();

export const onLogin = (hook: LoginHook): (() => void) => defaultSession().onLogin(hook);
export const onLogout = (hook: LogoutHook): (() => void) => defaultSession().onLogout(hook);

/** Digested where the browser can, so that the password as typed stands in no log on the way. */
async function digest(password: string): Promise<unknown> {
  // Pages without encryption have no such functions.
  if (!globalThis.crypto.subtle) return password;
  const hash = await crypto.subtle.digest("SHA-256", new TextEncoder().encode(password));
  const hex = Array.from(new Uint8Array(hash), (byte) => byte.toString(16).padStart(2, "0")).join("");
  return { digest: hex, algorithm: "sha-256" };
}

type LoginOptions = Readonly<Record<string, unknown>>;
type LoginBy = (name: string, options: LoginOptions) => Promise<void>;

let logInElsewhere: LoginBy | undefined;

/** The application says how it leads to the sign-in at a provider, by the name that screens use. */
export function offerLogins(login: LoginBy): void {
  logInElsewhere = login;
}

export async function loginBy(name: string, options: LoginOptions): Promise<void> {
  if (!logInElsewhere) throw new Error(`There is no sign-in named "${name}"`);
  await logInElsewhere(name, options);
}
