import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Selector } from "korvessa-platform/documents/types";
import type Notification from "korvessa-collections/models/notifications/notification";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const {
  COMMUNICATION_CAMPAIGN_RUN_LOGS,
  COMMUNICATION_CAMPAIGN_RUNS,
  COMMUNICATION_CAMPAIGNS,
  NOTIFICATIONS,
  PEOPLE_PROFILES,
} = COLLECTIONS_NAMES;

/** What was sent to a reader, in each way. */
export const SENT_TEXTS = {
  sentEmailContent: "",
  sentPushNotificationContent: "",
  sentBulletinContent: "",
} as const;

const find = (collection: string, selector: Selector): string[] =>
  getCollection(collection)
    .table.find({ selector, fields: { _id: 1 } })
    .map(({ _id }) => _id);

/**
 * The letters that told of some messages, meetings, answers to these, leads or calls: what their copies say goes. How
 * many went out, and to whom, stays known. Answers the campaigns that told of them.
 */
export function emptyLetters(
  about: "leadId" | "meetingId" | "membershipId" | "messageId" | "talkNowId",
  ids: readonly string[],
): readonly string[] {
  const campaignsIds =
    ids.length > 0 ? find(COMMUNICATION_CAMPAIGNS, { [`notificationData.${about}`]: { $in: ids } }) : [];
  emptyLettersOf(campaignsIds);
  return campaignsIds;
}

function emptyLettersOf(campaignsIds: readonly string[]): void {
  const runsIds =
    campaignsIds.length > 0 ? find(COMMUNICATION_CAMPAIGN_RUNS, { campaignId: { $in: campaignsIds } }) : [];
  if (runsIds.length > 0)
    getCollection(COMMUNICATION_CAMPAIGN_RUN_LOGS).update(
      { campaignRunId: { $in: runsIds } },
      { $unset: SENT_TEXTS },
      { multi: true, noHooks: true },
    );
}

/** What a campaign told of was gone before all its readers had their copies: those who have them keep none. */
export function takeBack(campaignId: string): void {
  atomic(() => {
    emptyLettersOf([campaignId]);
    removeNotifications(getCollection(NOTIFICATIONS).find({ "campaignData.campaignId": campaignId }).fetch());
  });
}

/** Removes notifications, which count no longer among the new ones. */
export function removeNotifications(withdrawn: readonly Notification[]): void {
  for (const { recipientPersonId: personId, communityId, read } of withdrawn)
    if (!read)
      getCollection(PEOPLE_PROFILES).update(
        { personId, communityId, unreadNotificationsCount: { $gt: 0 } },
        { $inc: { unreadNotificationsCount: -1 } },
        { noHooks: true, communityId },
      );
  getCollection(NOTIFICATIONS).remove({ _id: { $in: withdrawn.map(({ _id }) => _id) } }, { multi: true });
}
