import createSystemCampaign from "korvessa-collections/collections/communication/create-system-campaign";
import { removeNotifications, takeBack } from "korvessa-collections/collections/communication/take-back";
import { isUncertain } from "korvessa-collections/collections/meetings/video/video-service";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import {
  SYSTEM_CAMPAIGNS,
  type SystemCampaignName,
} from "korvessa-utilities/constants/communication/system-campaigns";
import { type NotificationType, TYPES } from "korvessa-utilities/constants/notifications";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

function tell(
  audienceList: readonly string[],
  systemCampaignName: SystemCampaignName,
  type: NotificationType,
  { _id: membershipId, communityId, meetingId }: Membership,
  authorId?: string,
): void {
  const notificationData = { meetingId, membershipId, type };
  createSystemCampaign({
    communityId,
    systemCampaignName,
    audienceList,
    authorId,
    userData: null,
    notificationData,
  });
}

/** Those who have asked for a private meeting hear how the others answer. */
export function createMembershipChangedCampaign(membership: Membership, meeting: Meeting): void {
  if (!meeting.isPrivate) return;
  const requestors = meeting.getRequestorPeople({ userId: 1 });
  const audience = requestors.filter(({ _id }) => _id !== membership.personId).map(({ userId }) => userId);
  if (audience.length === 0) return;
  const name = SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_MEMBERSHIP_CHANGED_NOTIFICATION;
  tell(audience, name, TYPES.MEETING_PRIVATE_MEMBERSHIP_CHANGE, membership, membership.personId);
}

/**
 * Who is asked to a private meeting hears of it, and by whom, unless an administrator has arranged it. To one that is
 * held by video they are asked once it can be, and to one that was called off when it takes place after all.
 */
export function createNotificationCampaign(membership: Membership, meeting: Meeting): void {
  if (!meeting.isPrivate || meeting.canceledAt || isUncertain(meeting)) return;
  if (!membership.includesUnrespondedRole()) return;
  const userId = membership.getPerson({ fields: { userId: 1 } })?.userId;
  if (!userId) return;
  const name = meeting.hasMembershipsRequestor()
    ? SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_NOTIFICATION
    : SYSTEM_CAMPAIGNS.SEND_ANONYMOUS_PRIVATE_MEETING_NOTIFICATION;
  tell([userId], name, TYPES.MEETING_PRIVATE, membership);
}

/** Whoever is no longer in a private meeting can't open it: of all that they were told only that it is off stays. */
export function forgetTold(
  meetingId: string,
  people: readonly Readonly<{ personId?: string | undefined; communityId: string }>[],
): void {
  const notifications = getCollection(COLLECTIONS_NAMES.NOTIFICATIONS);
  const told = people.flatMap(({ personId: recipientPersonId, communityId }) =>
    notifications
      .find({ recipientPersonId, communityId, meetingId, type: { $ne: TYPES.MEETING_PRIVATE_CANCELED } })
      .fetch(),
  );
  if (told.length > 0) removeNotifications(told);
}

/**
 * Whoever has heard that a private meeting is off for them, and is in it again, is no longer told so. They, and those who
 * had refused, hear that they are expected, if nobody asks them anew.
 */
export function tellReturned(membership: Membership, meeting: Meeting): void {
  const userId = meeting.isPrivate && membership.getPerson({ fields: { userId: 1 } })?.userId;
  if (!userId) return;
  const told = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS)
    .find({ "notificationData.meetingId": meeting._id, audienceList: userId })
    .fetch();
  // The others may have heard with them that all of it was off.
  for (const { _id, notificationData } of told)
    if (notificationData?.type === TYPES.MEETING_PRIVATE_CANCELED && notificationData.membershipId)
      takeBack(_id);
  const isExpected = membership.includesAttendeeRole() || membership.includesRequestorRole();
  if (told.length === 0 || meeting.canceledAt || meeting.hasEnded(0) || !isExpected) return;
  const name = SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CHANGED_NOTIFICATION;
  tell([userId], name, TYPES.MEETING_PRIVATE_CHANGED, membership);
}

/** Those who are about to hear that they are asked to a private meeting, or expected: they read its time with that. */
export function findAsked(meeting: Meeting): Membership[] {
  const asked = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS)
    .find({
      "notificationData.meetingId": meeting._id,
      "notificationData.type": { $in: [TYPES.MEETING_PRIVATE, TYPES.MEETING_PRIVATE_CHANGED] },
      status: CAMPAIGN_STATUS.QUEUED,
    })
    .map(({ notificationData }) => notificationData?.membershipId);
  return meeting.memberships().filter(({ _id }) => asked.includes(_id));
}
