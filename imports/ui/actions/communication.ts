/*
 * Offers actions that ask the server to send a member a link by mail, one for signing in and one
 * for a new password.
 */
import type { Callbacks } from "imports/ui/actions/util/callbacks";
import { settledBy } from "imports/ui/actions/util/settle";
import { call } from "korvessa-utilities/lib/ddp/call";

type Addressee = Readonly<{ email: string }>;

/**
 * Makes an action from a method's name: settledBy supplies the callback that the call reports to,
 * and is given the caller's callbacks.
 */
const asks = (method: string) => (values: Addressee, callbacks: Callbacks) =>
  settledBy((done) => call(method, values, done), callbacks);

export const communicationActions = {
  /** Has a link sent that signs the member in. */
  sendLoginUrl: asks("communication/sendAppSigninLink"),
  sendResetPasswordLink: asks("communication/sendPasswordReset"),
};

declare module "korvessa-ui/actions/app-actions" {
  interface AppActionGroups {
    communication: typeof communicationActions;
  }
}
