import { appActions } from "korvessa-ui/actions/app-actions";
import type { AppDispatch } from "korvessa-ui/store-state";
import { bindActionCreators } from "korvessa-vendor/redux";

/** What members do with messages, for the lists that show them. */
export const mapActions = (dispatch: AppDispatch) =>
  bindActionCreators(
    {
      toggleLiked: appActions.getAction("messages-statuses", "toggleLiked"),
      updateReadCount: appActions.getAction("messages-statuses", "updateReadCount"),
      updateLastTypedAt: appActions.getAction("messages-statuses", "updateLastTypedAt"),
      destroy: appActions.getAction("messages", "destroy"),
      pin: appActions.getAction("messages", "pin"),
    },
    dispatch,
  );

export default mapActions;
