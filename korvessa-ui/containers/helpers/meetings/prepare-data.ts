import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { findInOrder } from "korvessa-ui/containers/helpers/search-results";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { ATTRIBUTE_TYPE_LABELS } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { groupBy } from "korvessa-vendor/lodash";

type Meeting = RecordIn<"meetings">;
type Membership = RecordIn<"meetings-memberships">;
type Profile = RecordIn<"people-profiles">;
type Label = RecordIn<"labels">;

/** Somebody whom a meeting's card names. */
const toSpeaker = (profile: Profile, membership: Membership) => ({
  _id: profile._id,
  personId: profile.personId,
  firstName: profile.firstName,
  lastName: profile.lastName,
  credentials: profile.credentials,
  formattedFullName: profile.getFullName(),
  photoUrl: profile.photoUrl(),
  profile,
  /** How they take part in the meeting. */
  membership,
});

export type Speaker = ReturnType<typeof toSpeaker>;

/** What a meeting's card shows beside the meeting's own fields. */
export type Prepared = Readonly<{
  /** Those who do more than listen; of a private meeting all who take part. */
  speakers: readonly Speaker[];
  /** The labels whose colours mark the meeting. */
  tracks: readonly Label[];
}>;

/** The roles that a card shows. */
const speakingRolesIds = (communityId: string): ReadonlySet<string> =>
  new Set(
    getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES)
      .findBy("community", { communityId, excludeKeys: [ROLES_KEYS.ATTENDEE], hideOnDetails: false })
      .fetch()
      .flatMap(({ _id, hideOnCards }) => (hideOnCards ? [] : _id)),
  );

function findTracks(communityId: string): readonly Label[] {
  const labelSetsIds = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
    .find({
      communityId,
      collectionName: COLLECTIONS_NAMES.MEETINGS,
      type: ATTRIBUTE_TYPE_LABELS,
      isColorCoding: true,
    })
    .map(({ labelSetId }) => labelSetId);
  if (labelSetsIds.length === 0) return [];
  return getCollection(COLLECTIONS_NAMES.LABELS)
    .find({ labelSetId: { $in: labelSetsIds } }, { sort: { position: 1 } })
    .fetch();
}

/** Reads for all meetings together what their cards show. They are records of their own, so that cards see a change. */
function prepare(listed: readonly Meeting[], communityId: string): (Meeting & Prepared)[] {
  const ids = listed.map(({ _id }) => _id);
  const meetings = findInOrder(ids, [COLLECTIONS_NAMES.MEETINGS, COLLECTIONS_NAMES.MEETINGS_SEARCH]);
  const speaking = speakingRolesIds(communityId);
  const tracks = findTracks(communityId);
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
    .find({ communityId, meetingId: { $in: ids } })
    .fetch();
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
    .find({ communityId, personId: { $in: memberships.map(({ personId }) => personId) } })
    .fetch();
  const byMeeting = groupBy(memberships, "meetingId");
  const byPerson = new Map(profiles.map((profile) => [profile.personId, profile]));

  return meetings.map((meeting) => {
    const shown = (byMeeting[meeting._id] ?? []).filter(
      ({ rolesIds = [] }) => meeting.isPrivate || rolesIds.some((id) => speaking.has(id)),
    );
    return Object.assign(meeting, {
      speakers: shown.flatMap((membership) => {
        const profile = byPerson.get(membership.personId ?? "");
        return profile ? toSpeaker(profile, membership) : [];
      }),
      tracks: tracks.filter(({ _id }) => meeting.labelsIds?.includes(_id)),
    });
  });
}

type Listed = Readonly<{ meetings?: readonly Meeting[] | undefined }>;

/** Adds to the meetings of a list what their cards show, as far as the browser has it. */
export const prepareData = composeWhileDrawn(
  ({ meetings = [] }: Listed, onData: OnData<Readonly<{ meetings: (Meeting & Prepared)[] }>>) => {
    const communityId = meetings[0]?.communityId;
    onData(null, { meetings: communityId ? prepare(meetings, communityId) : [] });
  },
  { propsToWatch: ["meetings"] },
  { composerName: "prepareMeetings" },
);

export default prepareData;
