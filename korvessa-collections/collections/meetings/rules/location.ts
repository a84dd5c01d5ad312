import { getCollection } from "korvessa-platform/collection/registry";
import {
  type MeetingChange,
  refuse,
  timesAfter,
} from "korvessa-collections/collections/meetings/rules/meeting-change";
import type Location from "korvessa-collections/models/resources/location";
import { joinAndPluralize } from "korvessa-utilities/common/pluralize";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const findGiven = (locationIdOrName: string, communityId: string): Location | undefined =>
  getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).findByIdOrName({ locationIdOrName, communityId });

/** A location that is kept for organisations is for meetings with their staff. */
export function checkReservedLocation({ written, communityId }: MeetingChange): void {
  const { _locationIdOrName, _peopleRoles } = written;
  if (!communityId || !_locationIdOrName || !_peopleRoles) return;
  const { organizationsIds = [] } = findGiven(_locationIdOrName, communityId) ?? {};
  if (organizationsIds.length === 0) return;
  const organizationId = { $in: organizationsIds };
  const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS).find({
    organizationId,
    communityId,
  });
  if (staff.fetch().some(({ personId }) => personId && personId in _peopleRoles)) return;
  const profiles = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES).find({
    organizationId,
    communityId,
  });
  const names = joinAndPluralize(profiles.map(({ name }) => name ?? ""));
  refuse(`This location is reserved for meetings with ${names}.`);
}

/** Of two members who want the same room at the same time, the second one looks for another. */
export function checkFreeLocation(change: MeetingChange): void {
  const { written, fields, stored, communityId } = change;
  const { _locationIdOrName, isPrivate = stored?.isPrivate, canceledAt, removedAt } = written;
  const isRevived = stored?.canceledAt && fields.includes("canceledAt");
  const isPlaced =
    _locationIdOrName || written.locationId || written.startsAt || written.duration || isRevived;
  if (!communityId || !isPrivate || !isPlaced || canceledAt || removedAt) return;

  const locationIdOrName = _locationIdOrName ?? written.locationId ?? stored?.locationId;
  const location = locationIdOrName ? findGiven(locationIdOrName, communityId) : undefined;
  const { startsAt, _endsAt = startsAt } = timesAfter(change);
  if (!location || location.isDoubleBookable || !startsAt || !_endsAt) return;
  const isTaken = location.bookedPeriods?.some(
    (period) =>
      period.meetingId !== stored?._id &&
      period.startsAt < _endsAt &&
      (period._endsAt ?? period.startsAt) > startsAt,
  );
  if (isTaken)
    refuse(`${location.name} is already booked at this time. Please choose another location or time.`);
}
