import { isFields } from "korvessa-platform/ejson";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { memberOf } from "korvessa-utilities/common/operation";
import type { Scope } from "korvessa-utilities/common/scoped";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { getCookie, removeCookie, setCookie } from "korvessa-utilities/cookie";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { isCordova, isForceCordova } from "korvessa-utilities/lib/cordova/cordova";
import {
  NATIVE_STATIC_SCOPE_COOKIE,
  SCOPE_COOKIE,
  SCOPE_COOKIE_DAYS,
} from "korvessa-utilities/lib/scope/scope-constants";

/** Of the development data, for a desktop browser that behaves as the phone app. */
export const forcedScope = {
  accountId: "devAccount2345678",
  communityId: "devCommunity23456",
  siteId: "devSite2345678923",
} as const satisfies Scope;

export const SCOPE_KEYS = ["accountId", "communityId", "siteId"] as const;

/** A scope is one when it names a community. */
export const scopeOrNull = (scope: Scope | null | undefined): Scope | null =>
  scope?.communityId ? scope : null;

const textOrNothing = (value: unknown): string | undefined =>
  typeof value === "string" && value !== "" ? value : undefined;

/** What a cookie says; nothing when it is absent or was not written here. */
function readCookie(name: string): Scope | null {
  const text = getCookie(name);
  if (!text) return null;
  try {
    const stored: unknown = JSON.parse(text);
    if (!isFields(stored)) return null;
    return {
      accountId: textOrNothing(stored["accountId"]),
      communityId: textOrNothing(stored["communityId"]),
      siteId: textOrNothing(stored["siteId"]),
    };
  } catch {
    return null;
  }
}

/** Other pages may show the app in a frame, so the cookie travels there too; without encryption it could not. */
export const setCookieScope = (scope: Scope): void =>
  setCookie(SCOPE_COOKIE, scope, {
    expires: SCOPE_COOKIE_DAYS,
    ...(!isDevelopment() && !isCordova() && { sameSite: "None" }),
  });

export function removeCookieScope(): void {
  logAppInitialization("removeCookieScope");
  removeCookie(SCOPE_COOKIE);
}

export function getCookieScopeOrNull(): Scope | null {
  let scope = readCookie(SCOPE_COOKIE);
  if (isCordova() && !SCOPE_KEYS.every((key) => scope?.[key])) scope = readCookie(NATIVE_STATIC_SCOPE_COOKIE);
  logAppInitialization("getCookieScopeOrNull", scope);
  return scopeOrNull(scope);
}

export const setCookieNativeStaticScope = (scope: Scope): void =>
  setCookie(NATIVE_STATIC_SCOPE_COOKIE, scope);

export const getCookieNativeStaticScopeOrNull = (): Scope | null =>
  scopeOrNull(readCookie(NATIVE_STATIC_SCOPE_COOKIE));

/** The page that shows the app in a frame leaves the scope in the storage. */
export function getScopeForIframeOrEmpty(): Scope {
  if (!isApp || window.parent === window) return {};
  const read = (key: string) => localStorage.getItem(key) ?? undefined;
  try {
    return { communityId: read("communityId"), accountId: read("accountId"), siteId: read("siteId") };
  } catch {
    // A browser can forbid a frame to store anything. Then the address tells the event.
    return {};
  }
}

type StoredScope = Scope & Readonly<{ personId?: string | null | undefined }>;

let readFromStore: (() => StoredScope | null | undefined) | undefined;

/** The application's store says how its `auth` slice is read. Until the slice is there it answers nothing. */
export function provideStoreScope(read: () => StoredScope | null | undefined): void {
  readFromStore = read;
}

/** Who uses this browser, as somebody who takes part in the event. */
export const ownPersonId = (): string | undefined => readFromStore?.()?.personId ?? undefined;

/** The scope that calls and subscriptions carry. In the admin site their callers name it themselves. */
export function getScopeFromReduxStoreOrNull(): Scope | null {
  const auth = isAdmin ? undefined : readFromStore?.();
  if (!auth) {
    logAppInitialization("getScopeFromReduxStoreOrNull null");
    return null;
  }
  const cookieScope = getCookieScopeOrNull();
  if (cookieScope) {
    logAppInitialization("getScopeFromReduxStoreOrNull cookieScope", cookieScope);
    return cookieScope;
  }
  if (isForceCordova()) {
    logAppInitialization("getScopeFromReduxStoreOrNull isForceCordova", forcedScope);
    return forcedScope;
  }
  const { communityId, accountId, siteId } = auth;
  const scope = { communityId, accountId, siteId };
  logAppInitialization("reduxScope", scope);
  return scope;
}

/** Fills in what the arguments leave out. What they name, null included, stays. */
export function withScope<Terms extends object>(terms: Terms): Terms & Scope {
  const scope: Scope = getScopeFromReduxStoreOrNull() ?? {};
  const missing = SCOPE_KEYS.filter((key) => scope[key] && memberOf(terms, key) === undefined);
  return { ...terms, ...Object.fromEntries(missing.map((key) => [key, scope[key]])) };
}
