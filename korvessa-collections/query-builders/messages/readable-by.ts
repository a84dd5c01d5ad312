import type { Document, Selector } from "korvessa-platform/documents/types";
import { getCollection } from "korvessa-platform/collection/registry";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MESSAGES, MESSAGES_FORUMS, MEETINGS_MEMBERSHIPS } = COLLECTIONS_NAMES;

const find = (collection: CollectionName, selector: Selector, field: string): Document[] =>
  getCollection(collection)
    .find(selector, { fields: { [field]: 1 } })
    .documents();

/**
 * The messages of a community that a person may read, as a condition to stand beside any query that a client asks.
 * What is private is open to its author and recipients, with the whole thread below it, and in the forum of a private
 * meeting to the meeting's members. Naming the forum, when only one is asked for, spares looking at the others.
 */
export function messagesReadableBy(
  personId: string | undefined,
  { communityId, forumId }: Readonly<{ communityId: string; forumId?: string | undefined }>,
): Selector {
  const ofForum = forumId ? { forumId } : {};
  const forums = find(
    MESSAGES_FORUMS,
    { communityId, isPrivate: true, ...(forumId && { _id: forumId }) },
    "meetingId",
  );
  const isPublic = { isPrivate: { $ne: true }, forumId: { $nin: forums.map(({ _id }) => _id) } };
  if (!personId) return isPublic;

  const isOwn = [{ authorId: personId }, { recipientsIds: personId }];
  const threads = find(MESSAGES, { communityId, ...ofForum, parentId: null, $or: isOwn }, "_id");
  const meetingsIds = forums.flatMap(({ meetingId }) => meetingId ?? []);
  const memberships = find(
    MEETINGS_MEMBERSHIPS,
    { personId, communityId, meetingId: { $in: meetingsIds }, removedAt: null },
    "meetingId",
  );
  const attended = new Set(memberships.map(({ meetingId }) => meetingId));
  const open = forums.filter(({ meetingId }) => attended.has(meetingId));
  return {
    $or: [
      isPublic,
      ...isOwn,
      { postId: { $in: threads.map(({ _id }) => _id) } },
      { forumId: { $in: open.map(({ _id }) => _id) } },
    ],
  };
}
