/*
 * Prepares the application and renders it into the element "app". Loaders and caches come first,
 * then a possible sign-out for somebody who arrives by a sign-in link, then the first page's data
 * and the offline notices, and the render last. The wait for the link is bounded, so a silent
 * server delays the start but does not prevent it.
 */
import "korvessa-collections/collections/first";
import "korvessa-styles/base/index.css";
import { registerLogins } from "imports/sign-in/register";
import { App } from "imports/startup/client/app";
import { setCordovaHandlers } from "imports/startup/client/cordova-handlers";
import { enterPage } from "imports/startup/client/initial-data/browser-set-initial-data";
import { keepFiles } from "imports/startup/client/keep-files";
import { keepTranslated } from "imports/startup/client/keep-translated";
import { notifyOfFailures } from "imports/startup/client/notify-of-failures";
import { notifyWhenOffline } from "imports/startup/client/notify-when-offline";
import store from "imports/ui/store";
import { beginLink } from "korvessa-api/api/accounts/client/try-auto-login";
import { userId } from "korvessa-platform/accounts/current-user";
import { logout } from "korvessa-platform/accounts/client";
import { loadCollectionsBy } from "korvessa-platform/collection/registry";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { bringAllCollections, bringCollection } from "korvessa-collections/collections/on-demand";
import { loadAfterStart } from "korvessa-utilities/common/app-ready";
import { _console } from "korvessa-utilities/common/console";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { AUTH_TOKEN_QUERY_PARAM_NAME } from "korvessa-utilities/constants/auth";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { invalidateMethodsWhenReconnecting } from "korvessa-utilities/lib/ddp/method-poll-data/subscribe-with-method";
import { fillClientCache } from "korvessa-utilities/lib/fast-methods/client";
import { recallFeatures } from "korvessa-utilities/lib/offline/enabled-features";
import { initializeOfflineDetection } from "korvessa-utilities/lib/offline/offline-detection";
import { SizeContextProvider } from "korvessa-vendor/antd/size";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider } from "korvessa-vendor/react-redux";

const SECOND = 1000;

/**
 * Whoever follows a link of their own that opens more is not to see a page of the session before first. Without a server
 * they do, and so does who has come by a link that signs nobody in, or somebody else: they are asked.
 */
async function makeRoomForLink(): Promise<void> {
  const token = new URLSearchParams(window.location.search).get(AUTH_TOKEN_QUERY_PARAM_NAME);
  // With nobody signed in there is no earlier session to hide, so the start need not wait.
  if (!token || nonreactive(userId) === null) return;
  // This promise does not reject: a failed link is swallowed by the second handler and a failed
  // sign-out is logged. Otherwise the race below could reject and stop the application from
  // starting.
  const leaving = beginLink(token).then(
    async (session) => {
      if (session && !session.isAnothers)
        await logout().catch((error: unknown) => _console.error("Signing out has failed", error));
    },
    () => {
      // The page says why, once it is there.
    },
  );
  // Losing the race cancels nothing. If the link is answered after 5 seconds, the page goes on at
  // 3 and the sign-out still follows.
  await Promise.race([leaving, new Promise((resolve) => setTimeout(resolve, 3 * SECOND))]);
}

/** Shows the application. */
export async function start(): Promise<void> {
  const place = document.getElementById("app");
  if (!place) throw new Error('The page has no element "app"');
  keepTranslated();
  loadCollectionsBy(bringCollection);
  loadAfterStart(bringAllCollections);
  loadAfterStart(keepFiles);
  fillClientCache();
  // Has to end before anything is rendered, or the earlier session's page could show for a moment.
  await makeRoomForLink();
  if (isCordova()) {
    // An empty value removes the inline display style, so the element shows again as the style
    // sheets have it.
    place.style.display = "";
    recallFeatures();
  } else enterPage();
  logAppInitialization("index.startup");
  // The argument is evaluated first, so offline detection is running before the handlers receive
  // its result.
  setCordovaHandlers(initializeOfflineDetection());
  notifyWhenOffline();
  notifyOfFailures();
  registerLogins();
  invalidateMethodsWhenReconnecting(["meta/counts"]);
  createRoot(place).render(
    <Provider store={store}>
      <SizeContextProvider size="large">
        <App />
      </SizeContextProvider>
    </Provider>,
  );
}
