import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { Id, schema } from "korvessa-platform/schema/schema";
import { emptyLetters, removeNotifications } from "korvessa-collections/collections/communication/take-back";
import { findReadable } from "korvessa-collections/collections/messages/messages/access";
import createSystemCampaign from "korvessa-collections/collections/communication/create-system-campaign";
import type Message from "korvessa-collections/models/messages/message";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MODALITY, type Modality } from "korvessa-utilities/constants/communication/modality";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { hasChatForumConfig } from "korvessa-utilities/constants/messages";
import { TYPES } from "korvessa-utilities/constants/notifications";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import { uniq } from "korvessa-vendor/lodash";

const { MESSAGES } = COLLECTIONS_NAMES;

const {
  SEND_PRIVATE_MESSAGE_NOTIFICATION,
  SEND_PRIVATE_MESSAGE_REPLY_NOTIFICATION,
  SEND_PUBLIC_MESSAGE_NOTIFICATION,
  SEND_PUBLIC_MESSAGE_REPLY_NOTIFICATION,
} = SYSTEM_CAMPAIGNS;

/**
 * Whom a message is meant for: all others in a private conversation, in a public one whom it answers, and at a booth those
 * who work there.
 */
function findReaders(message: Message): string[] {
  const { _id, communityId, authorId, parentId, postId, isPrivate } = message;
  const organizationId = isPrivate || parentId ? undefined : message.forum()?.organizationId;
  const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS);
  const hosts = organizationId ? staff.getPresentIds({ organizationId, communityId }) : [];
  const ids = isPrivate ? [_id, parentId, postId] : [parentId, postId];
  const related = getCollection(MESSAGES)
    .find({ _id: { $in: ids }, communityId })
    .fetch();
  const people = related.flatMap((each) =>
    [each.authorId ?? [], (isPrivate && each.recipientsIds) || []].flat(),
  );
  return uniq([...people, ...hosts]).filter((id) => id !== authorId);
}

/** So long an answer waits for those who have the conversation before them. They need not be told of it. */
const READING = 10_000;

/** Sees to it that those hear of a message whom it is meant for. */
export function notifyReaders(message: Message): void {
  const { _id: messageId, communityId, authorId, parentId, campaignId } = message;
  const forum = message.forum();
  // Whoever takes part in a chat has it before them. A campaign tells its readers itself.
  if (!authorId || campaignId || (forum && hasChatForumConfig(forum))) return;
  if (!parentId) tell(findReaders(message), message);
  else {
    const params = { messageId, communityId };
    createJob({ type: JOB_TYPES.MESSAGES_TELL_OF_ANSWER, params, options: { delay: READING } });
  }
}

function tell(readersIds: readonly string[], message: Message, modalities?: readonly Modality[]): void {
  const { _id: messageId, communityId, authorId, parentId, isPrivate } = message;
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE)
    .find({ _id: { $in: readersIds } }, { fields: { userId: 1 } })
    .fetch();
  if (people.length === 0) return;
  const privately = parentId ? SEND_PRIVATE_MESSAGE_REPLY_NOTIFICATION : SEND_PRIVATE_MESSAGE_NOTIFICATION;
  const publicly = parentId ? SEND_PUBLIC_MESSAGE_REPLY_NOTIFICATION : SEND_PUBLIC_MESSAGE_NOTIFICATION;
  const publicType = message.forum()?.meetingId ? TYPES.MESSAGE_MEETING : TYPES.MESSAGE_PUBLIC;
  createSystemCampaign({
    communityId,
    systemCampaignName: isPrivate ? privately : publicly,
    audienceList: people.map(({ userId }) => userId),
    authorId,
    modalities,
    userData: null,
    notificationData: { messageId, type: isPrivate ? TYPES.MESSAGE_PRIVATE : publicType },
  });
}

const answerSchema = schema({
  messageId: Id,
  communityId: Id,
  /** Who has read the conversation that begins with the message, without all that was written in it. */
  readerId: { ...Id, optional: true },
});

/** In milliseconds. Many read a message in its mail alone: to them the conversation is unread for good. */
const PAUSE = 60 * 60_000;

/**
 * Several lines in a row are told once: what begins what is unread is news, and then the first line that comes an hour or
 * more after the last news. The lines are those of the conversation in their order, up to the message.
 */
function isNewsIn(
  conversation: Message,
  { _id, createdAt }: Message,
  personId: string,
  lines: readonly Message[],
): boolean {
  let news = conversation.firstUnreadFor(personId);
  if (!news?.createdAt || !createdAt || news.createdAt > createdAt) return news?._id === _id;
  for (const line of lines)
    if (line.authorId !== personId && Number(line.createdAt) - Number(news.createdAt) >= PAUSE) news = line;
  return news._id === _id;
}

/** What was written in a conversation until then. It is read once for all its people, who may have left weeks unread. */
const linesUntil = ({ postId, communityId, createdAt }: Message): readonly Message[] =>
  getCollection(MESSAGES)
    .find(
      { postId, communityId, authorId: { $ne: null }, createdAt: { $lte: createdAt } },
      { sort: { createdAt: 1 }, fields: { authorId: 1, createdAt: 1 } },
    )
    .fetch();

const isInInbox = (message: Message): boolean => Boolean(message.isPrivate && !message.forum()?.meetingId);

type Reader = Readonly<{ personId: string; communityId: string }>;

/** With what begins that which is new to somebody in a private conversation. */
function findUnread(messageId: string, reader: Reader): Message | undefined {
  const conversation = findReadable(messageId, reader);
  return conversation && isInInbox(conversation) ? conversation.firstUnreadFor(reader.personId) : undefined;
}

/**
 * Somebody has read a conversation without a connection, and what was written since is new to them. It was no news as long
 * as that was not known: they hear of it now, unless they have it before them.
 */
export function notifyOfRest(messageId: string, reader: Reader): void {
  if (!findUnread(messageId, reader)) return;
  const { personId: readerId, communityId } = reader;
  const params = { messageId, communityId, readerId };
  createJob({ type: JOB_TYPES.MESSAGES_TELL_OF_ANSWER, params, options: { delay: READING } });
}

function tellOfRest(postId: string, reader: Reader): void {
  const { personId, communityId } = reader;
  const next = findUnread(postId, reader);
  // The time for the latest answer has yet to come.
  if (!next || Date.now() - Number(next.createdAt) <= READING) return;
  const since = getCollection(MESSAGES).find({ postId, communityId, createdAt: { $gte: next.createdAt } });
  const told = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS).find({
    communityId,
    "notificationData.messageId": { $in: since.map(({ _id }) => _id) },
    audienceList: getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(personId)?.userId,
  });
  if (told.count() === 0) tell([personId], next);
}

/** On a board people are told of each answer that they have not seen. */
function tellOfAnswer({ data }: Job): void {
  const { messageId: _id, communityId, readerId } = answerSchema.parse(data);
  if (readerId) return tellOfRest(_id, { personId: readerId, communityId });
  const answer = getCollection(MESSAGES).findOne({ _id, communityId });
  const conversation = answer && getCollection(MESSAGES).findOne({ _id: answer.postId, communityId });
  if (!conversation) return;
  const isPrivately = isInInbox(answer);
  const lines = isPrivately ? linesUntil(answer) : [];
  const isNews = (personId: string): boolean =>
    isPrivately ? isNewsIn(conversation, answer, personId, lines) : !answer.statusFor(personId);
  tell(findReaders(answer).filter(isNews), answer);
}

if (isServer) handleJobs(JOB_TYPES.MESSAGES_TELL_OF_ANSWER, tellOfAnswer);

/**
 * Letters and notifications repeat what a message says: it goes from there with the message. Where the first
 * news of a conversation goes, the next takes its place in the app; the mail that has gone out leads there too.
 */
export function withdrawNotifications(removed: readonly Document[]): void {
  const ids = removed.map(({ _id }) => _id);
  emptyLetters("messageId", ids);
  const fields = { recipientPersonId: 1, communityId: 1, read: 1, messageData: 1 } as const;
  const withdrawn = getCollection(COLLECTIONS_NAMES.NOTIFICATIONS)
    .find({ "messageData.messageId": { $in: ids } }, { fields })
    .fetch();
  removeNotifications(withdrawn);
  for (const { recipientPersonId, messageData } of withdrawn) {
    const message = removed.find(({ _id }) => _id === messageData?.messageId);
    const next = recipientPersonId && message && findNextNews(message, recipientPersonId);
    if (next) tell([recipientPersonId], next, [MODALITY.NOTIFICATION]);
  }
}

/** Notifications of an answer repeat also what it answers: there they say something else from now on. */
export function quoteInstead(
  body: string,
  { parents, answers }: Readonly<Record<"parents" | "answers", readonly Readonly<{ _id: unknown }>[]>>,
): void {
  const [parentsIds, answersIds] = [parents, answers].map((each) => each.map(({ _id }) => _id));
  getCollection(COLLECTIONS_NAMES.NOTIFICATIONS).update(
    { "messageData.messageId": { $in: answersIds }, "messageData.parentMessageId": { $in: parentsIds } },
    { $set: { "messageData.parentMessageContent": body } },
    { multi: true, pushToRedis: true },
  );
}

/** Of several lines in the inbox only the first is told: where it goes unread, nobody may have heard of the next. */
function findNextNews(removed: Document, personId: string): Message | undefined {
  const { _id, postId, communityId, isPrivate, createdAt } = removed;
  // What began the conversation may still be there, emptied.
  const begun = { _id: postId ?? _id, communityId };
  const conversation = isPrivate ? getCollection(MESSAGES).findOne(begun) : undefined;
  if (!conversation || conversation.forum()?.meetingId) return undefined;
  const readUntil = Number(conversation.readUntilFor(personId) ?? 0);
  const next = Number(createdAt) > readUntil ? conversation.firstUnreadFor(personId) : undefined;
  // The time for the latest answer has yet to come.
  if (!next || Date.now() - Number(next.createdAt) <= READING) return undefined;
  const told = { recipientPersonId: personId, "messageData.messageId": next._id };
  return getCollection(COLLECTIONS_NAMES.NOTIFICATIONS).findOne(told) ? undefined : next;
}
