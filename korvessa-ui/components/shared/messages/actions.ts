/*
 * Gathers the actions on messages and their statuses and binds them to the store's dispatch, so
 * that a list can call them directly.
 */
import appActions from "korvessa-ui/actions/app-actions";
import type { Bound } from "korvessa-ui/composers/with-redux-connect";
import type { AppDispatch } from "korvessa-ui/store-state";
import { bindActionCreators } from "korvessa-vendor/redux";

/**
 * A function, so the actions are looked up when `mapActions` is called and not while the module
 * loads.
 */
const actions = () => ({
  toggleLiked: appActions.getAction("messages-statuses", "toggleLiked"),
  updateReadCount: appActions.getAction("messages-statuses", "updateReadCount"),
  updateLastTypedAt: appActions.getAction("messages-statuses", "updateLastTypedAt"),
  destroy: appActions.getAction("messages", "destroy"),
  pin: appActions.getAction("messages", "pin"),
});

type Actions = ReturnType<typeof actions>;

/** What members do with messages, for the lists that show them. Each answers a promise. */
export const mapActions = (dispatch: AppDispatch) =>
  bindActionCreators<Actions, Bound<Actions>>(actions(), dispatch);
