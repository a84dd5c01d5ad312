import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CHAT_CONFIG, FORUM_TYPES } from "korvessa-utilities/constants/messages";

const { MEETINGS, MESSAGES, MESSAGES_FORUMS } = COLLECTIONS_NAMES;

publication("messages/forums#byId", ({ find }) => find(MESSAGES_FORUMS, "id"));
publication("messages/forums#byCurrentCommunity", ({ find }) => find(MESSAGES_FORUMS, "community"));

/** Where the members write to each other. */
publication("messages/forums#byPrivateMessage", ({ select }) =>
  select(MESSAGES_FORUMS, { isPrivate: true, type: FORUM_TYPES.INBOX }),
);

/**
 * The forums of a meeting or an organisation. The meeting's kind decides which of them its page shows, and a chat is
 * found by its beginning.
 */
publication("messages/forums#byOwner", ({ terms, find, select }) => {
  const { id, meetingId, organizationId } = terms;
  if (!id && !meetingId && !organizationId) return null;
  const forums = find(MESSAGES_FORUMS, "owner", { id, meetingId, organizationId });
  const chats = select(MESSAGES_FORUMS, { _id: { $in: forums.values() }, ...CHAT_CONFIG });
  return [
    forums,
    select(MEETINGS, { _id: { $in: forums.values("meetingId") } }),
    select(MESSAGES, { forumId: { $in: chats.values() }, parentId: null }),
  ];
});
