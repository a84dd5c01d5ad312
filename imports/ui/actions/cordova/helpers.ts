import { getScopeByDomain } from "korvessa-api/api/native/methods/get-scope-by-domain";
import { init } from "imports/ui/actions/auth";
import { tryAutoLogin } from "korvessa-api/api/accounts/client/try-auto-login";
import { getCollection } from "korvessa-platform/collection/registry";
import { isConfirmed } from "korvessa-ui/notifications/confirm";
import { replace } from "korvessa-ui/router/actions";
import type { AppDispatch } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { tryToChangeToCommunity } from "korvessa-utilities/common/native";
import { allPresent, type Scope } from "korvessa-utilities/common/scoped";
import { AUTH_TOKEN_QUERY_PARAM_NAME, JWT_QUERY_PARAM_NAME } from "korvessa-utilities/constants/auth";
import { getScopeFromReduxStoreOrNull } from "korvessa-utilities/lib/scope/client-scope";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { call } from "korvessa-utilities/lib/ddp/call";

type Redirect = Readonly<{
  /** The addresses that belong to the app. */
  domains: readonly string[];
  targetUrl: string;
  dispatch: AppDispatch;
  /** Where the page is; with `remote` the server says it. */
  targetScope?: (Scope & Readonly<{ remote?: boolean }>) | undefined;
  /** Hears when the page is open, or why nobody could be signed in with the link. */
  onEnd?: ((error?: unknown) => void) | undefined;
  /** Follows a link that leads out of the app. Without it, nothing does. */
  onOutside?: ((address: string) => void) | undefined;
}>;

const TOKENS = new RegExp(`\\b(${AUTH_TOKEN_QUERY_PARAM_NAME}|${JWT_QUERY_PARAM_NAME})=[^&#"\\\\\\s]*`, "g");

/** A text with links as a log may hold it: whoever reads a token there could sign in with it. */
export const withoutTokens = (text: string): string => text.replace(TOKENS, "$1=…");

/** Shows a page of a scope: in the present page if that has the same one, else by loading it anew. */
function open(path: string, scope: Scope, { dispatch, onEnd }: Redirect): void {
  const { searchParams } = new URL(path, window.location.origin);
  const mustReload = allPresent(scope) && tryToChangeToCommunity(scope, path);
  const refresh = (): void => void dispatch(init());
  void tryAutoLogin({
    ask: isConfirmed,
    authToken: searchParams.get(AUTH_TOKEN_QUERY_PARAM_NAME),
    jwt: searchParams.get(JWT_QUERY_PARAM_NAME),
    location: path,
    onLogin: refresh,
    onLogout: refresh,
    onError(error) {
      _console.error("Error logging in", error);
      onEnd?.(error);
    },
    redirect(to = path) {
      if (mustReload) window.location.assign(to);
      else dispatch(replace(to));
      onEnd?.();
    },
  });
}

/** Whether an address lies where the present community is. */
function isPresent({ hostname }: URL): boolean {
  const { communityId } = getScopeFromReduxStoreOrNull() ?? {};
  const host = communityId && getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.appHost();
  return typeof host === "string" && URL.canParse(host) && new URL(host).hostname === hostname;
}

/** Whether an address lies where the app itself is, or its present community. */
const isOwn = (url: URL): boolean => url.origin === window.location.origin || isPresent(url);

/**
 * Whether an address lies on one of a domain's hosts. An app that names no domain knows only its own: a link with a
 * token signs the phone in, so nobody else may hand it one.
 */
function isAt(url: URL, domain: string): boolean {
  const { hostname } = url;
  const host = domain
    .trim()
    .replace(/^https?:\/\//i, "")
    .replace(/[:/].*$/s, "")
    .toLowerCase();
  return host === "" ? isOwn(url) : hostname === host || hostname.endsWith(`.${host}`);
}

/** Opens a link to one of the app's own addresses within the app, in its community and with its sign-in. */
export function cordovaRedirect(request: Redirect): void {
  const { domains, targetUrl, targetScope } = request;
  logAppInitialization("Received url", withoutTokens(targetUrl), domains, targetScope);
  const url = URL.canParse(targetUrl, window.location.origin)
    ? new URL(targetUrl, window.location.origin)
    : undefined;
  if (!url || !domains.some((domain) => isAt(url, domain))) {
    logAppInitialization("The domains do not match the url", domains);
    if (url) request.onOutside?.(url.href);
    return;
  }
  const path = `${url.pathname}${url.search}${url.hash}`;
  if (!targetScope?.remote) return open(path, targetScope ?? {}, request);
  if (isPresent(url)) return open(path, {}, request);
  // One domain can hold many events, each at a host of its own. The phone does not know them.
  const { hostname } = url;
  call(
    getScopeByDomain,
    { domain: hostname },
    (scope) => open(path, scope ?? {}, request),
    (error) => _console.error("Error getting remote scope for redirect", hostname, error),
    { isConnected: true, queueIfOffline: false },
  );
}
