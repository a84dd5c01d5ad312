import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps &
  Readonly<{
    personId?: string | null | undefined;
    meetings?: readonly Readonly<{ _id: string }>[] | undefined;
  }>;

/** What stands beside the sessions of an agenda. */
export type Surroundings = Readonly<{
  /** The rooms' names by their ids. */
  rooms: ReadonlyMap<string, string>;
  /** The member's own places, by the ids of the sessions. */
  memberships: ReadonlyMap<string, RecordIn<"meetings-memberships">>;
}>;

const { MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

/** Subscribes to the member's own places in these sessions, and to who speaks there. */
function followPeople({ communityId, personId, meetings = [] }: Needed): void {
  const rolesIds = getCollection(MEETINGS_ROLES)
    .find({ communityId, key: ROLES_KEYS.SPEAKER })
    .map(({ _id }) => _id);
  const meetingIds = meetings.map(({ _id }) => _id);
  if (!personId || meetingIds.length === 0 || rolesIds.length === 0) return;
  subscribe("meetings/memberships#byAgenda", { communityId, personId, rolesIds, meetingIds });
  const peopleIds = getCollection(MEETINGS_MEMBERSHIPS)
    .find({ communityId, meetingId: { $in: meetingIds }, rolesIds: { $in: rolesIds } })
    .fetch()
    .flatMap((speaker) => speaker.personId ?? [])
    .toSorted();
  if (peopleIds.length > 0) subscribe("people/profiles#byPeopleIds", { communityId, peopleIds });
}

/** Brings the rooms and the member's places, and the tracks and speakers that the sessions themselves show. */
export const withSurroundings = composeWithTracker(
  (props: Needed, onData: OnData<Surroundings>) => {
    const { communityId, personId } = props;
    if (!communityId) return;
    subscribe("profiles/attributes#byCollectionName(withLabelSetsLabels)", {
      communityId,
      collectionName: MEETINGS,
    });
    subscribe("resources/locations#byCurrentCommunity", { communityId });
    followPeople(props);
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
  { propsToWatch: ["communityId", "personId", "meetings"] },
);
