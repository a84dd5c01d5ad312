/*
 * Finds the scope in which the phone app works and keeps it in a reactive variable. Each `get` on
 * a phone tries the cookie, then the forced scope, then the app's settings. The settings arrive
 * asynchronously, so a reader first receives what was held before, and runs again once
 * `loadFromApp` has set the new scope.
 */
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";
import { _console } from "korvessa-utilities/common/console";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import type { Scope } from "korvessa-utilities/common/scoped";
import { isCordova, isForceCordova } from "korvessa-utilities/lib/cordova/cordova";
import { readAppSettings } from "korvessa-utilities/lib/cordova/plugins";
import {
  forcedScope,
  getCookieScopeOrNull,
  SCOPE_KEYS,
  setCookieNativeStaticScope,
} from "korvessa-utilities/lib/scope/client-scope";

const KEYS = {
  accountId: "korvessaaccountid",
  communityId: "korvessacommunityid",
  siteId: "korvessasiteid",
} as const;

/** The last scope that was read. */
const holder = new ReactiveVariable<Scope>({}, (one, other) =>
  SCOPE_KEYS.every((key) => one[key] === other[key]),
);

function hold(scope: Scope, source: string): void {
  logAppInitialization(`loading scope from ${source}`);
  holder.set(scope);
}

async function loadFromApp(): Promise<void> {
  try {
    const settings = await readAppSettings(...Object.values(KEYS));
    const scope = {
      accountId: settings[KEYS.accountId],
      communityId: settings[KEYS.communityId],
      siteId: settings[KEYS.siteId],
    };
    setCookieNativeStaticScope(scope);
    hold(scope, "config.xml");
  } catch (error) {
    // The holder keeps its former value, which is the empty scope if nothing was read before.
    _console.error("The phone app's scope could not be read", error);
  }
}

/** The community last opened, else the one that the app was built for. */
function load(): void {
  const cookieScope = getCookieScopeOrNull();
  if (cookieScope) hold(cookieScope, "cookieScope");
  else if (isForceCordova()) {
    setCookieNativeStaticScope(forcedScope);
    hold(forcedScope, "forcedScope");
  } else void loadFromApp();
}

/** The phone's scope. A reactive source: what the app was built with is known a little later. */
export const cordovaConfig = {
  get: (): Scope => {
    // What `load` reads must not become a dependency of the caller, who follows only `holder`. As
    // every `get` loads again, the holder's comparison matters too: an equal scope must not wake
    // the reader, or it would load without end.
    if (isCordova()) nonreactive(load);
    const { accountId, communityId, siteId } = holder.get();
    return { accountId, communityId, siteId };
  },
};
