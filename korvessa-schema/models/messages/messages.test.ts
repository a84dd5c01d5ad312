/*
 * Exercises the rules that the forum, message and status schemas apply to incoming data. Some
 * cases send input through `clean` and look at the derived fields; the others compare one refusal
 * string, which is empty when the document is accepted.
 */
import type { CleanOptions } from "korvessa-platform/schema/schema";
import { refusalOf } from "korvessa-platform/schema/testing";
import { expect, test } from "vitest";
import forumSchema from "./forum";
import messageSchema from "./message";
import statusSchema from "./status";

const ID = "aaaaaaaaaaaaaaaaa";
const OTHER = "bbbbbbbbbbbbbbbbb";

const insert: CleanOptions = { write: "insert" };
const update: CleanOptions = { write: "update", isModifier: true };

// The meeting is looked at first, so it wins over `isPrivate`. A set `isPrivate` replaces a given
// type, as "topic" becomes "general"; with neither set, "topic" stays.
test.each<[CleanOptions, object, object]>([
  [insert, { meetingId: ID, isPrivate: true }, { type: "meeting" }],
  [insert, { isPrivate: true }, { type: "inbox" }],
  [insert, { isPrivate: false, type: "topic" }, { type: "general" }],
  [insert, { type: "topic" }, { type: "topic", maxLevel: 2 }],
  [update, { $set: { meetingId: ID } }, { $set: { meetingId: ID, type: "meeting" } }],
])("%# a forum's type follows from its owner", (cleaning, given, expected) => {
  expect(forumSchema.clean(given, cleaning)).toMatchObject(expected);
});

// The exact comparison also proves that no `type` is added and that `isPrivate` is dropped from
// the update.
test("an inbox stays one, whatever an update says", () => {
  expect(forumSchema.clean({ $set: { isPrivate: false, name: "Chat" } }, update)).toEqual({
    $set: { name: "Chat" },
  });
});

test.each([
  [{ _author: { picture: { url: "/images/ada.jpg" } } }, ""],
  [{ isPrivate: true }, "recipientsIds: required"],
  [{ isPrivate: true, recipientsIds: [] }, "recipientsIds: required"],
  [{ isPrivate: true, parentId: OTHER }, ""],
  [{ isPrivate: true, isRoot: true }, ""],
  [{ isPrivate: true, recipientsIds: [ID] }, "recipientsIds: cannot be equal to authorId"],
  [{ isPrivate: true, recipientsIds: [ID, OTHER] }, ""],
  [{ body: '<p class="paragraph-node"></p>' }, "body: required"],
])("%# a private message goes to somebody else, and every message says something", (given, refusal) => {
  // The row is spread last so that it can replace the body. The author is `ID`, so `[ID]` alone is
  // refused while `[ID, OTHER]` passes.
  expect(refusalOf(messageSchema, { body: "<p>Hi</p>", authorId: ID, communityId: ID, ...given })).toBe(
    refusal,
  );
});

test("forums nest two levels at most, and a status belongs to a person and a message", () => {
  expect(refusalOf(forumSchema, { communityId: ID, maxLevel: 3 })).toBe("maxLevel: maxNumber");
  expect(refusalOf(forumSchema, { communityId: ID, maxLevel: -1 })).toBe("maxLevel: minNumber");
  expect(refusalOf(statusSchema, { communityId: ID })).toBe("messageId: required, personId: required");
});
