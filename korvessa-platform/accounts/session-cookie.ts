import { BROWSER_KEY, SESSION_KEY } from "korvessa-platform/accounts/login-session";
import type { SessionStorage } from "korvessa-platform/accounts/login-session";
import { isFields, parse } from "korvessa-platform/ejson";
import Cookies from "korvessa-vendor/js-cookie";

/** Where a page that is signed in gets the cookie. */
export const SESSION_COOKIE_PATH = "/session-cookie";

/**
 * The cookie's name for pages at an address. Browsers keep the cookies of all ports of a host together. Over TLS the prefix
 * has them refuse this one from the host's neighbours, which could sign somebody else in by it.
 */
export const sessionCookieAt = ({ protocol, port }: Readonly<Record<"protocol" | "port", string>>): string =>
  `${protocol === "https:" ? "__Host-" : ""}${SESSION_KEY}${port && `.${port}`}`;

/**
 * Safari deletes what scripts have stored once its user has not touched the site for seven days, and spares the cookies that
 * a server has set. So the session stands in such a cookie too. Only the page reads it: no request is answered by it.
 */
export function keptInCookie(storage: SessionStorage): SessionStorage {
  const name = sessionCookieAt(location);
  const readCookie = (): string | null => Cookies.get(name) ?? null;

  async function bringInLine(): Promise<void> {
    const session = storage.getItem(SESSION_KEY);
    if (readCookie() === session) return;
    Cookies.remove(name, { secure: location.protocol === "https:" });
    const stored = session === null ? undefined : parse(session);
    if (!isFields(stored)) return;
    const headers = { Authorization: `Bearer ${String(stored["token"])}` };
    try {
      await fetch(SESSION_COOKIE_PATH, { method: "POST", headers });
    } catch {
      // The next connection tries it again.
    }
    // Whoever has signed out meanwhile is not to come back by it.
    if (storage.getItem(SESSION_KEY) !== session) await bringInLine();
  }

  return {
    getItem(key) {
      const found = storage.getItem(key);
      // A sign-out leaves the browser's name there. Without it everything was deleted.
      if (found !== null || key !== SESSION_KEY || storage.getItem(BROWSER_KEY) !== null) return found;
      const kept = readCookie();
      if (kept !== null) storage.setItem(key, kept);
      return kept;
    },
    setItem(key, value) {
      storage.setItem(key, value);
      if (key === SESSION_KEY) void bringInLine();
    },
    removeItem(key) {
      storage.removeItem(key);
      if (key === SESSION_KEY) void bringInLine();
    },
  };
}
