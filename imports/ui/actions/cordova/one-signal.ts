import { cordovaRedirect, withoutTokens } from "imports/ui/actions/cordova/helpers";
import { keepPlayerId } from "imports/ui/actions/cordova/player-id";
import { isFields, stringify } from "korvessa-platform/ejson";
import { openExternalLink } from "korvessa-ui/components/shared/app-link-helpers";
import type { AppDispatch } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { allPresent } from "korvessa-utilities/common/scoped";
import { isForceCordova } from "korvessa-utilities/lib/cordova/cordova";
import { readAppSettings } from "korvessa-utilities/lib/cordova/plugins";

/** Where a notification leads; it comes from our own server. */
function follow(opened: unknown, domains: readonly string[], dispatch: AppDispatch): void {
  _console.debug("[korvessa] received notification", withoutTokens(stringify(opened)));
  const data = memberOf(memberOf(memberOf(opened, "notification"), "payload"), "additionalData");
  const route = textOf(data, "route");
  if (!route) return;
  const scope = memberOf(data, "scope");
  const targetScope = isFields(scope)
    ? {
        accountId: textOf(scope, "accountId"),
        communityId: textOf(scope, "communityId"),
        siteId: textOf(scope, "siteId"),
        remote: scope["remote"] === true,
      }
    : { remote: true };
  // The list's app also opens events that came after it was built, each at a host of its own.
  const isOurs = allPresent(targetScope) && URL.canParse(route);
  const known = isOurs ? [new URL(route).hostname] : domains;
  cordovaRedirect({ domains: known, targetUrl: route, dispatch, targetScope, onOutside: openExternalLink });
}

/** Lets push notifications reach this phone, and opens the pages to which they lead. */
export async function oneSignalInit(dispatch: AppDispatch): Promise<void> {
  if (isForceCordova()) return;
  let settings: Readonly<Record<string, string | undefined>>;
  try {
    settings = await readAppSettings("onesignalappid", "universallink");
  } catch (error) {
    _console.error("The phone app's configuration could not be read", error);
    return;
  }
  const { onesignalappid: appId, universallink = "" } = settings;
  const service = globalThis.OneSignal;
  if (!appId || !service) return;
  service.setLogLevel({ logLevel: 4, visualLevel: 1 });
  const started = service.startInit(appId);
  started.handleNotificationOpened((opened) => follow(opened, universallink.split(","), dispatch));
  service.getIds(({ userId }) => keepPlayerId(userId));
  started.endInit();
}

/** Lets the push service choose phones by these values. */
export function oneSignalTag(tags: Readonly<Record<string, string>>): void {
  if (isForceCordova()) return;
  for (const [name, value] of Object.entries(tags)) globalThis.OneSignal?.sendTag(name, value);
}
