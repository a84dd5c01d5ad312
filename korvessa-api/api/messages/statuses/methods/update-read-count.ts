import { lowerUnreadCount } from "korvessa-api/api/notifications/methods/unread";
import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import loggingEnabled from "korvessa-api/utils/methods/logging-enabled";
import { participant } from "korvessa-api/utils/methods/participant";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { markOf, messageSchema } from "korvessa-api/api/messages/statuses/methods/mark";
import { notifyOfRest } from "korvessa-collections/collections/messages/messages/notify";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = schema({
  /** When the last line of the others was written that the page has. Pages from before it was asked for do not say it. */
  readUntil: { type: Date, optional: true },
}).extend(messageSchema);

/** Who reads an answer has the whole conversation before them. Visitors may read, and leave no mark. */
const countRead = step((call, { messageId, readUntil }) => {
  if (!call.personId || typeof messageId !== "string") return;
  const mark = markOf(call, messageId);
  const message = collectionHere(COLLECTIONS_NAMES.MESSAGES).findOne(
    { _id: messageId, communityId: mark.communityId },
    { fields: { postId: 1 } },
  );
  if (!message) return;
  const until = readUntil instanceof Date ? readUntil : undefined;
  const postId = message.postId ?? messageId;
  const statuses = collectionHere(COLLECTIONS_NAMES.MESSAGES_STATUSES);
  statuses.updateReadCount(mark, until);
  if (message.postId) statuses.updateReadCount({ ...mark, messageId: postId }, until);
  if (call.isSimulation) return;
  clearBell(participant(call), postId, until);
  if (until) notifyOfRest(postId, participant(call));
});

/** Who has a conversation before them need not be told at the bell what was said in it. */
function clearBell(member: ReturnType<typeof participant>, postId: string, until?: Date): void {
  const { personId: recipientPersonId, communityId } = member;
  const notifications = getCollection(COLLECTIONS_NAMES.NOTIFICATIONS);
  const later = until
    ? getCollection(COLLECTIONS_NAMES.MESSAGES).find({ postId, communityId, createdAt: { $gt: until } })
    : undefined;
  const told = notifications.find({
    recipientPersonId,
    communityId,
    read: { $ne: true },
    "messageData.messageId": { $nin: later?.map(({ _id }) => _id) ?? [] },
    $or: [{ "messageData.messageId": postId }, { "messageData.parentMessageId": postId }],
  });
  const ids = told.map(({ _id }) => _id);
  if (ids.length === 0) return;
  atomic(() => {
    lowerUnreadCount(member, ids.length);
    notifications.update({ _id: { $in: ids } }, { $set: { read: true } }, { multi: true, pushToRedis: true });
  });
}

/** Notes that a message has been read. */
const updateReadCount = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "messages/statuses#updateReadCount",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: { loggedInOnly: false },
  mixins: [countRead, scoped, loggingEnabled],
});

export default updateReadCount;
