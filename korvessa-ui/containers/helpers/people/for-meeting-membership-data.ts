/*
 * Follows a meeting membership to its person: it subscribes by personId and passes on the record
 * found in the collection. Loading is not waited for, so person can be undefined at first although
 * the membership names somebody.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = Readonly<{
  membership?: Readonly<{ personId?: string | undefined }> | null | undefined;
  accountId?: string | null | undefined;
}>;

type Added = Readonly<{ person?: RecordIn<"people"> | undefined }>;

/** Brings who takes part in a meeting by this membership. */
const forMeetingMembershipData = () =>
  composeWithTracker(
    ({ membership, accountId }: Needed, onData: OnData<Added>) => {
      const id = membership?.personId;
      // A membership that is missing or names nobody still gets an answer, but one without the
      // person prop, and no subscription is made.
      if (!id) return onData(null, {});
      subscribe("people/people#byId", { id, accountId });
      onData(null, { person: getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(id) });
    },
    { propsToWatch: "membership" },
  );

export default forMeetingMembershipData;
