import type Meeting from "korvessa-collections/models/meetings/meeting";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const { CANCELED, DECLINED } = ROLES_KEYS;

/** Whether nobody is left to meet in a private meeting. */
export const isLonely = (meeting: Meeting): boolean =>
  meeting.getMemberships({ withoutRoleKeys: [CANCELED, DECLINED], count: true }) <= 1;

/** Calls off those of the meetings to come, all of them private, in which nobody is left to meet. */
export function callOffLonely(meetingsIds: readonly string[]): void {
  const planned = { isPrivate: true, canceledAt: null, removedAt: null };
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).find({ _id: { $in: meetingsIds }, ...planned });
  for (const meeting of meetings.fetch()) if (!meeting.hasEnded(0) && isLonely(meeting)) meeting.cancel();
}
