/*
 * Checks which entries the notification schema refuses and what cleaning adds. Each row of the
 * first test alters one valid base entry.
 */
import { refusalOf } from "korvessa-platform/schema/testing";
import { expect, test } from "vitest";
import notificationSchema from "./notification";

const ID = "aaaaaaaaaaaaaaaaa";
const notification = { type: "lead", recipientPersonId: ID, communityId: ID };

test.each([
  [{}, ""],
  [{ leadData: { leadId: "any", personId: "text", fullName: "Ada Lee" } }, ""],
  [{ type: "spam" }, "type: notAllowed"],
  [{ recipientPersonId: null }, "recipientPersonId: required"],
  [
    { campaignData: { campaignId: ID, campaignRunLogId: ID } },
    "campaignData.title: required, campaignData.content: required",
  ],
  [{ talkNowData: { callerId: "any", callerName: "Ada", talkNowId: ID } }, "talkNowData.callerId: regEx"],
])("%# an entry has a known type, a recipient and whole data", (given, refusal) => {
  // A lead's id is a plain string, so "any" passes there, while the same text fails as `callerId`,
  // which must have the form of an id.
  expect(refusalOf(notificationSchema, { ...notification, ...given })).toBe(refusal);
});

test("a new entry is unread, and one that was dismissed says so", () => {
  const removedAt = new Date();
  expect(notificationSchema.clean(notification, { write: "insert" })).toEqual({
    ...notification,
    read: false,
  });
  // The default for `read` must not be filled in here, or dismissing an entry would mark it unread
  // again.
  expect(notificationSchema.clean({ $set: { removedAt } }, { write: "update", isModifier: true })).toEqual({
    $set: { removedAt },
  });
});
