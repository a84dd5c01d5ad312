/*
 * Loads the profiles of several people with one subscription and passes them on as a list once it
 * has loaded. The view must match them to people by personId, as the list doesn't follow the order
 * of people.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps &
  Readonly<{ people?: readonly (Readonly<{ _id: string }> | null | undefined)[] | undefined }>;

type Added = Readonly<{ profiles: RecordIn<"people-profiles">[] }>;

/** Brings how several people take part in the event. */
const forPeopleData = () =>
  composeWithTracker(
    ({ people = [], communityId }: Needed, onData: OnData<Added>) => {
      // Gaps in the list and people without an id are left out. An empty result is still
      // subscribed to, and then matches no profile.
      const peopleIds = people.flatMap((person) => person?._id ?? []);
      if (subscribe("people/profiles#byPeopleIds", { peopleIds, communityId }).isLoading()) return;
      const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).find({
        personId: { $in: peopleIds },
      });
      onData(null, { profiles: profiles.fetch() });
    },
    { propsToWatch: "people" },
  );

export default forPeopleData;
