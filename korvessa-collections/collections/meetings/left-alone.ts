import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const { CANCELED, DECLINED } = ROLES_KEYS;

/** Calls off those of the meetings to come, all of them private, in which nobody is left to meet. */
export function callOffLonely(meetingsIds: readonly string[]): void {
  const toCome = { isPrivate: true, canceledAt: null, removedAt: null, _endsAt: { $gt: new Date() } };
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).find({ _id: { $in: meetingsIds }, ...toCome });
  for (const meeting of meetings.fetch()) {
    if (meeting.getMemberships({ withoutRoleKeys: [CANCELED, DECLINED], count: true }) <= 1) meeting.cancel();
  }
}
