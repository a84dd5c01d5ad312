/*
 * Sets up what the admin site and the application share, then loads the code of just one of them.
 * The cache, service worker and hooks are set up at once, while the choice of site waits in a
 * startup callback until runStartup is called.
 */
import "korvessa-utilities/common/polyfills";
import { openCache } from "imports/startup/client/open-cache";
import { popUpBrowser } from "imports/startup/client/pop-up-browser";
import { registerActionGroups } from "imports/startup/client/set-up/action-groups";
import { followServersClock } from "imports/startup/client/set-up/clock";
import { registerLoginHooks } from "imports/startup/client/set-up/login-hooks";
import { registerServiceWorker } from "imports/startup/client/set-up/service-worker";
import { runStartup, startup } from "korvessa-platform/startup";
import { isCordova as isInsideShell } from "korvessa-platform/environment";
import { _console } from "korvessa-utilities/common/console";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { shellReady } from "korvessa-utilities/lib/cordova/plugins";

/** The connection opens while the browser reads the code of the screens. */
openCache();
registerServiceWorker();
registerActionGroups();
registerLoginHooks();
followServersClock();
// Prerenderers that know this flag hold their snapshot back while it is false.
globalThis.prerenderReady = false;
globalThis.PopUpBrowser = popUpBrowser;

startup(() => {
  const starting = isAdmin
    ? import("imports/startup/client/start-admin").then(({ startAdmin }) => startAdmin())
    : import("imports/startup/client/start").then(({ start }) => start());
  // Catches a failed download of the code as well as an error thrown while starting.
  starting.catch((error: unknown) => _console.error("The application could not start", error));
});
// In the shell the startup callbacks wait until its plugins are ready.
if (isInsideShell) void shellReady().then(runStartup);
else runStartup();
