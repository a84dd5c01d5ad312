import { getCollection } from "korvessa-platform/collection/registry";
import { isLeaving } from "korvessa-collections/collections/meetings/rules/leaving";
import {
  type MeetingChange,
  refuse,
  timesAfter,
} from "korvessa-collections/collections/meetings/rules/meeting-change";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Location from "korvessa-collections/models/resources/location";
import type { BookedPeriod } from "korvessa-schema/models/resources/booked-period";
import { isPeopleRoles } from "korvessa-schema/models/meetings/meeting";
import { joinAndPluralize } from "korvessa-utilities/common/pluralize";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const findGiven = (locationIdOrName: string, communityId: string): Location | undefined =>
  getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).findByIdOrName({ locationIdOrName, communityId });

/** The people after the write: whoever moves a private meeting somewhere else need not name them again. */
function peopleAfter({ written, stored }: MeetingChange): readonly string[] | undefined {
  if (isPeopleRoles(written._peopleRoles)) return Object.keys(written._peopleRoles);
  return stored?.isPrivate ? stored.peopleIds() : undefined;
}

/** A location that is kept for organisations is for meetings with their staff. */
export function checkReservedLocation(change: MeetingChange): void {
  const { _locationIdOrName } = change.written;
  const { communityId } = change;
  const peopleIds = communityId && _locationIdOrName ? peopleAfter(change) : undefined;
  if (!communityId || !_locationIdOrName || !peopleIds) return;
  const { organizationsIds = [] } = findGiven(_locationIdOrName, communityId) ?? {};
  if (organizationsIds.length === 0) return;
  const organizationId = { $in: organizationsIds };
  const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS).find({
    organizationId,
    communityId,
  });
  if (staff.fetch().some(({ personId }) => personId && peopleIds.includes(personId))) return;
  const profiles = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES).find({
    organizationId,
    communityId,
  });
  const names = joinAndPluralize(profiles.map(({ name }) => name ?? ""));
  refuse(`This location is reserved for meetings with ${names}.`);
}

type Booking = Readonly<{
  meetingId: string | undefined;
  startsAt?: Date | undefined;
  _endsAt?: Date | undefined;
}>;

/** For what a room is taken at this time. A place that somebody has typed is nobody's room: whoever likes meets there. */
export function findBookings(
  location: Location,
  { meetingId, startsAt, _endsAt = startsAt }: Booking,
): readonly BookedPeriod[] {
  if (!location.isReservable || location.isDoubleBookable || !startsAt || !_endsAt) return [];
  const { bookedPeriods = [] } = location;
  return bookedPeriods.filter(
    (period) =>
      period.meetingId !== meetingId &&
      !isLeaving(period.meetingId) &&
      period.startsAt < _endsAt &&
      (period._endsAt ?? period.startsAt) > startsAt,
  );
}

function requireFree(location: Location, booking: Booking): void {
  if (findBookings(location, booking).length > 0)
    refuse(`${location.name} is already booked at this time. Please choose another location or time.`);
}

/** Of two members who want the same room at the same time, the second one looks for another. */
export function checkFreeLocation(change: MeetingChange): void {
  const { written, fields, stored, communityId } = change;
  const { _locationIdOrName, isPrivate = stored?.isPrivate, canceledAt, removedAt } = written;
  const isRevived = stored?.canceledAt && fields.includes("canceledAt");
  const isPlaced =
    _locationIdOrName || written.locationId || written.startsAt || written.duration || isRevived;
  if (!communityId || !isPrivate || canceledAt || removedAt) return;
  const isPlaceGiven = fields.includes("_locationIdOrName") || fields.includes("locationId");
  if (!isPlaced && !isPlaceGiven) {
    const people = isPeopleRoles(written._peopleRoles) ? Object.values(written._peopleRoles) : [];
    checkRoomGivenUp(
      stored,
      people.flatMap(({ rolesIds }) => rolesIds),
    );
    return;
  }
  // Who gives the place up needs none to be free.
  const locationIdOrName = isPlaceGiven ? (_locationIdOrName ?? written.locationId) : stored?.locationId;
  const location = locationIdOrName ? findGiven(locationIdOrName, communityId) : undefined;
  if (location) requireFree(location, { ...timesAfter(change), meetingId: stored?._id });
}

/** With no other role than these nobody needs a room. */
const NOT_COMING = { $nin: [ROLES_KEYS.REQUESTOR, ROLES_KEYS.DECLINED, ROLES_KEYS.CANCELED] };

/**
 * A private meeting gives its room up when nobody comes. When somebody does after all, others may have it by then:
 * they cannot accept until the meeting is somewhere else.
 */
export function checkRoomGivenUp(meeting: Meeting | undefined, rolesIds: readonly string[]): void {
  if (!meeting || rolesIds.length === 0) return;
  const { _id: meetingId, communityId, isPrivate, locationId, canceledAt, removedAt } = meeting;
  if (!isPrivate || !locationId || canceledAt || removedAt) return;
  const location = getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).findOne(locationId);
  if (!location || location.getBookedPeriodForMeeting(meetingId)) return;
  const roles = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES);
  const coming = roles.findRolesIdsByKey([communityId], NOT_COMING);
  const { startsAt, _endsAt } = meeting;
  if (rolesIds.some((id) => coming.includes(id))) requireFree(location, { meetingId, startsAt, _endsAt });
}
