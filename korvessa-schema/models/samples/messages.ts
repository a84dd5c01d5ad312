/*
 * Provides example documents and updates for forums, messages and the per-person status of a
 * message, keyed by collection name. The message points to its forum, and the status to its
 * message, through the shared ID constant.
 */
import forumSchema from "korvessa-schema/models/messages/forum";
import messageSchema from "korvessa-schema/models/messages/message";
import statusSchema from "korvessa-schema/models/messages/status";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, OTHER_ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Common to the three documents, so they belong to the same community.
 */
const owned = { communityId: ID, ...STAMPS };

/**
 * The _author object repeats the author's details inside the message, and its personId has to
 * equal authorId. Setting "_author.lastName" adds a field beside firstName without replacing the
 * object. The forum's totalMessagesCount goes from 2 to 3, and the status's readCount from 1 to 2.
 */
export const messagesSamples: Samples = {
  [COLLECTIONS_NAMES.MESSAGES_FORUMS]: sample(
    forumSchema,
    {
      name: "Private Messages",
      isPrivate: true,
      type: "inbox",
      messagesCount: 1,
      totalMessagesCount: 2,
      maxLevel: 2,
      ...owned,
    },
    { $inc: { totalMessagesCount: 1 } },
  ),
  [COLLECTIONS_NAMES.MESSAGES]: sample(
    messageSchema,
    {
      subject: "Lunch?",
      body: "<p>At one?</p>",
      isPrivate: true,
      likedCount: 0,
      messagesCount: 1,
      totalMessagesCount: 2,
      lastActivityAt: STAMPS.updatedAt,
      lastReplyId: ID,
      forumId: ID,
      authorId: ID,
      recipientsIds: [OTHER_ID],
      _author: { firstName: "Ada", personId: ID, picture: { url: "https://files.example/ada.jpg" } },
      ...owned,
    },
    { $set: { isPinned: true, "_author.lastName": "Lee" }, $inc: { likedCount: 1 } },
  ),
  [COLLECTIONS_NAMES.MESSAGES_STATUSES]: sample(
    statusSchema,
    { liked: true, readCount: 1, readUntil: STAMPS.createdAt, messageId: ID, personId: ID, ...owned },
    { $set: { lastTypedAt: STAMPS.updatedAt }, $inc: { readCount: 1 } },
  ),
};
