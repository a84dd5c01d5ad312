/*
 * Subscribes to one supervisor by id and holds back the answer until the subscription has loaded.
 * Without an id it answers at once, with no `user` property.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = Readonly<{ id?: string | null | undefined }>;
type Added = Readonly<{ user?: RecordIn<"users"> | undefined }>;

/** Brings a supervisor; nobody when the user is none. */
export const bySupervisorIdData = () =>
  composeWithTracker(
    ({ id }: Needed, onData: OnData<Added>) => {
      if (!id) return onData(null, {});
      if (subscribe("users/users#bySupervisorId", { id }).isLoading()) return;
      // The flag is part of the selector because the collection may hold this user from elsewhere;
      // a user who is no supervisor comes out as undefined.
      const user = getCollection(COLLECTIONS_NAMES.USERS).findOne({ _id: id, isSupervisor: true });
      onData(null, { user });
    },
    { propsToWatch: "id" },
  );
