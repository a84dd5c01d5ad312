import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { sortBy } from "korvessa-vendor/lodash";

const {
  COMMUNITIES,
  MEETINGS_TIME_SLOT_SETS,
  NOTES,
  ORGANIZATIONS,
  ORGANIZATIONS_PROFILES,
  PEOPLE_PROFILES,
  RESOURCES_LOCATIONS,
} = COLLECTIONS_NAMES;

type Meeting = RecordIn<"meetings">;
type Membership = RecordIn<"meetings-memberships">;

/** Those without a place keep theirs. */
const byPosition = (one: Membership, other: Membership): number =>
  Number(one.position) - Number(other.position) || 0;

function organizationProfilesOf({
  communityId,
  isChildTradeShow,
  organizationIds = [],
}: Meeting): RecordIn<typeof ORGANIZATIONS_PROFILES>[] {
  if (isChildTradeShow || organizationIds.length === 0) return [];
  return getCollection(ORGANIZATIONS)
    .find({ _id: { $in: organizationIds } })
    .fetch()
    .flatMap((organization) => organization.profileFor(communityId) ?? []);
}

/**
 * What a page about a meeting shows beside it. Its people come as they were entered, if the community or the meeting
 * wants that, else by last name, and their memberships in the same order; for somebody whose profile is not here the
 * list has an empty place.
 */
export function findRelated(meeting: Meeting) {
  const { _id: meetingId, communityId, locationId } = meeting;
  const community = communityId ? getCollection(COMMUNITIES).findOne(communityId) : undefined;
  const isAsEntered = community?.displaySpeakersInOrderEntered || meeting.displaySpeakersOrderEntered;
  const people = meeting.memberships().map((membership) => ({
    membership,
    profile: getCollection(PEOPLE_PROFILES).findOne({ personId: membership.personId, communityId }),
  }));
  const inOrder = isAsEntered
    ? people.toSorted((one, other) => byPosition(one.membership, other.membership))
    : sortBy(people, ({ profile }) => profile?.lastName);
  const timeSlotSets = getCollection(MEETINGS_TIME_SLOT_SETS);
  return {
    location: locationId ? getCollection(RESOURCES_LOCATIONS).findOne(locationId) : undefined,
    memberships: inOrder.map(({ membership }) => membership),
    note: getCollection(NOTES).findOne({ meetingId }),
    tradeShowTimeSlotSet: timeSlotSets.findOne({ meetingId, isTalkNow: { $exists: false } }),
    talkNowTimeSlotSet: timeSlotSets.findOne({ meetingId, isTalkNow: true }),
    profiles: inOrder.map(({ profile }) => profile),
    organizationProfiles: organizationProfilesOf(meeting),
  };
}
