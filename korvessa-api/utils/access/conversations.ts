import { conversationsOf } from "korvessa-collections/query-builders/messages/readable-by";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { valuesNamedIn } from "./named-values";
import type { Condition } from "./rules";
import { textsOf } from "./viewer";

/**
 * What of a person's conversations is not open to all: their private messages, and what is said in the private meetings
 * of which they are a member.
 */
export const privateConversations: Condition = ({ communityId, personId, meetingsIds }, asked) => {
  if (!communityId || !personId) return undefined;
  const named = valuesNamedIn(asked, "forumId");
  const forumId = named?.length === 1 ? named[0] : undefined;
  const place = forumId ? { _id: forumId } : { meetingId: { $in: [null, ...meetingsIds] } };
  const forumsIds = textsOf(
    COLLECTIONS_NAMES.MESSAGES_FORUMS,
    { communityId, isPrivate: true, ...place },
    "_id",
  );
  const isNotForAll = { $or: [{ isPrivate: true }, { forumId: { $in: forumsIds } }] };
  return { $and: [isNotForAll, conversationsOf(personId, { communityId, forumId })] };
};
