import { getBrowserInfo, OS_NAMES } from "korvessa-utilities/common/browser-info";
import { _console } from "korvessa-utilities/common/console";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { textOf } from "korvessa-utilities/common/operation";
import { allPresent, type Scope } from "korvessa-utilities/common/scoped";
import { AUTH_TOKEN_QUERY_PARAM_NAME } from "korvessa-utilities/constants/auth";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { call } from "korvessa-utilities/lib/ddp/call";
import { hostNameOf } from "korvessa-utilities/lib/host-name";
import { getCookieScopeOrNull, SCOPE_KEYS, setCookieScope } from "korvessa-utilities/lib/scope/client-scope";

const runsOn = (system: string): boolean => isCordova() && getBrowserInfo().os === system;

/** Whether this is the phone app, on the one or the other kind of phone. */
export const isAndroid = (): boolean => runsOn(OS_NAMES.ANDROID);
export const isIOS = (): boolean => runsOn(OS_NAMES.IOS);

const APP_SCHEME = serviceAddress("nativeApp", "korvessa://");

/** An address that opens a community in the installed phone app. */
export const getNativeAppRedirectHost = (host: string): string =>
  `${APP_SCHEME}${host.replace(/^(?:https?:)?\/\//i, "")}`;

type AppCommunity = Readonly<{ getBuildMetaData?: () => unknown }>;

const STORES: Readonly<Record<string, Readonly<{ page: string; idFields: readonly string[] }> | undefined>> =
  {
    [OS_NAMES.IOS]: { page: "https://apps.apple.com/app/id", idFields: ["appleItunesAppId"] },
    [OS_NAMES.ANDROID]: {
      page: "https://play.google.com/store/apps/details?id=",
      idFields: ["googlePlayAppId", "appBundleId"],
    },
  };

/** Where this phone's store offers the community's app; nothing when there is none for it. */
export function getStoreAppUrlByCurrentDevice(
  community: AppCommunity | null | undefined,
): string | undefined {
  const store = STORES[getBrowserInfo().os ?? ""];
  const metadata = community?.getBuildMetaData?.();
  const id = store?.idFields.map((field) => textOf(metadata, field)).find(Boolean);
  return store && id ? `${store.page}${encodeURIComponent(id)}` : undefined;
}

/** Whether this is a browser on a phone for which the community has an app. */
export const isWebAndSupportedPlatform = (community: AppCommunity | null | undefined): boolean =>
  !isCordova() && getStoreAppUrlByCurrentDevice(community) !== undefined;

/**
 * Makes the phone app belong to another community. Answers whether it did: the path then has to be loaded anew,
 * and opens in that community.
 */
export function tryToChangeToCommunity(scope: Scope, path: string): boolean {
  if (!allPresent(scope)) return false;
  const current = getCookieScopeOrNull();
  if (current?.communityId === scope.communityId && current?.siteId === scope.siteId) return false;
  logAppInitialization("tryToChangeToCommunity", scope, path.replace(/[?#].*/s, ""));
  setCookieScope(scope);
  return true;
}

type TargetCommunity = Readonly<{ appHost(): string }>;

/**
 * Opens a path of another event: at its own address, or within the phone app, which then belongs to that event. The
 * phone has only the present event's sites, so the server says where the other one's pages are.
 */
export function openInCommunity(community: TargetCommunity, path: string): void {
  const host = community.appHost();
  if (!isCordova()) {
    window.location.assign(`${host}${path}`);
    return;
  }
  const enter = (error: unknown, found: unknown): void => {
    if (error !== undefined) {
      _console.error(`The event at ${host} could not be opened`, error);
      return;
    }
    const [accountId, communityId, siteId] = SCOPE_KEYS.map((key) => textOf(found, key));
    tryToChangeToCommunity({ accountId, communityId, siteId }, path);
    window.location.assign(path);
  };
  const options = { isRead: true, queueIfOffline: false };
  call("getScopeByDomain", { domain: hostNameOf(host) }, enter, undefined, options);
}

/** Takes the person to another event; with a login token they arrive signed in. */
export const goToCommunity = (
  community: TargetCommunity,
  { token }: Readonly<{ token?: string | null }> = {},
): void =>
  openInCommunity(community, token ? `/?${AUTH_TOKEN_QUERY_PARAM_NAME}=${encodeURIComponent(token)}` : "/");
