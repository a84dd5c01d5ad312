/*
 * Runs the data layers of the message layouts without their views, on the example data of a
 * signed-in member, and checks the props that come out. What show returns is a function that reads
 * the latest props. The tests share one store and the same collections, so whatever one of them
 * removes it has to put back.
 */
import store from "imports/ui/store";
import { chatData } from "korvessa-ui/containers/messages/chat/chat";
import { chatRepliesData } from "korvessa-ui/containers/messages/chat/chat-replies";
import { flatData } from "korvessa-ui/containers/messages/flat/flat";
import { indexedData } from "korvessa-ui/containers/messages/indexed/indexed";
import { topicsData } from "korvessa-ui/containers/messages/indexed/topics";
import { threadData } from "korvessa-ui/containers/messages/indexed/thread/thread";
import { repliesData } from "korvessa-ui/containers/messages/indexed/thread/threads";
import { threadsData } from "korvessa-ui/containers/messages/threaded/threads";
import { threadedData } from "korvessa-ui/containers/messages/threaded/threaded";
import { getCollection } from "korvessa-platform/collection/registry";
import AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import forumsByOwner from "korvessa-ui/containers/helpers/messages/forums/by-owner-data";
import { withoutProps } from "korvessa-ui/containers/helpers/kept-props";
import { visitAsMember } from "korvessa-ui/containers/testing/member";
import { browserHistory } from "korvessa-ui/router/history";
import { settle } from "korvessa-ui/testing";
import { compose } from "korvessa-ui/util/compose/composer";
import { callOperation, memberOf } from "korvessa-utilities/common/operation";
import { expect, test, vi } from "vitest";

const { id, show, communityId } = await visitAsMember();
window.appRouter = AppRouter.create({ store });

test("a member chooses a thread, and begins one in the community's forum", async () => {
  const shown = show(indexedData, { messageId: id("hello") });
  // Reads the props anew for each call, because the handlers close over the state of the draw they
  // came from. An old toggleShowSearch would set the same value again.
  const then = (name: string, ...given: unknown[]) => settle(() => callOperation(shown(), name, ...given));
  // Without a forum onAddNewMessage begins nothing, so the test waits until the forum has arrived.
  await vi.waitFor(() => {
    expect(shown()).toMatchObject({ messageId: id("hello") });
    expect(getCollection("messages-forums").findOne(id("plaza"))).toBeDefined();
  });
  // Opens the search, so that the next step can show that beginning a thread closes it.
  then("toggleShowSearch");
  then("onAddNewMessage");
  expect(shown()).toMatchObject({ showSearch: false, newMessage: { forumId: id("plaza"), parentId: null } });
  expect(shown()).not.toHaveProperty("newMessage._id");
  // No message has this id. It is merely kept as the chosen one, and the draft is dropped.
  then("onMessageSent", "new");
  expect(shown()).toMatchObject({ messageId: "new", newMessage: undefined });

  const forums = getCollection("messages-forums").table;
  // Kept in order to be put back below, since later tests read this forum too.
  const [plaza] = forums.find({ selector: { _id: id("plaza") } });
  settle(() => void forums.remove({ _id: id("plaza") }));
  // The draft went with onMessageSent, so this call tries to begin a thread and does not cancel
  // one.
  then("onAddNewMessage");
  expect(shown()).toMatchObject({ newMessage: undefined });
  settle(() => forums.insert(plaza ?? { _id: "" }));
});

test("on a page of its own the open thread and the address go together", async () => {
  const address = (messageId: string) => `/discussions#/?messageId=${messageId}`;
  // The path has to be there before the layer is shown: it remembers the path it starts on and
  // ignores changes of address on others.
  browserHistory.push(address("first"));
  const shown = show(indexedData, { messageId: "first", isSystemPage: true });
  await vi.waitFor(() => expect(shown()).toMatchObject({ messageId: "first" }));
  settle(() => callOperation(shown(), "onSelectThread", {}, { messageId: "second" }));
  expect(shown()).toMatchObject({ messageId: "second" });
  expect(window.location.hash).toBe("#/?messageId=second");
  // Stands for a link elsewhere on the page. The change comes in through the history and not
  // through a handler.
  settle(() => browserHistory.push(address("third")));
  expect(shown()).toMatchObject({ messageId: "third" });
});

// The second order says nothing of isPinned, and still "rules" is expected at the top.
test.each([
  ["the latest first", undefined, ["rules", "beginning", "news", "hello"]],
  [
    "as the page's administrators want them",
    [{ field: "createdAt", order: 1 }],
    ["rules", "hello", "news", "beginning"],
  ],
])("the index has its topics below the pinned ones, %s", async (_, order, messages) => {
  const shown = show(compose(topicsData, withoutProps("PaginableManager")), { order });
  await vi.waitFor(() => expect(memberOf(shown(), "messages")).toEqual(messages));
});

test("a board has its posts by pages; an open thread has its replies", async () => {
  const posts = show(threadsData, { forumId: id("plaza"), level: 0, limit: 10, skip: 0 });
  await vi.waitFor(() => expect(posts()).toMatchObject({ filterCount: 3, messages: { length: 3 } }));
  const thread = show(threadData, { messageId: id("hello") });
  // Records come out of show as their names, while ids stay ids.
  await vi.waitFor(() => expect(thread()).toMatchObject({ message: "hello", maxLevel: 2 }));
  const replies = show(repliesData, { communityId, parentId: id("hello"), level: 1 });
  await vi.waitFor(() => expect(replies()).toMatchObject({ messages: ["welcome", "hi"] }));
  expect(show(threadsData, { level: 0 })()).toBeUndefined();
});

test("a chat replies to its beginning; each layout keeps a state of its own", async () => {
  const chat = show(compose(forumsByOwner(), chatData), { communityId, meetingId: id("stream") });
  await vi.waitFor(() => expect(chat()).toMatchObject({ messageId: id("beginning"), limit: 50 }));
  // The empty object matches whatever the second field is; only the first is checked by name.
  expect(show(flatData, {})()).toMatchObject({ limit: 10, sortBy: [{ field: "isPinned" }, {}] });
  show(threadedData, { forumId: "f1" });
  const lines = { messageId: id("beginning"), messages: [{ _id: id("line") }], filterCount: 1 };
  // The messageId that went in comes out as the parentId of the replies.
  expect(show(chatRepliesData, lines)()).toMatchObject({ messages: ["line"], parentId: id("beginning") });
  // The inbox has a fixed name, a board takes the id of its forum, and a chat that of its first
  // message.
  const names = ["inbox", "f1", `chat-${id("beginning")}`].map((name) => `messagesWidgetTable-${name}`);
  expect(names.map((name) => store.getState().table.has(name))).toEqual([true, true, true]);
});
