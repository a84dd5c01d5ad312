import { getCollection } from "korvessa-platform/collection/registry";
import createSystemCampaign from "korvessa-collections/collections/communication/create-system-campaign";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const { CANCELED, DECLINED } = ROLES_KEYS;

/** Calls off those of the meetings to come, all of them private, in which nobody is left to meet. */
export function callOffLonely(meetingsIds: readonly string[]): void {
  const toCome = { isPrivate: true, canceledAt: null, removedAt: null, _endsAt: { $gt: new Date() } };
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).find({ _id: { $in: meetingsIds }, ...toCome });
  for (const meeting of meetings.fetch()) {
    if (meeting.getMemberships({ withoutRoleKeys: [CANCELED, DECLINED], count: true }) > 1) continue;
    meeting.cancel();
    // Whoever has asked for a meeting usually knows that it is called off.
    const requestors = meeting.getRequestorPeople({ userId: 1 });
    if (requestors.length === 0) continue;
    const { _id: meetingId, communityId, name } = meeting;
    createSystemCampaign({
      communityId,
      systemCampaignName: SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CANCELED_NOTIFICATION,
      audienceList: requestors.map(({ userId }) => userId),
      notificationData: { meetingId, type: TYPES.MEETING_PRIVATE_CANCELED, name, isPrivate: true },
    });
  }
}
