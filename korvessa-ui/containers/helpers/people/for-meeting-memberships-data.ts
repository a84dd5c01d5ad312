/*
 * Gathers the person ids of several memberships, subscribes to these people and passes them on
 * together once loading is over. Unlike a lookup for each membership, the result is one plain list
 * that doesn't say which person belongs to which membership.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = Readonly<{
  memberships?: readonly (Readonly<{ personId?: string | undefined }> | undefined)[] | undefined;
  accountId?: string | null | undefined;
}>;

type Added = Readonly<{ people: RecordIn<"people">[] }>;

/** Brings who takes part in meetings by these memberships. */
const forMeetingMembershipsData = () =>
  composeWithTracker(
    ({ memberships = [], accountId }: Needed, onData: OnData<Added>) => {
      // An empty array vanishes in flatMap, so memberships that are missing or name nobody drop
      // out: "a", undefined and "b" become two ids.
      const ids = memberships.flatMap((membership) => membership?.personId ?? []);
      if (ids.length === 0) return onData(null, { people: [] });
      if (subscribe("people/people#byIds", { ids, accountId }).isLoading()) return;
      // Somebody named by two memberships comes once, and the order is not that of the
      // memberships.
      const people = getCollection(COLLECTIONS_NAMES.PEOPLE).find({ _id: { $in: ids } });
      onData(null, { people: people.fetch() });
    },
    { propsToWatch: "memberships" },
  );

export default forMeetingMembershipsData;
