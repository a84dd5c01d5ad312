/*
 * Defines the index of messages and works out which exhibitors each message concerns. `build`
 * takes them from the booths of the people in a private message, and from the forum and its
 * meeting otherwise. `messagesOf` goes the opposite way, from an exhibitor to a selector for
 * stored messages, so that a search need not describe them all. The two directions belong
 * together: a new way for `build` to name an exhibitor needs a branch in `messagesOf`, or searches
 * in the store would miss those messages.
 */
import { ElasticSearchIndex } from "korvessa-collections/elastic-search/elastic-search-index";
import { ElasticSearchRelation } from "korvessa-collections/elastic-search/elastic-search-relation";
import { labelsOf } from "korvessa-collections/elastic-search/labels-of";
import type Forum from "korvessa-collections/models/messages/forum";
import Message from "korvessa-collections/models/messages/message";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { hasChatForumConfig } from "korvessa-utilities/constants/messages";
import { MESSAGES_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";
import { sumBy } from "korvessa-vendor/lodash";

export { MESSAGES_ES_INDEX_NAME };

/** The exhibitors for whom a private message's author or recipients stand at a booth of this event, one for each of them. */
const organizationsOfPeople = ({ authorId, recipientsIds = [], communityId }: Message): string[] =>
  getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS)
    .find({ personId: { $in: [authorId, ...recipientsIds] }, communityId })
    .map(({ organizationId }) => organizationId);

/** The exhibitor whose forum it is, and those that present its meeting. */
function organizationsOfForum({ organizationId, meetingId }: Partial<Forum>): string[] {
  // A message without a forum arrives as an empty object, so no meeting is looked up and the
  // answer is an empty list.
  const meeting = meetingId ? getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId) : undefined;
  return [...(organizationId ? [organizationId] : []), ...(meeting?.organizationIds ?? [])];
}

/** What the messages have in common that concern an exhibitor, as the two functions above tell it. */
export function messagesOf(organizationId: unknown): Selector {
  // A question whether the field exists arrives as an object with an operator, not as an id. The
  // empty selector then narrows nothing, and the descriptions decide.
  if (typeof organizationId !== "string") return {};
  // Memberships of all communities count here, although `organizationsOfPeople` looks at one. The
  // selector may be wider than the truth, since matches are compared again once they are
  // described.
  const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS)
    .find({ organizationId })
    .map(({ personId }) => personId);
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).find({ organizationIds: organizationId });
  const forums = getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS).find({
    $or: [{ organizationId }, { meetingId: { $in: meetings.map(({ _id }) => _id) } }],
  });
  // The first two branches follow the people of private messages, the third the forums. Authorship
  // counts only in private messages, because `build` ignores the author's booth in others.
  return {
    $or: [
      { recipientsIds: { $in: staff } },
      { isPrivate: true, authorId: { $in: staff } },
      { forumId: { $in: forums.map(({ _id }) => _id) } },
    ],
  };
}

export const MessagesIndex = new ElasticSearchIndex({
  name: MESSAGES_ES_INDEX_NAME,
  collections: [
    new ElasticSearchRelation({ name: COLLECTIONS_NAMES.MESSAGES, isMain: true, fields: ["likedCount"] }),
    new ElasticSearchRelation({
      name: COLLECTIONS_NAMES.MESSAGES_FORUMS,
      fields: ["type"],
      // An entry repeats the type of its forum, so a changed forum concerns each message in it.
      // Only their ids are read.
      getIds: ({ id: forumId }) =>
        getCollection(COLLECTIONS_NAMES.MESSAGES)
          .find({ forumId }, { fields: { _id: 1 } })
          .map(({ _id }) => _id),
    }),
    new ElasticSearchRelation({
      name: COLLECTIONS_NAMES.MESSAGES_STATUSES,
      fields: ["personId", "readCount"],
      getIds: (status) => [textOf(status, "messageId") ?? []].flat(),
    }),
  ],
  build(document) {
    const message = new Message(document);
    const {
      _id: messageId,
      isRoot,
      isPrivate,
      postId,
      communityId,
      likedCount,
      authorId,
      createdAt,
    } = message;
    // With no forum the empty object leaves `forumType` undefined and, for a message that is not
    // private, `organizationIds` empty.
    const forum: Partial<Forum> = (message.forumId ? message.forum() : undefined) ?? {};
    // Repeated ids are kept: an author and a recipient at the same booth `a` give `["a", "a"]`,
    // and `organizationsCount` is 2.
    const organizationIds = isPrivate ? organizationsOfPeople(message) : organizationsOfForum(forum);
    // Both figures on readers come from these records. Three of them with a `readCount` of 2, none
    // and 1 give three `peopleIds` and a sum of 3.
    const statuses = getCollection(COLLECTIONS_NAMES.MESSAGES_STATUSES).find({ messageId }).fetch();
    return {
      isRoot: Boolean(isRoot),
      organizationIds,
      organizationsCount: organizationIds.length,
      isChat: hasChatForumConfig(forum),
      forumType: forum.type,
      postId,
      communityId,
      likedCount,
      authorId,
      isPrivate: Boolean(isPrivate),
      peopleIds: statuses.map(({ personId }) => personId),
      readCount: sumBy(statuses, ({ readCount = 0 }) => readCount),
      eventDate: createdAt,
      labelsIds: labelsOf(authorId, communityId),
    };
  },
});
