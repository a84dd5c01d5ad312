import { isDevelopment } from "korvessa-utilities/constants/environments";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import Cookies from "korvessa-vendor/js-cookie";

type Attributes = Parameters<typeof Cookies.set>[2];

/** Writes a cookie, secure except in development and in the phone app. What is no text is kept as JSON. */
export function setCookie(name: string, value: unknown, options: Attributes = {}): void {
  const text = typeof value === "string" ? value : JSON.stringify(value);
  Cookies.set(name, text, { secure: !isDevelopment() && !isCordova(), ...options });
}

/** Reading needs no attributes; they are accepted so that both calls look alike. */
export const getCookie = (name: string, _options: Attributes = {}): string | undefined => Cookies.get(name);
