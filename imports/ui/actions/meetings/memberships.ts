/*
 * Puts meetings on a person's agenda, answers invitations and takes meetings off again. The
 * actions are thunks that send the change to a server method and return a promise for its answer.
 * Joining and answering share one way to tell a failure: it is logged, shown as a flash, and then
 * passed on by rejecting. Removal leaves a failure to its caller.
 */
import membershipsDestroy from "korvessa-api/api/meetings/memberships/methods/destroy";
import { updateRole as updateRoleMethod } from "korvessa-api/api/meetings/memberships/methods/update-role";
import membershipsUpsert, { type Joined } from "korvessa-api/api/meetings/memberships/methods/upsert";
import { codeOf, reasonOf } from "imports/ui/actions/util/callbacks";
import { show } from "korvessa-ui/actions/flashes";
import type { AppDispatch, AppThunk } from "korvessa-ui/store-state";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { _console } from "korvessa-utilities/common/console";
import { NOT_ALLOWED_ERROR, PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";
import { FLASH_ALERT, FLASH_INFO, FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import type { RoleKey } from "korvessa-utilities/constants/roles";
import { call } from "korvessa-utilities/lib/ddp/call";
import { isOnline } from "korvessa-utilities/lib/offline/offline";

type Seat = Readonly<{ personId: string; meetingId: string }>;
type Answer = Readonly<{ meetingId: string; membershipId: string; roleKey: RoleKey }>;
type Leaving = Readonly<{ personId: string; meetingIds: string[]; mandatory?: boolean | undefined }>;

/**
 * Chooses the flash by the error's code. A denied permission gets a fixed sentence, a change that
 * is not allowed gets the server's own reason as an alert, and the rest gets a general text with
 * whatever `whyFailed` finds.
 */
function showFailure(dispatch: AppDispatch, error: unknown, flashId?: string): void {
  _console.error("Error changing membership", error);
  const code = codeOf(error);
  if (code === PERMISSION_DENIED_ERROR)
    dispatch(show("Sorry, this change is not allowed.", FLASH_WARNING, flashId));
  else if (code === NOT_ALLOWED_ERROR) dispatch(show(reasonOf(error), FLASH_ALERT, flashId));
  else {
    const text = `An error occurred adding this meeting to your agenda: ${whyFailed(error, "unknown error")}`;
    dispatch(show(text, FLASH_WARNING, flashId));
  }
}

/**
 * Puts a meeting on somebody's agenda, and says when they have to wait for a seat. The page may know too little of who has
 * one: while there is a connection, only the server's answer is told.
 */
const create =
  ({ personId, meetingId }: Seat): AppThunk<Promise<Joined>> =>
  (dispatch) =>
    new Promise((resolve, reject) => {
      // The same pair serves as selector and as changes, so the record that is looked for and the
      // one that is written name the same person and meeting.
      const own = { personId, meetingId };
      call(
        membershipsUpsert,
        { selector: own, changes: own },
        (result) => {
          // The result may be missing, which counts as not wait-listed. The flash id holds the
          // meeting's id, so notices about different meetings stay apart.
          if (result?.isWaitListed)
            dispatch(
              show(
                "This meeting is full. You have been added to the wait list.",
                FLASH_INFO,
                `join_waitlist_success_${meetingId}`,
              ),
            );
          resolve(result);
        },
        (error) => {
          // A call of this callback without an error is no failure, and leaves the promise to the
          // callback above.
          if (!error) return;
          showFailure(dispatch, error, `join_waitlist_failure_${meetingId}`);
          reject(error);
        },
        { isConnected: isOnline({ callerName: "memberships.create" }), tellsRefusal: true },
      );
    });

/** Answers an invitation. */
const updateRole =
  ({ meetingId, membershipId, roleKey }: Answer): AppThunk<Promise<number>> =>
  (dispatch) =>
    new Promise((resolve, reject) => {
      // Without an error nothing is shown or rejected; `resolve` settles the promise then.
      const refuse = (error: unknown): void => {
        if (!error) return;
        showFailure(dispatch, error);
        reject(error);
      };
      call(updateRoleMethod, { meetingId, membershipId, roleKey }, resolve, refuse, { tellsRefusal: true });
    });

/** Takes meetings off somebody's agenda. What is for everybody stays there, and the promise open. */
const destroy =
  ({ personId, meetingIds, mandatory }: Leaving): AppThunk<Promise<void>> =>
  (dispatch) =>
    new Promise((resolve, reject) => {
      if (mandatory) {
        dispatch(show("This may not be removed from your agenda.", FLASH_WARNING));
        return;
      }
      // `reject` is passed on directly, so a failure reaches the caller without a flash from here.
      call(membershipsDestroy, { personId, meetingIds }, resolve, reject);
    });

export const membershipsActions = { create, updateRole, destroy };

declare module "korvessa-ui/actions/app-actions" {
  interface AppActionGroups {
    memberships: typeof membershipsActions;
  }
}
