/*
 * Puts together the application for phones: the steps both shells share, then the connection to
 * the store, then a shell that starts what only a phone has. The steps run from the outside in, so
 * the shell is rendered only once the community is known. Signing in or out dispatches `init`
 * again.
 */
import { appCommon } from "imports/startup/client/app-common";
import { cordovaSetInitialData } from "imports/startup/client/initial-data/cordova-set-initial-data";
import { ShellRouter } from "imports/routes/shell-router";
import { init } from "imports/ui/actions/auth";
import { oneSignalInit, oneSignalTag } from "imports/ui/actions/cordova/one-signal";
import { setThemeColor } from "imports/ui/actions/cordova/set-theme-color";
import { universalLinksInit } from "imports/ui/actions/cordova/universal-links";
import store from "imports/ui/store";
import { withAutoLogin } from "korvessa-api/api/accounts/composers/with-auto-login";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { Community } from "korvessa-ui/contexts/community";
import type { AppDispatch } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { useEffect } from "korvessa-vendor/react";

type Props = Readonly<{
  community: Community;
  communityId: string | null | undefined;
  accountId: string | null | undefined;
  dispatch: AppDispatch;
}>;

/**
 * Relies on the community being there, and reads its host without a check.
 */
function Shell({ community, communityId, accountId, dispatch }: Props) {
  logAppInitialization("AppCordova.render");
  const appHost = community.appHost();
  // Runs again only for another host or dispatch, not at each render. The theme colour needs a
  // host, the other two do not.
  useEffect(() => {
    if (appHost) void setThemeColor(appHost);
    void oneSignalInit(dispatch);
    void universalLinksInit(dispatch);
  }, [appHost, dispatch]);
  // Kept apart from the effect above, so a change of account sends new tags without starting the
  // services again.
  useEffect(() => {
    oneSignalTag({ communityId: communityId ?? "", accountId: accountId ?? "" });
  }, [communityId, accountId]);
  return <ShellRouter />;
}

const Pages = compose(appCommon(cordovaSetInitialData), withReduxConnect())(Shell);

/**
 * Uses the store directly, because it is handed over outside any component.
 */
const refresh = (): void => void store.dispatch(init());

/** The application on a phone. Whoever comes from another event brings a link that signs them in. */
const AppCordova = withAutoLogin({ dispatch: store.dispatch, onLogin: refresh, onLogout: refresh })(() => (
  <Pages />
));

export default AppCordova;
