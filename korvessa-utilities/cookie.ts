import { isDevelopment } from "korvessa-utilities/constants/environments";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import Cookies from "korvessa-vendor/js-cookie";

type Attributes = Parameters<typeof Cookies.set>[2];

/**
 * All cookies, until the present piece of work ends. The browser asks another process for them, and a page that opens
 * wants to know its event more than a hundred times.
 */
let known: Readonly<Record<string, string>> | undefined;
const forget = (): void => void (known = undefined);

/** What the browser does not keep, as where people have forbidden cookies: it lasts as long as the page. */
const refused = new Map<string, string>();

/** Writes a cookie, secure except in development and in the phone app. What is no text is kept as JSON. */
export function setCookie(name: string, value: unknown, options: Attributes = {}): void {
  const text = typeof value === "string" ? value : JSON.stringify(value);
  forget();
  refused.delete(name);
  Cookies.set(name, text, { secure: !isDevelopment() && !isCordova(), ...options });
  if (Cookies.get(name) === undefined) refused.set(name, text);
}

export function removeCookie(name: string): void {
  forget();
  refused.delete(name);
  Cookies.remove(name);
}

/** Reading needs no attributes; they are accepted so that both calls look alike. */
export function getCookie(name: string, _options: Attributes = {}): string | undefined {
  if (!known) {
    known = { ...Object.fromEntries(refused), ...Cookies.get() };
    queueMicrotask(forget);
  }
  return known[name];
}
