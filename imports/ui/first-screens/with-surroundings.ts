import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps & Readonly<{ personId?: string | null | undefined }>;

/** What stands beside the sessions of an agenda. */
export type Surroundings = Readonly<{
  /** The rooms' names by their ids. */
  rooms: ReadonlyMap<string, string>;
  /** The member's own places, by the ids of the sessions. */
  memberships: ReadonlyMap<string, RecordIn<"meetings-memberships">>;
}>;

const { MEETINGS, MEETINGS_MEMBERSHIPS, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

/** Brings the rooms and the member's places, and the tracks that the sessions themselves show. */
export const withSurroundings = composeWithTracker(
  ({ communityId, personId }: Needed, onData: OnData<Surroundings>) => {
    if (!communityId) return;
    subscribe("profiles/attributes#byCollectionName(withLabelSetsLabels)", {
      communityId,
      collectionName: MEETINGS,
    });
    subscribe("resources/locations#byCurrentCommunity", { communityId });
    if (personId) subscribe("meetings/memberships#byPeopleIds", { communityId, peopleIds: [personId] });
    const own = getCollection(MEETINGS_MEMBERSHIPS).find({ communityId, personId: personId ?? "" });
    onData(null, {
      rooms: new Map(
        getCollection(RESOURCES_LOCATIONS)
          .find({ communityId })
          .map(({ _id, name }) => [_id, name]),
      ),
      memberships: new Map(own.map((membership) => [membership.meetingId ?? "", membership])),
    });
  },
  { propsToWatch: ["communityId", "personId"] },
);
