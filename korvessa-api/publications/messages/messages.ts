import type { Selector } from "korvessa-platform/documents/types";
import type { PublishedPart } from "korvessa-platform/publications/publish";
import { type Ask, publication } from "korvessa-api/publications/publication";
import { idsIn } from "korvessa-api/publications/terms";
import type { Found } from "korvessa-api/utils/access/readable";
import { threadsOf } from "korvessa-collections/query-builders/messages/readable-by";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const {
  MEETINGS,
  MESSAGES,
  MESSAGES_FORUMS,
  MESSAGES_SEARCH,
  MESSAGES_STATUSES,
  ORGANIZATIONS,
  PEOPLE_PROFILES,
} = COLLECTIONS_NAMES;

/** Those who have written or received messages. */
const peopleOf = (messages: readonly Found[], { selectWith }: Ask): readonly PublishedPart[] =>
  ["authorId", "recipientsIds"].flatMap((field) => selectWith(messages, field, PEOPLE_PROFILES, "personId"));

/** Messages with all that was answered in their conversations, and what the reader has done with each of them. */
function withAnswers(messages: Found, ask: Ask): readonly (Found | readonly PublishedPart[])[] {
  const { viewer, select } = ask;
  const forumId = { $in: messages.values("forumId") };
  const answers = select(MESSAGES, { postId: { $in: messages.values() }, forumId });
  const messageId = { $in: [...messages.values(), ...answers.values()] };
  return [
    answers,
    peopleOf([messages, answers], ask),
    select(MESSAGES_STATUSES, { personId: viewer.personId, messageId }),
  ];
}

/** A page of conversations. Its rows show the latest answer, and how many are new. */
const conversations = (page: Found, ask: Ask) => [page.published(MESSAGES_SEARCH), ...withAnswers(page, ask)];

const among = (ids: readonly string[]) => ({ _id: { $in: ids } });

/** Somebody's private conversations. They are searched as a whole, so also by what was answered in them. */
function ownThreads({ viewer: { personId, communityId }, terms, find }: Ask): Found {
  const { searchBy, ...others } = terms;
  const page = { ...others, personId, isPrivate: true };
  // Everybody has a few conversations among the many of an event.
  const ids =
    personId && communityId ? threadsOf(personId, { communityId, forumId: textOf(terms, "forumId") }) : [];
  if (!Array.isArray(searchBy) || searchBy.length === 0) return find(MESSAGES, "forumId", page, among(ids));
  const said = { ...page, searchBy, messageId: undefined, limit: undefined, skip: undefined };
  const messages = find(MESSAGES, "messageId", said, {
    $or: [{ _id: { $in: ids } }, { postId: { $in: ids } }],
  });
  const found = new Set([...messages.values(), ...messages.values("postId")]);
  return find(MESSAGES, "forumId", page, among(ids.filter((id) => found.has(id))));
}

/**
 * The posts of a forum. Named queries find private messages by who has written and received them; whoever has joined
 * a private meeting later finds all that was said there.
 */
function postsIn(ask: Ask): Found {
  const { terms, find, select } = ask;
  const forumId = textOf(terms, "forumId");
  const isAmong = (selector: Selector) => select(MESSAGES_FORUMS, selector).values().length > 0;
  if (!isAmong({ _id: forumId, isPrivate: true }))
    return find(MESSAGES, "forumId", { ...terms, isPrivate: false });
  if (isAmong({ _id: forumId, meetingId: { $ne: null } }))
    return find(MESSAGES, "postId", { ...terms, messageId: undefined });
  return ownThreads(ask);
}

/** The posts of a forum; also the one that its page shows, on whichever page of the list that is. */
publication("messages/messages#byForumV2", (ask) => {
  const ids = idsIn(ask.terms, "ids");
  const page = conversations(postsIn(ask), ask);
  return ids.length > 0
    ? [...page, ...conversations(ask.select(MESSAGES, { _id: { $in: ids } }), ask)]
    : page;
});

/** Where messages stand, in which meetings and at whose booths. */
function placesOf(messages: Found, { select }: Ask): readonly Found[] {
  const forums = select(MESSAGES_FORUMS, { _id: { $in: messages.values("forumId") } });
  return [
    forums,
    select(MEETINGS, { _id: { $in: forums.values("meetingId") } }),
    select(ORGANIZATIONS, { _id: { $in: forums.values("organizationId") } }),
  ];
}

publication("messages/messages#byCurrentCommunity", (ask) => {
  const page = ask.find(MESSAGES, "community");
  return [...conversations(page, ask), ...placesOf(page, ask)];
});

/** The private messages: the conversations, or one of them. */
publication("messages/messages#byFlatForum", (ask) =>
  conversations(ask.terms["messageId"] ? ask.find(MESSAGES, "postId") : postsIn(ask), ask),
);

/** A chat, whose lines all answer its beginning. Many follow it, so it looks at nothing that each line changes. */
publication("messages/messages#byChatForum", (ask) => {
  const lines = ask.find(MESSAGES, "postId");
  return [lines.published(MESSAGES_SEARCH), peopleOf([lines], ask)];
});

publication("messages/messages#byParentId", (ask) => {
  const answers = ask.find(MESSAGES, "parentId");
  return [answers, ...withAnswers(answers, ask)];
});

/** One message with the conversation below it. */
publication("messages/messages#byId", (ask) => {
  const message = ask.find(MESSAGES, "id");
  return [message, ...placesOf(message, ask), ...withAnswers(message, ask)];
});
