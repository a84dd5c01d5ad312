/*
 * Typing is noted on the caller's own mark for the message being answered, in the same record that
 * holds their reads and likes.
 */
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { markOf, type MessageArgument, messageSchema } from "korvessa-api/api/messages/statuses/methods/mark";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * The client sends no time; the argument carries just the message id and scope, and the collection
 * records the moment.
 */
const noteTyping = step((call, { messageId }) =>
  collectionHere(COLLECTIONS_NAMES.MESSAGES_STATUSES).updateLastTypedAt(markOf(call, messageId)),
);

/** Tells the others that the caller is writing an answer. */
const updateLastTypedAt = new ValidatedMethod<MessageArgument, void>({
  name: "messages/statuses#updateLastTypedAt",
  schema: messageSchema,
  isCleaned: true,
  authorizable: forMembers,
  mixins: [noteTyping, scoped],
});

export default updateLastTypedAt;
