/*
 * Checks who can read which messages by filling a test store once and asking it as four people and
 * as nobody. Forums, memberships and messages are inserted while the module loads, and the tests
 * only read them. Each question is joined with messagesReadableBy, which looks up forums,
 * memberships and threads in the same store before the messages themselves are searched.
 */
import { expect, test } from "vitest";
import { ELSEWHERE, HERE } from "korvessa-collections/query-builders/query-cases";
import { messagesReadableBy } from "korvessa-collections/query-builders/messages/readable-by";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { testStore } from "korvessa-platform/store/testing";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

testStore();
const forums = new DocumentCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS);
const memberships = new DocumentCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
const messages = new DocumentCollection(COLLECTIONS_NAMES.MESSAGES);

// A forum without isPrivate is not found by the lookup for private forums, so its messages count
// as public unless they are marked private themselves.
forums.insert({ _id: "plaza", communityId: HERE });
// This private forum has no meetingId, so no membership can open it: only authorship, receipt or a
// thread can.
forums.insert({ _id: "inbox", communityId: HERE, isPrivate: true });
forums.insert({ _id: "lunch", communityId: HERE, isPrivate: true, meetingId: "lunch" });
memberships.insert({ communityId: HERE, meetingId: "lunch", personId: "cem" });
// The removal date makes this membership fail the removedAt: null condition, which is why eve does
// not read menu.
memberships.insert({ communityId: HERE, meetingId: "lunch", personId: "eve", removedAt: new Date() });
// The same meeting id in another community must not let bob into the lunch forum.
memberships.insert({ communityId: ELSEWHERE, meetingId: "lunch", personId: "bob" });
// The expected lists follow this order of insertion, because the find below asks for no sort and
// toEqual compares positions.
for (const [_id, message] of Object.entries({
  hello: { forumId: "plaza", authorId: "ada" },
  note: { forumId: "inbox", authorId: "ada", recipientsIds: ["bob"], isPrivate: true },
  // A reply names neither recipients nor that it is private.
  reply: { forumId: "inbox", authorId: "bob", parentId: "note", postId: "note" },
  aside: { forumId: "plaza", authorId: "bob", recipientsIds: ["eve"], isPrivate: true },
  menu: { forumId: "lunch", authorId: "ada" },
}))
  messages.insert({ _id, communityId: HERE, ...message });

// Ada reads reply because its postId is note, a thread she began. Bob received note, so he reads
// it and what is below it. Without a person only hello remains: aside is in a public forum but
// private itself, and menu is in a private forum.
test.each([
  ["ada", ["hello", "note", "reply", "menu"]],
  ["bob", ["hello", "note", "reply", "aside"]],
  ["cem", ["hello", "menu"]],
  ["eve", ["hello", "aside"]],
  [undefined, ["hello"]],
])("%s reads %j, whatever is asked", (person, readable) => {
  // $and keeps the asked selector from widening the answer: a message must satisfy it and the
  // reading condition as well.
  const ask = (selector: object, forumId?: string) =>
    messages
      .find({ $and: [selector, messagesReadableBy(person, { communityId: HERE, forumId })] })
      .documents()
      .map(({ _id }) => _id);
  expect(ask({ communityId: HERE })).toEqual(readable);
  // The forum is named twice for a reason. With inbox as the place, only inbox is looked up as
  // private, so menu in lunch would pass as public if the selector did not also hold the search to
  // inbox.
  expect(ask({ forumId: "inbox" }, "inbox")).toEqual(
    readable.filter((id) => id === "note" || id === "reply"),
  );
  // Asking for a private message by its id gives an empty list to those who may not read it, as
  // for cem and eve.
  expect(ask({ _id: "note" })).toEqual(readable.filter((id) => id === "note"));
});
