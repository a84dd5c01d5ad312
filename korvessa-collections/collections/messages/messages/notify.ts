import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import createSystemCampaign from "korvessa-collections/collections/communication/create-system-campaign";
import type Message from "korvessa-collections/models/messages/message";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { hasChatForumConfig } from "korvessa-utilities/constants/messages";
import { TYPES } from "korvessa-utilities/constants/notifications";

const {
  SEND_PRIVATE_MESSAGE_NOTIFICATION,
  SEND_PRIVATE_MESSAGE_REPLY_NOTIFICATION,
  SEND_PUBLIC_MESSAGE_REPLY_NOTIFICATION,
} = SYSTEM_CAMPAIGNS;

/** Tells those whom a message is meant for: all in a private conversation, in a public one whom it answers. */
export function notifyReaders(message: Message): void {
  const { _id: messageId, communityId, authorId, parentId, postId, isPrivate, campaignId } = message;
  const forum = message.forum();
  // Whoever takes part in a chat has it before them. A campaign tells its readers itself.
  if (!authorId || campaignId || (forum && hasChatForumConfig(forum))) return;
  const messages = getCollection(COLLECTIONS_NAMES.MESSAGES);
  const answered = messages.find({ _id: { $in: [parentId, postId] }, communityId }).fetch();
  const own = isPrivate ? [message, ...answered] : answered;
  const peopleIds = own.flatMap((each) =>
    [each.authorId ?? [], (isPrivate && each.recipientsIds) || []].flat(),
  );
  const audience = { _id: { $in: peopleIds.filter((id) => id !== authorId) } };
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE)
    .find(audience, { fields: { userId: 1 } })
    .fetch();
  if (people.length === 0) return;
  const privately = parentId ? SEND_PRIVATE_MESSAGE_REPLY_NOTIFICATION : SEND_PRIVATE_MESSAGE_NOTIFICATION;
  const publicType = forum?.meetingId ? TYPES.MESSAGE_MEETING : TYPES.MESSAGE_PUBLIC;
  createSystemCampaign({
    communityId,
    systemCampaignName: isPrivate ? privately : SEND_PUBLIC_MESSAGE_REPLY_NOTIFICATION,
    audienceList: people.map(({ userId }) => userId),
    userData: null,
    notificationData: { messageId, type: isPrivate ? TYPES.MESSAGE_PRIVATE : publicType },
  });
}

/** Notifications repeat what a message says, so they go with it, and count no longer among the new ones. */
export function withdrawNotifications(removed: readonly Document[]): void {
  const notifications = getCollection(COLLECTIONS_NAMES.NOTIFICATIONS);
  const about = { "messageData.messageId": { $in: removed.map(({ _id }) => _id) } };
  const fields = { recipientPersonId: 1, communityId: 1, read: 1 } as const;
  for (const { recipientPersonId: personId, communityId, read } of notifications
    .find(about, { fields })
    .fetch())
    if (!read)
      getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).update(
        { personId, communityId, unreadNotificationsCount: { $gt: 0 } },
        { $inc: { unreadNotificationsCount: -1 } },
        { noHooks: true, communityId },
      );
  notifications.remove(about, { multi: true });
}
