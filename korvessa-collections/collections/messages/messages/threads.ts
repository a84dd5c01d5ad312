/*
 * Keeps reply counts, latest activity and latest reply right on messages and forums while messages
 * come and go. followMessage adds a new message to what stands above it, and clearUpAfter takes a
 * removed batch off the same counters and deletes the statuses and replies that belonged to it.
 * removeWrittenBy empties those of a person's messages that still carry answers by others and
 * removes the rest. An emptied message is known again by its body and its missing author, which is
 * how removeForsaken finds out that it may go.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import type Message from "korvessa-collections/models/messages/message";
import {
  quoteInstead,
  withdrawNotifications,
} from "korvessa-collections/collections/messages/messages/notify";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { groupBy, partition, uniq } from "korvessa-vendor/lodash";

const { MESSAGES, MESSAGES_FORUMS, MESSAGES_STATUSES } = COLLECTIONS_NAMES;

/** What a message answers, its conversation and its forum count one more, and know it as the latest. */
export function followMessage(message: Message): void {
  const { _id, communityId, parentId, postId, forumId, isRoot, createdAt: lastActivityAt } = message;
  const messages = getCollection(MESSAGES);
  const quietly = { noHooks: true, communityId };
  const $set = { lastActivityAt, lastReplyId: _id };
  // A direct answer to the first message has the same id as parent and as post, and uniq keeps it
  // from counting twice. When C answers B within post A, B gains one in both counts, while A gains
  // one in totalMessagesCount alone.
  for (const id of uniq([parentId, postId]))
    if (id) {
      const $inc = { totalMessagesCount: 1, ...(id === parentId && { messagesCount: 1 }) };
      messages.update(id, { $set, $inc }, quietly);
    }
  // The root message of a chat is not counted in its forum, and discountMessages leaves it out in
  // the same way.
  if (!forumId || isRoot) return;
  const $inc = { totalMessagesCount: 1, ...(!parentId && { messagesCount: 1 }) };
  getCollection(MESSAGES_FORUMS).update(forumId, { $inc }, quietly);
}

/** What stands above the answers to a message whose author has gone. */
const AUTHOR_GONE = "<p>Whoever wrote this is no longer in the event.</p>";

/** Takes what a person has written out of a community. What others have answered to it stays, and where it stood. */
export function removeWrittenBy(authorId: string, communityId: string): void {
  const messages = getCollection(MESSAGES);
  // The latest come first: what stays holds what it answers.
  const written = messages.table.find({ selector: { authorId, communityId }, sort: { createdAt: -1 } });
  const ids = written.map(({ _id }) => _id);
  const $or = [{ parentId: { $in: ids } }, { postId: { $in: ids } }];
  const answers = { communityId, authorId: { $ne: authorId }, $or };
  // Read before anything is emptied or removed, since both the choice of what to keep and the
  // quotes depend on these answers.
  const found = messages.find(answers, { fields: { parentId: 1, postId: 1 } }).fetch();
  const answered = new Set<unknown>();
  for (const { parentId, postId } of found) answered.add(parentId).add(postId);
  // Keeping a message also keeps what it answers, and newest first carries this up a whole chain.
  // If someone answers R3, which followed the person's own R2 and R1, then R3 adds R2 before R2 is
  // reached, and R2 adds R1. Oldest first, R1 would be passed over before anything had named it.
  for (const { _id, parentId, postId } of written) if (answered.has(_id)) answered.add(parentId).add(postId);
  const [kept, others] = partition(written, ({ _id }) => answered.has(_id));
  // removeForsaken relies on this exact body together with the missing authorId, so both have to
  // change in step with it.
  const emptied = {
    $set: { body: AUTHOR_GONE },
    $unset: { authorId: "", _author: "", subject: "", isPinned: "" },
  };
  for (const { _id } of kept) messages.update(_id, emptied, { communityId });
  if (kept.length > 0) quoteInstead(AUTHOR_GONE, { parents: kept, answers: found });
  if (others.length > 0) messages.remove({ _id: { $in: others.map(({ _id }) => _id) } }, { communityId });
  // Only now is known what the next news is.
  withdrawNotifications(kept);
}

/** Replies and marks go with a message; what is left of its conversation and its forum count less. */
export function clearUpAfter(removed: readonly Document[]): void {
  const messages = getCollection(MESSAGES);
  const ids = new Set<unknown>(removed.map(({ _id }) => _id));
  if (ids.size === 0) return;
  getCollection(MESSAGES_STATUSES).remove({ messageId: { $in: [...ids] } });
  const replies = { $or: [{ parentId: { $in: [...ids] } }, { postId: { $in: [...ids] } }] };
  if (messages.findOne(replies, { fields: { _id: 1 } })) messages.remove(replies);

  // Messages that went in the same batch need no new counts. Missing ids pass this filter and are
  // dropped by the string checks below.
  const left = removed.flatMap(({ parentId, postId }) => [parentId, postId]).filter((id) => !ids.has(id));
  for (const id of uniq(left)) if (typeof id === "string") discountReplies(id, removed);
  // Comes after the counts, so that a message which stays has the right ones, and one without
  // answers can still go.
  if (isServer) for (const id of uniq(left)) if (typeof id === "string") removeForsaken(id);
  for (const [forumId, written] of Object.entries(groupBy(removed, "forumId")))
    discountMessages(forumId, written);
}

/** An emptied message is there for its answers, and goes with the last of them. */
function removeForsaken(_id: string): void {
  const messages = getCollection(MESSAGES);
  const message = messages.findOne(_id);
  if (!message || message.authorId || message.body !== AUTHOR_GONE) return;
  const { communityId } = message;
  const answers = { communityId, $or: [{ parentId: _id }, { postId: _id }] };
  if (!messages.findOne(answers, { fields: { _id: 1 } })) messages.remove({ _id }, { communityId });
}

/**
 * A missing count is taken as zero and the result stops at zero: 2 less three removed messages
 * gives 0, not -1.
 */
const less = (count: number | undefined, removed: readonly Document[]): number =>
  Math.max((count ?? 0) - removed.length, 0);

function discountReplies(_id: string, removed: readonly Document[]): void {
  const messages = getCollection(MESSAGES);
  const message = messages.findOne(_id);
  if (!message) return;
  const { communityId, createdAt, messagesCount, totalMessagesCount, lastReplyId } = message;
  // Say R1 answers post P, and R2 answers R1 within P. When both go, P loses one direct reply but
  // two from its total, so a total of 3, which includes P itself, becomes 1.
  const direct = removed.filter(({ parentId }) => parentId === _id);
  const below = removed.filter(({ parentId, postId }) => parentId === _id || postId === _id);
  const counts = {
    messagesCount: less(messagesCount, direct),
    totalMessagesCount: less(totalMessagesCount, below),
  };
  const quietly = { noHooks: true, communityId };
  messages.update(_id, { $set: counts }, quietly);
  // The latest reply is looked up anew only when it was among the removed ones.
  if (!below.some((reply) => reply._id === lastReplyId)) return;
  const others = { communityId, $or: [{ parentId: _id }, { postId: _id }] };
  const latest = messages.findOne(others, { sort: { createdAt: -1 } });
  // Without any reply left, the activity falls back to the time at which the message itself was
  // created, and lastReplyId is unset below.
  const $set = { lastActivityAt: latest?.createdAt ?? createdAt, ...(latest && { lastReplyId: latest._id }) };
  messages.update(_id, { $set, ...(!latest && { $unset: { lastReplyId: "" } }) }, quietly);
}

function discountMessages(_id: string, removed: readonly Document[]): void {
  const forums = getCollection(MESSAGES_FORUMS);
  const forum = forums.findOne(_id);
  if (!forum) return;
  // Mirrors what followMessage has added: roots count nowhere, and messagesCount covers only
  // messages without a parent.
  const written = removed.filter(({ isRoot }) => !isRoot);
  const $set = {
    totalMessagesCount: less(forum.totalMessagesCount, written),
    messagesCount: less(
      forum.messagesCount,
      written.filter(({ parentId }) => !parentId),
    ),
  };
  forums.update(_id, { $set }, { noHooks: true, communityId: forum.communityId });
}
