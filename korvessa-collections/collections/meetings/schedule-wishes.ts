import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { othersTurn } from "korvessa-platform/turns";
import { type Appointment, findAppointments } from "korvessa-collections/collections/meetings/appointments";
import type Community from "korvessa-collections/models/communities/community";
import type TimeSlot from "korvessa-collections/models/meetings/time-slot";
import type WantToMeet from "korvessa-collections/models/meetings/want-to-meet";
import type Profile from "korvessa-collections/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { WANT_TO_MEET_TYPE } from "korvessa-utilities/constants/want-to-meet";
import { orderBy, sortBy, without } from "korvessa-vendor/lodash";

const {
  MEETINGS,
  MEETINGS_MEMBERSHIPS,
  MEETINGS_ROLES,
  MEETINGS_TIME_SLOT_SETS,
  ORGANIZATIONS_MEMBERSHIPS,
  PEOPLE_PROFILES,
  RESOURCES_LOCATIONS,
  WANT_TO_MEET,
} = COLLECTIONS_NAMES;

/** How many wishes have come true, and how many are left. */
export type Outcome = Readonly<{ arranged: number; left: number }>;

type Party = Readonly<{ profile: Profile; appointments: readonly Appointment[] }>;

type Event = Readonly<{
  community: Community;
  /** The times for private meetings, first those that come first. */
  slots: readonly TimeSlot[];
  /** Whether members meet at a place that has to be free. */
  hasPlaces: boolean;
}>;

const openWishes = (communityId: string) =>
  getCollection(WANT_TO_MEET).find({ communityId, removedAt: null, meetingId: null });

/**
 * Arranges private meetings for those who would like to meet somebody: at the first time at which both are free, and a
 * place. Both are asked, and can decline. Who has met already, or was to, is left to arrange more by themselves.
 */
export async function scheduleWishes(community: Community): Promise<Outcome> {
  const event = describe(community);
  let arranged = 0;
  for (const { _id } of inOrder(openWishes(community._id).fetch())) {
    if (atomic(() => fulfill(_id, event), { mayRepeat: true })) arranged++;
    await othersTurn();
  }
  return { arranged, left: openWishes(community._id).count() };
}

function describe(community: Community): Event {
  const { _id: communityId, disallowPrivateMeetingReservableLocations: isWithoutPlaces } = community;
  // Those of a meeting are for the calls to its booths.
  const sets = getCollection(MEETINGS_TIME_SLOT_SETS).find({
    communityId,
    meetingId: null,
    isTalkNow: { $ne: true },
  });
  const slots = sets.fetch().flatMap((set) => set.timeSlots(community));
  const places = getCollection(RESOURCES_LOCATIONS).find({
    communityId,
    isReservable: true,
    removedAt: null,
  });
  return {
    community,
    slots: orderBy(slots, [({ startsAtInTimeZone }) => +startsAtInTimeZone, "duration"], ["asc", "desc"]),
    hasPlaces: !isWithoutPlaces && places.count() > 0,
  };
}

/** Everybody's first wish comes before anybody's second, and before others of its place what both wish for. */
function inOrder(wishes: readonly WantToMeet[]): readonly WantToMeet[] {
  const wanted = new Set(wishes.map(({ requesterId, requesteeId }) => `${requesterId} ${requesteeId}`));
  const places = new Map<string, number>();
  const ranked = sortBy(wishes, "order").map((wish) => {
    const { requesterId, requesteeId } = wish;
    const place = places.get(requesterId) ?? 0;
    places.set(requesterId, place + 1);
    return { wish, place, isOneSided: !wanted.has(`${requesteeId} ${requesterId}`) };
  });
  return sortBy(ranked, ["place", "isOneSided", "wish.createdAt"]).map(({ wish }) => wish);
}

function fulfill(wishId: string, event: Event): boolean {
  const wishes = getCollection(WANT_TO_MEET);
  const wish = wishes.findOne({ _id: wishId, removedAt: null, meetingId: null });
  const requester = wish && findParty(wish.requesterId, event);
  if (!wish || !requester) return false;
  const others = requesteesOf(wish).flatMap((personId) => findParty(personId, event) ?? []);
  if (others.some((other) => hasMet(requester, other))) return false;
  // Of a booth's staff those come first who have the least to do.
  const inTurn = sortBy(others, ({ appointments }) => appointments.length);
  for (const slot of event.slots)
    for (const other of inTurn) {
      const meetingId = book([requester, other], slot, event);
      if (!meetingId) continue;
      const { communityId, requesterId, requesteeId } = wish;
      const theirs = { requesterId: other.profile.personId, requesteeId: requesterId };
      const $or = [{ requesterId, requesteeId }, theirs];
      wishes.update({ communityId, removedAt: null, $or }, { $set: { meetingId } }, { multi: true });
      return true;
    }
  return false;
}

/** The person themselves, or the staff of an organisation. */
const requesteesOf = ({
  communityId,
  requesterId,
  requesteeId,
  requesteeType,
}: WantToMeet): readonly string[] =>
  without(
    requesteeType === WANT_TO_MEET_TYPE.ORGANIZATION
      ? getCollection(ORGANIZATIONS_MEMBERSHIPS).getPresentIds({ organizationId: requesteeId, communityId })
      : [requesteeId],
    requesterId,
  );

/** Nothing for who takes no part, or has as many private meetings as one of their labels allows. */
function findParty(personId: string, { community: { _id: communityId } }: Event): Party | undefined {
  const profile = getCollection(PEOPLE_PROFILES).findOne({ personId, communityId, removedAt: null });
  if (!profile) return undefined;
  const appointments = findAppointments(personId, communityId);
  const inPrivate = appointments.filter(({ isPrivate }) => isPrivate).length;
  const isFullyBooked = profile.cannotRequestPrivateMeeting() || inPrivate >= profile.mostPrivateMeetings();
  return isFullyBooked ? undefined : { profile, appointments };
}

/** Whether there is or was a private meeting of the two, whatever they have answered. Calls don't count. */
function hasMet(one: Party, other: Party): boolean {
  const memberships = getCollection(MEETINGS_MEMBERSHIPS);
  const meetingsOf = ({ profile: { personId, communityId } }: Party, among: object = {}): unknown[] =>
    memberships
      .find({ personId, communityId, ...among }, { fields: { meetingId: 1 } })
      .map((each) => each.meetingId);
  const common = meetingsOf(other, { meetingId: { $in: meetingsOf(one) } });
  const together = { _id: { $in: common }, isPrivate: true, isTalkNow: { $ne: true }, removedAt: null };
  return getCollection(MEETINGS).find(together).count() > 0;
}

/** Answers the new meeting's id; nothing when somebody has no time then, or there is no place for it. */
function book(
  parties: readonly Party[],
  slot: TimeSlot,
  { community, hasPlaces }: Event,
): string | undefined {
  const [startsAt, endsAt] = [slot.startsAtInTimeZone.toDate(), slot.endsAtInTimeZone.toDate()];
  const isBusy = parties.some(({ appointments }) =>
    appointments.some((other) => other.startsAt < endsAt && other._endsAt > startsAt),
  );
  const place = !isBusy && hasPlaces ? findPlace(parties, slot, community) : undefined;
  if (isBusy || (hasPlaces && !place)) return undefined;
  const { _id: communityId } = community;
  const rolesIds = getCollection(MEETINGS_ROLES).findRolesIdsByKey([communityId], ROLES_KEYS.UNRESPONDED);
  const isByVideo = community.isSomeFeatureEnabled(COMMUNITY_FEATURES.MEETINGS_ZEMLO);
  return getCollection(MEETINGS).insert({
    communityId,
    isPrivate: true,
    name: parties.map(({ profile }) => profile.getFullName()).join(" and "),
    startsAt,
    duration: slot.duration,
    _peopleRoles: Object.fromEntries(parties.map(({ profile }) => [profile.personId, { rolesIds }])),
    ...(place && { _locationIdOrName: place }),
    ...(isByVideo && { enabledForZEMLO: true, _updatingZemloData: true }),
  });
}

/** A free place; that of an organisation for which one of them works comes first. */
function findPlace(
  parties: readonly Party[],
  slot: TimeSlot,
  { _id: communityId }: Community,
): string | undefined {
  const free = getCollection(RESOURCES_LOCATIONS).findBy("search", {
    communityId,
    isReservable: true,
    capacity: parties.length,
    timeSlotSetId: slot.timeSlotSetId,
    // One meeting may begin when another ends.
    startsAt: slot.startsAtInTimeZone.clone().add(1, "ms").toDate(),
    endsAt: slot.endsAtInTimeZone.clone().subtract(1, "ms").toDate(),
    organizationsIdsRequired: true,
    organizationsIds: parties.flatMap(({ profile }) => profile.staffOrganizationId ?? []),
  });
  const places = free.fetch();
  return (places.find(({ organizationsIds = [] }) => organizationsIds.length > 0) ?? places[0])?._id;
}
