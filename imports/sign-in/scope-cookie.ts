import { isFields, type Fields } from "korvessa-platform/ejson";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { getCookie, setCookie } from "korvessa-utilities/cookie";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { SCOPE_COOKIE } from "korvessa-utilities/lib/scope/scope-constants";

/** The fields in the cookie's text. Anybody can write a cookie, so one that cannot be read is an empty one. */
export function parseScopeCookie(text: string | undefined): Fields {
  if (!text) return {};
  try {
    const fields: unknown = JSON.parse(text);
    return isFields(fields) ? fields : {};
  } catch {
    return {};
  }
}

/**
 * Leaves an attempt beside the scope. Some providers answer without saying to which attempt, so the server finds it
 * here. Their answer can be a form that their own page sends.
 */
export const noteInScopeCookie = (attempt: Fields): void =>
  setCookie(
    SCOPE_COOKIE,
    { ...parseScopeCookie(getCookie(SCOPE_COOKIE)), ...attempt },
    !isDevelopment() && !isCordova() ? { sameSite: "None" } : {},
  );
