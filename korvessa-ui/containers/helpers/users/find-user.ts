import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Wanted = Readonly<{ id: string | null | undefined; accountId: string | null | undefined }>;

/** Asks the server for a user, and hands them on when the answer is there. */
export function findUser(wanted: Wanted, found: (user: RecordIn<"users"> | undefined) => void): void {
  if (subscribe("users/users#byId", wanted).isLoading()) return;
  found(wanted.id ? getCollection(COLLECTIONS_NAMES.USERS).findOne(wanted.id) : undefined);
}
