import { Id, schema } from "korvessa-platform/schema/schema";

/** What a notification shows of a message, and of the one that it answers. */
export const messageData = schema({
  sendingPersonId: Id,
  sendingPersonName: String,
  sendingPersonPhotoUrl: { type: String, optional: true },
  forumId: Id,
  isPrivate: { type: Boolean, optional: true },
  messageId: Id,
  messageContent: String,
  parentMessageId: { ...Id, optional: true },
  parentMessageContent: { type: String, optional: true },
});
