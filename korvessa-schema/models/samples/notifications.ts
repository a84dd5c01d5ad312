/*
 * Provides one example notification, about a private message, with its schema and the update that
 * marks it as read.
 */
import notificationSchema from "korvessa-schema/models/notifications/notification";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, OTHER_ID, sample, type Samples, STAMPS } from "./sample";

/**
 * The recipient is ID and the sender OTHER_ID, so the two people differ. The type
 * "message-private" goes together with isPrivate in messageData.
 */
export const notificationsSamples: Samples = {
  [COLLECTIONS_NAMES.NOTIFICATIONS]: sample(
    notificationSchema,
    {
      read: false,
      type: "message-private",
      recipientPersonId: ID,
      navigationUrl: "/messages",
      messageData: {
        sendingPersonId: OTHER_ID,
        sendingPersonName: "Bob Ray",
        forumId: ID,
        isPrivate: true,
        messageId: ID,
        messageContent: "<p>At one?</p>",
      },
      communityId: ID,
      ...STAMPS,
    },
    { $set: { read: true } },
  ),
};
