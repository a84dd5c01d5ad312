/*
 * These tests call the message methods by name, as different people of one test event, and then
 * look into the collections to see what was really stored. Refusals come back as plain text codes,
 * so answers are compared and not caught. The event, its rules and its records are shared and not
 * reset between tests, so the order matters: the first test counts all messages, and the last adds
 * a rule that stays.
 */
import { afterAll, expect, test } from "vitest";
import "imports/api/methods";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  CRUD,
  GROUPS,
  SOURCE_ROLES,
  TARGET_ROLES,
  type TargetRole,
  WHEN,
} from "korvessa-utilities/constants/permissions";

const event = await TestEvent.start();
afterAll(() => event.stop());

const { MESSAGES, MESSAGES_FORUMS, MESSAGES_STATUSES, NOTIFICATIONS, PEOPLE, PERMISSIONS } =
  COLLECTIONS_NAMES;
const { communityId, elsewhere } = event;
const { member, otherMember } = event.people;

// Removal is granted to owners only, which the last test relies on for both its refusal and its
// success.
event.allow({
  can: CRUD.DESTROY,
  target: TARGET_ROLES.MESSAGE_PUBLIC,
  group: GROUPS.MESSAGES,
  when: WHEN.OWNER,
});
// Public and private writing are separate rights; the second test takes away one at a time.
for (const target of [TARGET_ROLES.MESSAGE_PUBLIC, TARGET_ROLES.MESSAGE_PRIVATE])
  event.allow({ can: CRUD.CREATE, target, group: GROUPS.MESSAGES });
const forumId = event.store(MESSAGES_FORUMS, { communityId, type: "public", name: "Plaza" });

const messages = () => getCollection(MESSAGES);
const call = event.call.bind(event);
/**
 * The given fields come last and win over the defaults, so a test can also clear the forum by
 * passing undefined.
 */
const write = (role: Role, doc: object = {}) =>
  call(role, "messages/messages#create", { doc: { body: "<p>Hello</p>", forumId, ...doc } });

test("a member writes in their own name and event, and nothing else with it", async () => {
  // The row is read straight from the table, to compare the person before and after a message that
  // carries a changed author.
  const name = () => getCollection(PEOPLE).table.find({ selector: { _id: otherMember.personId } })[0];
  const before = name();
  const id = await write("member", {
    authorId: otherMember.personId,
    author: { _id: otherMember.personId, firstName: "Changed" },
    communityId: elsewhere.communityId,
    likedCount: 99,
    isPinned: true,
  });
  const stored = messages().findOne(String(id));
  // The foreign author and event gave way to the caller's own, and the 99 likes to 0.
  expect(stored).toMatchObject({ authorId: member.personId, communityId, likedCount: 0 });
  expect(stored?.isPinned).toBeUndefined();
  expect(name()).toEqual(before);
  expect(await write("memberElsewhere")).toBe("permission-denied");
  expect(await write("member", { forumId: "nowhereNowhere234" })).toBe("not-found");
  // The list is refused for its 101 entries although they all name the same person.
  const recipientsIds = Array.from({ length: 101 }, () => otherMember.personId);
  expect(await write("member", { isPrivate: true, recipientsIds })).toBe("invalid");
  // Only the first write was stored; the three refused ones left nothing behind. This counts the
  // whole collection, so no test may write before this one.
  expect(messages().find({}).count()).toBe(1);
});

test("members write in public and in private as long as the community's rules let them", async () => {
  const inbox = event.store(MESSAGES_FORUMS, { communityId, type: "inbox", isPrivate: true });
  const recipientsIds = [otherMember.personId];
  // Both are written while all rights still stand, because later ways answer them.
  const [topic, letter] = [await write("member"), await write("member", { forumId: inbox, recipientsIds })];
  // The first two ways are public and the last three private. The last one answers a private
  // letter and claims not to be private, yet it is judged by its parent.
  const ways = [
    {},
    { parentId: topic },
    { forumId: inbox, recipientsIds },
    { forumId: undefined, isPrivate: true, recipientsIds },
    { parentId: letter, isPrivate: false },
  ];
  // Only a denied permission counts as true; any other answer, an error included, is false. The
  // ways run one after another, so the answers keep their order.
  const areRefused = async () => {
    const answers = [];
    for (const way of ways) answers.push((await write("member", way)) === "permission-denied");
    return answers;
  };
  // The rule that forbids writing exists just for one round and is removed again, so that the next
  // round starts with full rights.
  const refusedWithout = async (target: TargetRole) => {
    const source = SOURCE_ROLES.ATTENDEE;
    const rule = { communityId, source, cannot: [CRUD.CREATE], target, group: GROUPS.MESSAGES };
    const _id = getCollection(PERMISSIONS).createWithRoles(rule);
    const answers = await areRefused();
    getCollection(PERMISSIONS).remove({ _id, communityId });
    return answers;
  };
  expect(await refusedWithout(TARGET_ROLES.MESSAGE_PUBLIC)).toEqual([true, true, false, false, false]);
  expect(await refusedWithout(TARGET_ROLES.MESSAGE_PRIVATE)).toEqual([false, false, true, true, true]);
  // With both rules gone nothing is denied, which shows that the refusals came from them alone.
  expect(await areRefused()).toEqual(ways.map(() => false));
});

test("nobody fills another's mailbox, and whoever writes to fifty people is not stopped", async () => {
  const inbox = event.store(MESSAGES_FORUMS, { communityId, type: "inbox", isPrivate: true });
  const writeTo = (role: Role, personId: string) =>
    write(role, { forumId: inbox, recipientsIds: [personId] });
  // Each of the fifty letters goes to a fresh random id, so no single mailbox gets more than one.
  for (let person = 0; person < 50; person++)
    expect(await writeTo("otherMember", randomId())).toHaveLength(17);
  const answers = [];
  for (let letter = 0; letter < 12; letter++) answers.push(await writeTo("otherMember", member.personId));
  // Positions 9 to 11 are the tenth, eleventh and twelfth letter: the tenth still arrives, the
  // other two are stopped.
  expect(answers.slice(9)).toEqual([expect.any(String), "not-allowed", "not-allowed"]);
  const letters = messages().find({ authorId: otherMember.personId, recipientsIds: member.personId });
  // An error code would be a string as well, so the stored letters settle that exactly ten
  // arrived.
  expect(letters.count()).toBe(10);
  // What answers a letter is no new one.
  expect(await write("otherMember", { parentId: answers[0] })).toHaveLength(17);
});

test("reading an answer counts for its thread too; a like comes and goes", async () => {
  const post = await write("member");
  const reply = await write("otherMember", { parentId: post });
  const statusOf = (messageId: unknown) =>
    getCollection(MESSAGES_STATUSES).findOne({ messageId, personId: member.personId });
  const about = { type: "message-public", read: false, communityId, recipientPersonId: member.personId };
  // This notification is about the reply and names the post as its parent; the next one belongs to
  // another conversation and has to stay unread.
  const bell = event.store(NOTIFICATIONS, {
    ...about,
    messageData: { messageId: reply, parentMessageId: post },
  });
  const other = event.store(NOTIFICATIONS, { ...about, messageData: { messageId: "another" } });
  await call("member", "messages/statuses#updateReadCount", { messageId: reply });
  const isRead = (id: string) => getCollection(NOTIFICATIONS).findOne(id)?.read;
  expect([bell, other].map(isRead)).toEqual([true, false]);
  // What was written later than the last line that a page has is as new as before.
  const later = await write("otherMember", { parentId: post });
  const messageData = { messageId: later, parentMessageId: post };
  const unseen = event.store(NOTIFICATIONS, { ...about, messageData });
  // The page is taken to end at the first reply, so the later answer lies beyond what was seen.
  const readUntil = messages().findOne(String(reply))?.createdAt;
  await call("member", "messages/statuses#updateReadCount", { messageId: post, readUntil });
  expect(isRead(unseen)).toBe(false);
  await call("member", "messages/statuses#updateLastTypedAt", { messageId: post });
  // The reply was read once. The post counts twice: once through its reply and once directly.
  expect([statusOf(reply)?.readCount, statusOf(post)?.readCount]).toEqual([1, 2]);
  expect(statusOf(post)?.lastTypedAt).toBeInstanceOf(Date);

  // The count is read after each toggle, so two calls show the like coming and going.
  const likes = async () => {
    await call("member", "messages/statuses#toggleLiked", { messageId: reply });
    return messages().findOne(String(reply))?.likedCount;
  };
  expect([await likes(), await likes()]).toEqual([1, 0]);
  const toggle = { messageId: reply };
  // Without a role nobody is logged in: liking is refused, while reading passes without an answer.
  expect(await call(undefined, "messages/statuses#toggleLiked", toggle)).toBe("login-required");
  expect(await call(undefined, "messages/statuses#updateReadCount", toggle)).toBeUndefined();
  // The two records are the member's marks on the reply and on the post. The visitor added none,
  // and the likes used the mark that was there.
  expect(getCollection(MESSAGES_STATUSES).find({}).count()).toBe(2);
});

test("members remove what they have written; who may, pins and unpins", async () => {
  const messageId = await write("member");
  const exists = () => messages().findOne(String(messageId)) !== undefined;
  // The array is filled from left to right, so existence is checked after the refused removal.
  expect([await call("otherMember", "messages/message#destroy", { messageId }), exists()]).toEqual([
    "permission-denied",
    true,
  ]);
  const pin = "messages/message#pin";
  expect(await call("member", pin, { messageId })).toBe("permission-denied");
  // Pinning asks for the right to destroy under this target. The rule stays in force, so it must
  // come after the refusal above.
  event.allow({ can: CRUD.DESTROY, target: TARGET_ROLES.MEETINGS_PRIVATE_PIN, group: GROUPS.MESSAGES });
  const isPinned = async () => {
    await call("member", pin, { messageId });
    return messages().findOne(String(messageId))?.isPinned;
  };
  // Unpinning takes the field away, hence undefined and not false.
  expect([await isPinned(), await isPinned()]).toEqual([true, undefined]);
  await call("member", "messages/message#destroy", { messageId });
  expect(exists()).toBe(false);
});
