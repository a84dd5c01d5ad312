import { appCommon } from "imports/startup/client/app-common";
import { browserSetInitialData } from "imports/startup/client/initial-data/browser-set-initial-data";
import { ShellRouter } from "imports/routes/shell-router";
import { init } from "imports/ui/actions/auth";
import store from "imports/ui/store";
import { withAutoLogin } from "korvessa-api/api/accounts/composers/with-auto-login";
import { compose } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { memo } from "korvessa-vendor/react";

/** Browsers report so what they measure again in the next frame: nothing is wrong. */
const isLateMeasure = (message: string): boolean => message.startsWith("ResizeObserver loop");

window.addEventListener("error", ({ error, message }) => {
  if (!isLateMeasure(message)) _console.error("Uncaught Error", error ?? message);
});

const { dispatch } = store;
const refresh = (): void => void dispatch(init());

/** The pages read by themselves what the steps around them learn. */
const Pages = memo(ShellRouter);

/** The application in a browser. */
export const AppBrowser = compose(
  appCommon(browserSetInitialData),
  withAutoLogin({ dispatch, onLogin: refresh, onLogout: refresh }),
)(() => {
  logAppInitialization("AppBrowser.render");
  return <Pages />;
});

export default AppBrowser;
