/*
 * Hands both ids to `findUser`, which calls back only once its subscription has loaded. The record
 * is then looked up by `id` alone, so with just an `accountId` the user is undefined.
 */
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { findUser } from "korvessa-ui/containers/helpers/users/find-user";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";

type Needed = Readonly<{ id?: string | null | undefined; accountId?: string | null | undefined }>;

/** Brings a user. */
export const byIdData = () =>
  composeWithTracker(
    ({ id, accountId }: Needed, onData: OnData<Readonly<{ user: RecordIn<"users"> | undefined }>>) =>
      findUser({ id, accountId }, (user) => onData(null, { user })),
    { propsToWatch: "id" },
  );

export default byIdData;
