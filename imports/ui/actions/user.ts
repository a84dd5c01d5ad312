/*
 * Gives forms two password actions. Each wraps a server method call in settledBy, which turns the
 * end of the call into callbacks and a promise, and both share the same call options.
 */
import { type Callbacks, codeOf, reasonOf } from "imports/ui/actions/util/callbacks";
import { settledBy } from "imports/ui/actions/util/settle";
import { thisBrowser } from "korvessa-platform/accounts/client";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { call } from "korvessa-utilities/lib/ddp/call";

type Change = Readonly<{ newPassword: string; oldPassword?: string | undefined; userId: string }>;
type Reset = Readonly<{ token: string; password: string; confirmPassword: string }>;

/** No password is ever kept on the device. */
const options = { queueIfOffline: false };

export const userActions = {
  // onError gets the raw error, while the promise fails with the mapped one: a not-allowed error
  // as it is, otherwise the sentence about the current password.
  changePassword: ({ newPassword, oldPassword, userId }: Change, callbacks: Callbacks) =>
    settledBy(
      (done) => call("users.changePassword", { newPassword, oldPassword, userId }, done, undefined, options),
      callbacks,
      (error) => (codeOf(error) === NOT_ALLOWED_ERROR ? error : "Current password doesn't match"),
    ),

  resetPassword: ({ token, password, confirmPassword }: Reset, callbacks: Callbacks) =>
    settledBy(
      (done) => {
        const chosen = { token, password, confirmPassword, browser: thisBrowser() };
        return call("users.resetPassword", chosen, done, undefined, options);
      },
      callbacks,
      reasonOf,
    ),
};

/**
 * Adds the group `user` to the type of the app's actions; this has no effect at run time.
 */
declare module "korvessa-ui/actions/app-actions" {
  interface AppActionGroups {
    user: typeof userActions;
  }
}
