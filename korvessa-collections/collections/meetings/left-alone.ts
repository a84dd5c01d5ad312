import { findAppointments } from "korvessa-collections/collections/meetings/appointments";
import { refuse } from "korvessa-collections/collections/meetings/rules/meeting-change";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const { CANCELED, DECLINED, REQUESTOR } = ROLES_KEYS;

/** Whether nobody is left to meet in a private meeting. */
export const isLonely = (meeting: Meeting): boolean =>
  meeting.getMemberships({ withoutRoleKeys: [CANCELED, DECLINED], count: true }) <= 1;

/** Calls off those of the meetings to come, all of them private, in which nobody is left to meet. */
export function callOffLonely(meetingsIds: readonly string[]): void {
  const planned = { isPrivate: true, canceledAt: null, removedAt: null };
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).find({ _id: { $in: meetingsIds }, ...planned });
  for (const meeting of meetings.fetch()) if (!meeting.hasEnded(0) && isLonely(meeting)) meeting.cancel();
}

/** Whether a private meeting that is off is so only since nobody was left to meet: no member had asked for it. */
export const isOffWhileLonely = (meeting: Meeting): boolean =>
  meeting.getMemberships({ withRoleKeys: [REQUESTOR, CANCELED], count: true }) === 0 &&
  !meeting.hasEnded(0) &&
  isLonely(meeting);

/** Has it take place once there is somebody to meet again, while they have time and its place is free. */
export function bringBack(meeting: Meeting): void {
  const { _id, communityId, startsAt } = meeting;
  const endsAt = meeting.endsAt();
  if (!meeting.canceledAt || !startsAt || !endsAt) return;
  if (isLonely(meeting)) refuse("This meeting has been canceled.");
  const appointments = meeting
    .getMemberships({ withoutRoleKeys: [CANCELED, DECLINED] })
    .flatMap(({ personId }) => (personId ? findAppointments(personId, communityId) : []));
  if (appointments.some((other) => other.isPrivate && other.startsAt < endsAt && other._endsAt > startsAt))
    refuse("Somebody has another meeting then.");
  getCollection(COLLECTIONS_NAMES.MEETINGS).update({ _id, communityId }, { $unset: { canceledAt: "" } });
}
