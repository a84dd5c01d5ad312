/*
 * Runs the argument schemas of API methods against sample calls and compares the errors they
 * report with an expected string. Each row holds a schema, the arguments and that string, where an
 * empty one means that the arguments pass. The rows cover the outer keys such as `doc`, `selector`
 * and `changes` as well as the fields within them, so a change to a form or helper that several
 * methods share can show up here.
 */
import createCampaignFromTemplate from "korvessa-schema/api/communication/create-campaign-from-template";
import * as meetings from "korvessa-schema/api/meetings";
import { schema as updateRole } from "korvessa-schema/api/meetings/memberships/update-role";
import createWantToMeet from "korvessa-schema/api/meetings/want-to-meet/create";
import { notesUpsertSchema } from "korvessa-schema/api/notes/upsert";
import updatePerson from "korvessa-schema/api/people/update";
import { move } from "korvessa-schema/api/profiles/attributes/move";
import { expect, test } from "vitest";

/**
 * Has to satisfy the pattern for ids, since rows that expect no error rely on it; `short` is the
 * counterexample that yields `regEx`.
 */
const ID = "aaaaaaaaaaaaaaaaa";
/**
 * Serves as both selector and changes of an upsert, so the two name the same membership.
 */
const member = { personId: ID, meetingId: ID };
const request = { requesterId: ID, requesteeId: ID, communityId: ID, requesteeType: "PERSON" };

/** Methods check their arguments as they come, without cleaning them. */
test.each([
  [meetings.create, { doc: { recipientsIds: [ID] }, communityId: ID }, ""],
  [meetings.create, {}, "doc: required"],
  [meetings.update, { selector: { _id: ID }, changes: { anything: 1 } }, ""],
  [meetings.update, { selector: { _id: "short" }, changes: {} }, "selector._id: regEx"],
  [updatePerson, { selector: {}, changes: { profile: {} } }, "selector._id: required"],
  [
    meetings.labelSets.update,
    { selector: { _id: ID }, changes: { name: "Tracks" } },
    "changes.collectionName: required",
  ],
  [
    meetings.labels.create,
    { doc: { name: "A", collectionName: "meetings", usedCount: 9 } },
    "doc.usedCount: keyNotInSchema",
  ],
  [meetings.roles.create, { doc: { name: "Host" } }, ""],
  [meetings.files.update, { selector: { _id: ID }, changes: { name: "Slides" } }, ""],
  [meetings.memberships.upsert, { selector: member, changes: member, siteId: ID }, ""],
  [meetings.memberships.upsert, { selector: member, changes: member, doc: {} }, "doc: keyNotInSchema"],
  [updateRole, { membershipId: ID, meetingId: ID, roleKey: "speaker" }, ""],
  [updateRole, { membershipId: ID, roleKey: "owner" }, "roleKey: notAllowed, meetingId: required"],
  [createWantToMeet, { doc: request }, ""],
  [notesUpsertSchema, { selector: { meetingId: ID }, changes: { notes: "A" }, doc: { meetingId: ID } }, ""],
  [
    notesUpsertSchema,
    { selector: { meetingId: ID }, changes: { notes: "A" }, doc: { meetingId: ID, personId: ID } },
    "doc.personId: keyNotInSchema",
  ],
  [move, { id: ID }, "afterId: required"],
  [createCampaignFromTemplate, { campaignTemplateId: ID }, ""],
  [createCampaignFromTemplate, { campaignTemplateId: ID, userIds: [{ $ne: "" }] }, "userIds.0: expectedType"],
])("%# arguments are accepted, or refused by the names of what is wrong", (schema, given, errors) => {
  // Errors are joined in the order in which the schema reports them, so that order is part of the
  // expectation: the role `owner` without a meeting gives `roleKey: notAllowed, meetingId:
  // required`.
  expect(
    schema
      .errors(given)
      .map(({ name, type }) => `${name}: ${type}`)
      .join(", "),
  ).toBe(errors);
});
