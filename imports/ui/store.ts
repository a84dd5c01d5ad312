import rootReducer from "imports/ui/reducers/app";
import { isClient } from "korvessa-platform/environment";
import { setting, settings } from "korvessa-platform/settings";
import { followWindow } from "korvessa-ui/reducers/browser";
import { browserHistory, routerMiddleware, synchroniseHistory } from "korvessa-ui/router/history";
import type { AppStore } from "korvessa-ui/store-state";
import { provideStoreScope } from "korvessa-utilities/lib/scope/client-scope";
import { formMiddleware } from "korvessa-vendor/react-final-form/named-forms";
import { applyMiddleware, compose, createStore } from "korvessa-vendor/redux";
import { thunk } from "korvessa-vendor/redux-thunk";
import { actionLogger } from "imports/ui/action-logger";

declare global {
  /** The page's store, for code outside its components. */
  var reduxStore: AppStore | undefined;
  /** A browser's developer tools may offer it. */
  var __REDUX_DEVTOOLS_EXTENSION_COMPOSE__: typeof compose | undefined;
}

/** A production build leaves the logger out, whatever the settings say. */
const isLogged =
  process.env.NODE_ENV !== "production" &&
  Boolean(setting("logging.redux", settings.public)) &&
  !setting("logging.disableAll", settings.public);

const composeEnhancers = globalThis.__REDUX_DEVTOOLS_EXTENSION_COMPOSE__ ?? compose;

const store: AppStore = createStore(
  rootReducer,
  composeEnhancers(
    applyMiddleware(
      thunk,
      routerMiddleware(browserHistory),
      formMiddleware,
      ...(isLogged ? [actionLogger] : []),
    ),
  ),
);

/** The page's history as the routes follow it. */
export const history = synchroniseHistory(browserHistory, store);

followWindow(store.dispatch);
provideStoreScope(() => store.getState().auth.toObject());
if (isClient) globalThis.reduxStore = store;

export default store;
