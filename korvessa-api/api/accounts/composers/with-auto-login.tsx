import { tryAutoLogin } from "korvessa-api/api/accounts/client/try-auto-login";
import { _console } from "korvessa-utilities/common/console";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";
import { useEffect, useState } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";
import { show } from "korvessa-ui/actions/flashes";
import { isConfirmed } from "korvessa-ui/notifications/confirm";
import { replace } from "korvessa-ui/router/actions";
import type { AppDispatch } from "korvessa-ui/store-state";

type Options<Rest> = Readonly<{
  onLogin?: () => void;
  onLogout?: () => void;
  dispatch: AppDispatch;
  /** What the view gets. The properties of the wrapper stay outside. */
  rest?: Rest;
}>;

type Given = Readonly<{ dispatch: AppDispatch }>;

/** Signs in, once, whoever has come by a link with a token. The view does not wait for it. */
export const withAutoLogin =
  ({ onLogin, onLogout, dispatch, rest }: Options<object>) =>
  (View: ComponentType<Given>): ComponentType<object> => {
    const start = (): void => {
      logAppInitialization("AutoLogin will call tryAutoLogin");
      void tryAutoLogin({
        ask: isConfirmed,
        redirect(path) {
          if (!path) return;
          logAppInitialization(`redirecting from AutoLogin to ${path}`);
          const { origin } = window.location;
          dispatch(replace(path.startsWith(origin) ? path.slice(origin.length) : path));
        },
        onLogin,
        onLogout,
        onError(error) {
          _console.error("Error logging in", error);
          // It comes while the page is still loading, and says what to do.
          dispatch(show(error.message, FLASH_ALERT, null, false, 0));
        },
      });
    };
    return function AutoLogin() {
      const [begin] = useState(() => start);
      useEffect(begin, [begin]);
      return <View dispatch={dispatch} {...rest} />;
    };
  };
