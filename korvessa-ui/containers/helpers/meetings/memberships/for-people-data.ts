/*
 * Collects the ids of people, from their profiles or from the people themselves, and gives the
 * meeting memberships that the browser holds for them. The subscription is started but not waited
 * for, so a view gets a list at once, which may still lack records.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps &
  Readonly<{
    people?: readonly Readonly<{ _id: string }>[] | undefined;
    profiles?: readonly Readonly<{ personId: string }>[] | undefined;
  }>;

type Added = Readonly<{ memberships: RecordIn<"meetings-memberships">[] }>;

/** Brings in which meetings people take part. */
const forPeopleData = () =>
  composeWithTracker(
    ({ communityId, people = [], profiles }: Needed, onData: OnData<Added>) => {
      // Profiles go before people, even when their list is empty: `profiles` of length 0 gives no
      // ids, whatever `people` holds. Only when `profiles` is null or undefined are the people
      // read.
      const peopleIds = profiles?.map(({ personId }) => personId) ?? people.map(({ _id }) => _id);
      subscribe("meetings/memberships#byPeopleIds", { peopleIds, communityId });
      // Without ids `$in` matches nothing, so `memberships` is then an empty list and not left
      // out.
      const selector = { personId: { $in: peopleIds } };
      onData(null, {
        memberships: getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).find(selector).fetch(),
      });
    },
    { propsToWatch: ["people", "profiles"] },
  );

export default forPeopleData;
