import register from "imports/api/people/methods/register";
import type { Callbacks } from "imports/ui/actions/util/callbacks";
import { settledBy } from "imports/ui/actions/util/settle";
import { call } from "korvessa-utilities/lib/ddp/call";

type Change = Readonly<{ _id: string; person?: object; profile?: object; user?: object }>;

export const peopleActions = {
  /** Changes somebody's profile. */
  update: ({ _id, person, profile, user }: Change, callbacks: Callbacks) =>
    settledBy((done) => {
      call("person.update", { selector: { _id }, changes: { person, profile, user } }, done);
    }, callbacks),

  register: (values: object, callbacks: Callbacks) =>
    settledBy((done) => call(register, { ...values }, done), callbacks),
};

declare module "korvessa-ui/actions/app-actions" {
  interface AppActionGroups {
    people: typeof peopleActions;
  }
}
