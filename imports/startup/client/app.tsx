/*
 * Chooses between the phone and the browser application and gives either one the same
 * surroundings: sizes, viewport and whether there is a connection. The browser application is part
 * of the main bundle, the other is loaded on demand.
 */
import { AppBrowser } from "imports/startup/client/app-browser";
import { isOnlineComposeWithTracker } from "korvessa-ui/composers/is-online-compose-with-tracker";
import { ConditionalGlobalLoading } from "korvessa-ui/containers/shared/conditional-global-loading";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { SizesContextProvider } from "korvessa-ui/contexts/sizes";
import { ViewportContextProvider } from "korvessa-ui/contexts/viewport";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { lazy, Suspense } from "korvessa-vendor/react";

/**
 * Must stand outside the component: made during a render, it would be a new type each time, and
 * React would mount the whole application afresh.
 */
const AppCordova = lazy(() => import("imports/startup/client/app-cordova"));

/**
 * One object for all renders, so the provider does not see a changed config.
 */
const VIEWPORT = { onlyHeight: true };

/** The root of everything that the page shows. */
export const App = isOnlineComposeWithTracker(({ isConnected }: Readonly<{ isConnected: boolean }>) => {
  logAppInitialization("App.render");
  return (
    <SizesContextProvider>
      <ViewportContextProvider config={VIEWPORT}>
        <OfflineContext value={isConnected}>
          <ConditionalGlobalLoading />
          <Suspense>{isCordova() ? <AppCordova /> : <AppBrowser />}</Suspense>
        </OfflineContext>
      </ViewportContextProvider>
    </SizesContextProvider>
  );
});
