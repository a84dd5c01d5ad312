/*
 * Changes and registers people through server methods. `settledBy` gives each call a `done`
 * function, through which its end reaches the caller's callbacks.
 */
import register from "korvessa-api/api/people/methods/register";
import update from "korvessa-api/api/people/methods/update";
import type { Callbacks } from "imports/ui/actions/util/callbacks";
import { settledBy } from "imports/ui/actions/util/settle";
import { call } from "korvessa-utilities/lib/ddp/call";
import { isOnline } from "korvessa-utilities/lib/offline/offline";

type Change = Readonly<{ _id: string; person?: object; profile?: object; user?: object }>;

export const peopleActions = {
  /** Changes somebody's profile. Without a connection it is done as soon as this page shows it. */
  update: ({ _id, person, profile, user }: Change, callbacks: Callbacks) =>
    settledBy((done) => {
      const isConnected = isOnline({ callerName: "people.update" });
      const change = { selector: { _id }, changes: { person, profile, user } };
      // `done` takes an error as its first argument, so the success callback calls it with
      // nothing: a result passed straight on would count as a failure. The failure callback can be
      // `done` itself.
      call(update, change, () => done(), done, { isConnected });
    }, callbacks),

  register: (values: object, callbacks: Callbacks) =>
    settledBy((done) => call(register, { ...values }, done), callbacks),
};

declare module "korvessa-ui/actions/app-actions" {
  interface AppActionGroups {
    people: typeof peopleActions;
  }
}
