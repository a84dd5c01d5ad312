import type { Document, Selector } from "korvessa-platform/documents/types";
import { getCollection } from "korvessa-platform/collection/registry";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MESSAGES, MESSAGES_FORUMS, MEETINGS_MEMBERSHIPS } = COLLECTIONS_NAMES;

const find = (collection: CollectionName, selector: Selector, field: string): Document[] =>
  getCollection(collection)
    .find(selector, { fields: { [field]: 1 } })
    .documents();

type Place = Readonly<{ communityId: string; forumId?: string | undefined }>;

const isOwn = (personId: string): readonly Selector[] => [
  { authorId: personId },
  { recipientsIds: personId },
];

/** The threads that a person has begun, or whose first message went to them. */
export const threadsOf = (personId: string, { communityId, forumId }: Place): string[] =>
  // The store would look through all first messages if it was asked for these alone.
  find(MESSAGES, { communityId, ...(forumId && { forumId }), $or: isOwn(personId) }, "parentId").flatMap(
    ({ _id, parentId }) => (parentId ? [] : _id),
  );

/**
 * What a person has written or received, with the whole thread below it, and what is said in the private meetings of
 * which they are a member. Naming the forum, when only one is asked for, spares looking at the others.
 */
export function conversationsOf(personId: string, place: Place): Selector {
  const { communityId, forumId } = place;
  const own = { personId, communityId, removedAt: null };
  const meetingsIds = find(MEETINGS_MEMBERSHIPS, own, "meetingId").map(({ meetingId }) => meetingId);
  const attended = { communityId, isPrivate: true, meetingId: { $in: meetingsIds } };
  const forums = find(MESSAGES_FORUMS, forumId ? { ...attended, _id: forumId } : attended, "_id");
  return {
    $or: [
      ...isOwn(personId),
      { postId: { $in: threadsOf(personId, place) } },
      { forumId: { $in: forums.map(({ _id }) => _id) } },
    ],
  };
}

/**
 * The messages of a community that a person may read, as a condition to stand beside any query that a client asks:
 * what is public, and their conversations.
 */
export function messagesReadableBy(personId: string | undefined, place: Place): Selector {
  const { communityId, forumId } = place;
  const ofForum = forumId ? { _id: forumId } : {};
  const forums = find(MESSAGES_FORUMS, { communityId, isPrivate: true, ...ofForum }, "_id");
  const isPublic = { isPrivate: { $ne: true }, forumId: { $nin: forums.map(({ _id }) => _id) } };
  return personId ? { $or: [isPublic, conversationsOf(personId, place)] } : isPublic;
}
