import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type Message from "korvessa-collections/models/messages/message";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { uniq } from "korvessa-vendor/lodash";

const { MESSAGES, MESSAGES_FORUMS, MESSAGES_STATUSES } = COLLECTIONS_NAMES;

/** What a message answers, its conversation and its forum count one more, and know it as the latest. */
export function followMessage({ _id, communityId, parentId, postId, forumId, isRoot }: Message): void {
  const messages = getCollection(MESSAGES);
  const quietly = { noHooks: true, communityId };
  const $set = { lastActivityAt: new Date(), lastReplyId: _id };
  for (const id of uniq([parentId, postId]))
    if (id) {
      const $inc = { totalMessagesCount: 1, ...(id === parentId && { messagesCount: 1 }) };
      messages.update(id, { $set, $inc }, quietly);
    }
  if (!forumId || isRoot) return;
  const $inc = { totalMessagesCount: 1, ...(!parentId && { messagesCount: 1 }) };
  getCollection(MESSAGES_FORUMS).update(forumId, { $inc }, quietly);
}

/** Replies and marks go with a message; what is left of its conversation and its forum is counted anew. */
export function clearUpAfter(removed: readonly Document[]): void {
  const messages = getCollection(MESSAGES);
  const ids = removed.map(({ _id }) => _id);
  const idsIn = (field: string): string[] =>
    uniq(removed.flatMap((message) => textOf(message, field) ?? [])).filter((id) => !ids.includes(id));
  if (ids.length === 0) return;
  getCollection(MESSAGES_STATUSES).remove({ messageId: { $in: ids } });
  const replies = { $or: [{ parentId: { $in: ids } }, { postId: { $in: ids } }] };
  if (messages.findOne(replies, { fields: { _id: 1 } })) messages.remove(replies);
  for (const id of uniq([...idsIn("parentId"), ...idsIn("postId")])) countReplies(id);
  for (const id of idsIn("forumId")) countMessages(id);
}

function countReplies(_id: string): void {
  const messages = getCollection(MESSAGES);
  const message = messages.findOne(_id);
  if (!message) return;
  const { communityId, createdAt } = message;
  const below = { communityId, $or: [{ parentId: _id }, { postId: _id }] };
  const latest = messages.findOne(below, { sort: { createdAt: -1 } });
  const $set = {
    messagesCount: messages.table.count({ selector: { parentId: _id, communityId } }),
    totalMessagesCount: 1 + messages.table.count({ selector: below }),
    lastActivityAt: latest?.createdAt ?? createdAt,
    ...(latest && { lastReplyId: latest._id }),
  };
  const $unset = latest ? {} : { lastReplyId: "" };
  messages.update(_id, { $set, $unset }, { noHooks: true, communityId });
}

function countMessages(forumId: string): void {
  const written = { forumId, isRoot: { $ne: true } };
  const count = (selector: Selector): number => getCollection(MESSAGES).table.count({ selector });
  const $set = { totalMessagesCount: count(written), messagesCount: count({ ...written, parentId: null }) };
  getCollection(MESSAGES_FORUMS).update(forumId, { $set }, { noHooks: true });
}
