/*
 * Runs each container of messages and forums as a signed-in member and compares the props it hands
 * to a component with those expected. A table of cases holds the composers with their props, and
 * one test body serves them all. A separate test looks at what is drawn first, which the table
 * cannot show because it waits until the props fit.
 */
import messagesByChatForumId from "korvessa-ui/containers/helpers/messages/by-chat-forum-id";
import { messagesByCommunity } from "korvessa-ui/containers/helpers/messages/by-community";
import messagesByFlatForumId from "korvessa-ui/containers/helpers/messages/by-flat-forum-id";
import { messagesByForumId } from "korvessa-ui/containers/helpers/messages/by-forum-id-v2";
import { messageById } from "korvessa-ui/containers/helpers/messages/by-id";
import { messagesByParentId } from "korvessa-ui/containers/helpers/messages/by-parent-id";
import forumsOfCommunity from "korvessa-ui/containers/helpers/messages/forums/by-current-community-data";
import forumById from "korvessa-ui/containers/helpers/messages/forums/by-id-data";
import forumsByIsPrivate from "korvessa-ui/containers/helpers/messages/forums/by-is-private";
import forumsByOwner from "korvessa-ui/containers/helpers/messages/forums/by-owner-data";
import { visitWithPage } from "korvessa-ui/containers/testing/member";
import type { ComponentType } from "korvessa-vendor/react";
import { expect, test, vi } from "vitest";

/**
 * Awaited before the table is built, since the table looks up its ids while the module loads.
 */
const { id, show, signInAs } = await visitWithPage();
await signInAs("A");

const communityId = id("communityId");
const personId = id("person A");
/**
 * The two forums state their privacy differently because the containers read it differently:
 * messagesByForumId from the forum, messagesByFlatForumId from the isPrivate prop.
 */
const plaza = { forumId: id("plaza"), forum: { isPrivate: false }, personId };
const inbox = { forumId: id("inbox"), isPrivate: true, personId };
/**
 * An open conversation is given this order too and is still expected with its oldest message
 * first.
 */
const latestFirst = { sortBy: [{ field: "lastActivityAt", order: -1 }], limit: 10, skip: 0 };

type Step = (view: ComponentType<object>) => ComponentType<object>;

/**
 * Records are expected by name, and lists in exactly the given order, except for the community's
 * messages, where arrayContaining allows others between them. In the chat that fills its page,
 * limit 3 is reached before the beginning and the replies are taken out, so filterCount becomes 3
 * + 1 = 4 although one line remains.
 */
const cases: readonly (readonly [title: string, composer: Step, given: object, brought: object])[] = [
  [
    "a forum's posts, the pinned ones first",
    messagesByForumId(),
    { ...plaza, ...latestFirst, level: 0 },
    { messages: ["rules", "news", "hello"], filterCount: 3, limit: 10 },
  ],
  [
    "all at once where replies are asked for",
    messagesByForumId(),
    { ...plaza, parentId: id("hello"), limit: 1, level: 0, isRepliesLevel: true },
    { messages: ["hi", "welcome"], filterCount: 2, limit: 2, skip: 0 },
  ],
  [
    "what replies to a post, the oldest first, as it came with the posts",
    messagesByForumId(),
    { ...plaza, parentId: id("hello"), level: 1 },
    { messages: ["hi", "welcome"], limit: 2, skip: 0 },
  ],
  [
    "what was written anywhere to all",
    messagesByCommunity(),
    latestFirst,
    { messages: expect.arrayContaining(["rules", "hello"]) },
  ],
  [
    "the lines of a chat, without its beginning and what replies to a line",
    messagesByChatForumId(),
    { forumId: id("stream's chat"), messageId: id("beginning"), personId, limit: 10 },
    { messages: ["line"] },
  ],
  [
    "of a chat that fills its page one more line than was counted, for what is written since",
    messagesByChatForumId(),
    { forumId: id("stream's chat"), messageId: id("beginning"), personId, limit: 3, skip: 0 },
    { messages: ["line"], filterCount: 4 },
  ],
  [
    "the reader's own conversations",
    messagesByFlatForumId(),
    { ...inbox, ...latestFirst },
    { messages: ["letter"] },
  ],
  [
    "the messages of one, the oldest first",
    messagesByFlatForumId(),
    { ...inbox, ...latestFirst, messageId: id("letter") },
    { messages: ["letter", "answer"] },
  ],
  [
    "a message and its forum",
    messageById(),
    { messageId: id("hello") },
    { message: "hello", forum: "plaza" },
  ],
  [
    "replies to a message, the latest first",
    messagesByParentId(),
    { parentId: id("hello"), forumId: id("plaza"), level: 1 },
    { messages: ["welcome", "hi"], filterCount: 2 },
  ],
  [
    "the community's forums of a type",
    forumsOfCommunity({ filter: { types: ["general"] } }),
    {},
    { forums: ["plaza"] },
  ],
  ["a forum", forumById(), { forumId: id("plaza") }, { forum: "plaza" }],
  ["the inbox", forumsByIsPrivate(), {}, { forum: "inbox" }],
  ["the forum of a session", forumsByOwner(), { meetingId: id("talk") }, { forum: "talk's forum" }],
  ["the chat of a poster", forumsByOwner(), { meetingId: id("stream") }, { forum: "stream's chat" }],
  ["an organisation's forum", forumsByOwner(), { organizationId: id("Acme") }, { forum: "Acme's forum" }],
  ["a forum that is named", forumsByOwner(), { forumId: id("plaza") }, { forum: "plaza" }],
];

// Props that a case does not name are ignored by toMatchObject, so each row lists only what
// matters to it.
test.each(cases)("%s", async (_, composer, given, brought) => {
  const last = show(composer, { communityId, ...given });
  // Tried again until it fits, because counts and records arrive one after another.
  await vi.waitFor(() => expect(last()).toMatchObject(brought));
});

test("a page that names its forum is not drawn for another kind of forum first", async () => {
  const last = show(forumsByOwner(), { communityId, forumId: id("inbox") });
  // Waits only until something is drawn. The next check is made once, so an empty or loading
  // result at that moment fails the test instead of being waited out.
  await vi.waitFor(() => expect(last()).toBeDefined());
  expect(last()).toMatchObject({ forum: "inbox" });
});
