/*
 * Takes the user id from the person and leaves the waiting and the lookup to `findUser`. A person
 * without a `userId` still causes a subscription, and once it has loaded the view gets an
 * undefined `user`.
 */
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { findUser } from "korvessa-ui/containers/helpers/users/find-user";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";

type Needed = Readonly<{
  person?: Readonly<{ userId?: string | null | undefined }> | null | undefined;
  accountId?: string | null | undefined;
}>;

/** Brings the user with whom a person signs in. */
export const forPersonData = () =>
  composeWithTracker(
    ({ person, accountId }: Needed, onData: OnData<Readonly<{ user: RecordIn<"users"> | undefined }>>) =>
      findUser({ id: person?.userId, accountId }, (user) => onData(null, { user })),
    { propsToWatch: "person" },
    { composerName: "forPersonDataTrackerMapper" },
  );
