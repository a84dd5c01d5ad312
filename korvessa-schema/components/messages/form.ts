/*
 * Narrows the message schema to its form's fields; a private message still needs recipients.
 */
import messageSchema from "korvessa-schema/models/messages/message";

const messageForm = messageSchema.pick(
  "body",
  "forumId",
  "isPinned",
  "isPrivate",
  "recipientsIds",
  "subject",
);

export default messageForm;
