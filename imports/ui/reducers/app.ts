/*
 * Joins the slices of the interface's state into the one reducer of the store. An action goes to
 * every slice, and each answers with its own part of the next state. The combined reducer is then
 * typed as accepting any action.
 */
import auth from "imports/ui/reducers/auth";
import selectSearch from "korvessa-ui/composers/redux-select-search/reducers";
import table from "korvessa-ui/composers/redux-table/reducers";
import returnTo from "korvessa-ui/composers/return-to-aware/reducers";
import scrollTarget from "korvessa-ui/composers/scroll-target/reducers";
import searchFilterSort from "korvessa-ui/composers/search-filter-sort/reducers";
import loading from "korvessa-ui/composers/with-loading/reducers";
import browser from "korvessa-ui/reducers/browser";
import flashes from "korvessa-ui/reducers/flashes";
import loadingBar from "korvessa-ui/reducers/loading-bar";
import meta from "korvessa-ui/reducers/meta";
import zoom from "korvessa-ui/reducers/zoom";
import { routerReducer } from "korvessa-ui/router/reducer";
import type { StoreState } from "korvessa-ui/store-state";
import { reducer as form } from "korvessa-vendor/react-final-form/reducer";
import { combineReducers } from "korvessa-vendor/redux";
import type { Action, Reducer } from "korvessa-vendor/redux";

/** Each slice names the actions that it knows, and answers its state unchanged for all others. */
function forAnyAction<State, Known extends Action, Preloaded>(
  reducer: Reducer<State, Known, Preloaded>,
): Reducer<State>;
/**
 * At run time this hands back the same reducer; only the overload above widens the type of its
 * actions.
 */
function forAnyAction(reducer: Reducer<unknown>): Reducer<unknown> {
  return reducer;
}

/**
 * The keys are the names under which the state is read, for example auth in a store selector or
 * routing for the current location. Renaming an import is harmless, but renaming a key breaks its
 * readers.
 */
const rootReducer: Reducer<StoreState> = forAnyAction(
  combineReducers({
    auth,
    browser,
    flashes,
    form,
    reduxSelectSearch: selectSearch,
    loading,
    meta,
    zoom,
    returnTo,
    routing: routerReducer,
    searchFilterSort,
    scrollTarget,
    table,
    loadingBar,
  }),
);

export default rootReducer;
