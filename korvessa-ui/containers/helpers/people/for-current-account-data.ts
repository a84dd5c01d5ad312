/*
 * Adds the person record that belongs to the signed-in user within the given account. It opens no
 * subscription and waits for nothing, so the record must already be in the collection to be found.
 */
import { userId as signedInUserId } from "korvessa-platform/accounts/current-user";
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Needed = Readonly<{ accountId?: string | null | undefined }>;
type Added = Readonly<{ person: RecordIn<"people"> | undefined }>;

/** Adds who is signed in, as the account knows them. Other containers have brought them. */
const forCurrentAccountData = () =>
  composeWhileDrawn(
    ({ accountId }: Needed, onData: OnData<Added>) => {
      const userId = signedInUserId();
      const people = getCollection(COLLECTIONS_NAMES.PEOPLE);
      // Asking for a person is skipped when nobody is signed in, so a selector without a user
      // can't match some other record.
      onData(null, { person: userId ? people.findOne({ userId, accountId }) : undefined });
    },
    { propsToWatch: ["accountId"] },
  );

export default forCurrentAccountData;
