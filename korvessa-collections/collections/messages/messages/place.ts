import type { NewDocument } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import type Forum from "korvessa-collections/models/messages/forum";
import type Message from "korvessa-collections/models/messages/message";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FORUM_TYPES, hasChatForumConfig } from "korvessa-utilities/constants/messages";
import { pick } from "korvessa-vendor/lodash";

const { MEETINGS_MEMBERSHIPS, MESSAGES, MESSAGES_FORUMS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** A new message with all that follows from where it is written, and by whom. */
export function withPlace(message: NewDocument): NewDocument {
  const communityId = textOf(message, "communityId");
  const parentId = textOf(message, "parentId");
  const answered = parentId ? getCollection(MESSAGES).findOne({ _id: parentId, communityId }) : undefined;
  const forums = getCollection(MESSAGES_FORUMS);
  const named = answered?.forumId ?? textOf(message, "forumId");
  const isPersonal = message["isPrivate"] || answered?.isPrivate;
  // A private message that names no place is one among people.
  const type = FORUM_TYPES.INBOX;
  const forum =
    named || isPersonal
      ? forums.findOne({ communityId, ...(named ? { _id: named } : { type, removedAt: null }) })
      : undefined;
  const forumId = named ?? forum?._id;
  const parent = answered ?? (message["isRoot"] ? undefined : chatRootOf(forum));
  const isPrivate = Boolean(message["isPrivate"] || parent?.isPrivate || forum?.isPrivate);
  const now = new Date();
  return {
    totalMessagesCount: 1,
    lastActivityAt: now,
    ...message,
    ...(forumId && { forumId }),
    ...(parent && { parentId: parent._id, postId: parent.postId ?? parent._id }),
    ...(isPrivate && { isPrivate, ...recipientsIn(forum, message) }),
    ...authorOf(message),
  };
}

/** All messages of a chat reply to its beginning. */
const chatRootOf = (forum: Forum | undefined): Message | undefined =>
  forum && hasChatForumConfig(forum) ? forum.getChatRootMessage() : undefined;

/** What is written in a private meeting goes to its other members. */
function recipientsIn(forum: Forum | undefined, { authorId }: NewDocument): Fields {
  if (!forum?.meetingId) return {};
  const { meetingId, communityId } = forum;
  const members = getCollection(MEETINGS_MEMBERSHIPS).find({ meetingId, communityId });
  const peopleIds = members
    .map(({ personId }) => personId)
    .filter((id) => id !== undefined && id !== authorId);
  return { recipientsIds: peopleIds };
}

/** Messages keep a copy of what they show of their author. */
function authorOf({ authorId: personId, communityId }: NewDocument): Fields {
  const profile = personId ? getCollection(PEOPLE_PROFILES).findOne({ personId, communityId }) : undefined;
  const shown = pick(profile, ["firstName", "lastName", "photoId", "picture", "personId", "communityId"]);
  return profile ? { _author: shown } : {};
}
