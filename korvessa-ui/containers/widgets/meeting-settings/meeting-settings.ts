/*
 * Gives the meeting settings widget a function that saves the video settings of the loaded
 * meeting. The function wraps a callback-style server call in a promise, so the widget can wait
 * for the outcome, while the notices for success and failure are shown from here.
 */
import { meetingUpdateVideoSettings } from "korvessa-api/api/meetings/methods/update";
import { show } from "korvessa-ui/actions/flashes";
import { MeetingSettingsWidget } from "korvessa-ui/components/widgets/meeting-settings";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { showDone } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { textOf } from "korvessa-utilities/common/operation";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { call } from "korvessa-utilities/lib/ddp/call";

type Changes = Readonly<{ releaseVideoOnStart?: boolean }>;
/**
 * Both come from composers further up the chain, so withSave has to stay below withReduxConnect
 * and meetingById.
 */
type Needed = Readonly<{ meeting?: RecordIn<"meetings"> | undefined; dispatch: AppDispatch }>;

/** Saves when the session's videos are shown, and says what has become of it. */
const withSave = adds("withSave", ({ meeting, dispatch }: Needed) => ({
  saveMeetingChange: (changes: Changes = {}): Promise<unknown> =>
    new Promise((resolve, reject) => {
      const selector = { _id: meeting?._id ?? "" };
      call(meetingUpdateVideoSettings, { selector, changes }, (error, result) => {
        // Success is recognised by an error of exactly undefined, and the return keeps the failure
        // steps below from running.
        if (error === undefined) {
          showDone("Meeting saved");
          return resolve(result);
        }
        // The reason is preferred, and the message stands in only where there is no reason.
        const reason = textOf(error, "reason") ?? textOf(error, "message");
        dispatch(show(`Error updating meeting: ${reason}`, FLASH_WARNING));
        // Callers get an Error in either case: an existing one is passed on unchanged, anything
        // else is wrapped with the text just shown.
        reject(error instanceof Error ? error : new Error(reason));
      });
    }),
}));

export default compose(
  widget("MeetingSettings"),
  communityAware({ callerName: "MeetingSettings" }),
  currentPersonAware(),
  withReduxConnect(),
  meetingById(),
  withSave,
)(MeetingSettingsWidget);
