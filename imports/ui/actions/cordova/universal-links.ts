/*
 * Subscribes to the links that the phone passes to the app and sends them through
 * `cordovaRedirect`, with the domains from the app's settings.
 */
import { cordovaRedirect, withoutTokens } from "imports/ui/actions/cordova/helpers";
import type { AppDispatch } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { isForceCordova } from "korvessa-utilities/lib/cordova/cordova";
import { readAppSettings } from "korvessa-utilities/lib/cordova/plugins";

/** Opens within the app the links that the phone hands to it. */
export async function universalLinksInit(dispatch: AppDispatch): Promise<void> {
  if (isForceCordova()) return;
  // Set before the settings are read, so it is there even if that fails. The caller's fields are
  // spread last and win over `dispatch`.
  globalThis.cordovaRedirect = (redirect) => cordovaRedirect({ dispatch, ...redirect });
  try {
    const { universallink = "" } = await readAppSettings("universallink");
    const domains = universallink.split(",");
    logAppInitialization("universalLinkDomains", domains);
    globalThis.universalLinks?.subscribe(null, ({ url }) => {
      logAppInitialization("cordovaRedirect", withoutTokens(url));
      // The redirect gets the whole address, since a token in it signs the member in; only the log
      // gets it without.
      cordovaRedirect({ domains, targetUrl: url, dispatch, targetScope: { remote: true } });
    });
  } catch (error) {
    _console.error("The phone app's configuration could not be read", error);
  }
}
