/*
 * Counts a message as read for the caller, and with a reply also the post it belongs to. The work
 * is done by the countRead step among the mixins, which takes its mark from markOf and hands it to
 * the statuses collection.
 */
import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import loggingEnabled from "korvessa-api/utils/methods/logging-enabled";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { markOf, type MessageArgument, messageSchema } from "imports/api/messages/statuses/methods/mark";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Who reads an answer has the whole conversation before him. Visitors may read, and leave no mark. */
const countRead = step((call, { messageId }) => {
  if (!call.personId || typeof messageId !== "string") return;
  const mark = markOf(call, messageId);
  // Searching within the mark's community means that an id from elsewhere finds nothing and leaves
  // no count.
  const message = collectionHere(COLLECTIONS_NAMES.MESSAGES).findOne(
    { _id: messageId, communityId: mark.communityId },
    { fields: { postId: 1 } },
  );
  if (!message) return;
  const statuses = collectionHere(COLLECTIONS_NAMES.MESSAGES_STATUSES);
  statuses.updateReadCount(mark);
  // Reading reply R to post P counts both R and P; a message without a postId counts once.
  if (message.postId) statuses.updateReadCount({ ...mark, messageId: message.postId });
});

/** Notes that a message has been read. */
const updateReadCount = new ValidatedMethod<MessageArgument, void>({
  name: "messages/statuses#updateReadCount",
  schema: messageSchema,
  isCleaned: true,
  authorizable: { loggedInOnly: false },
  mixins: [countRead, scoped, loggingEnabled],
});

export default updateReadCount;
