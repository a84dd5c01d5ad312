/*
 * Runs the form schemas against sample submissions, without a screen or a database. The first
 * table holds submissions that must pass, with the values that parsing changes or fills in; the
 * second holds wrong ones with the exact faults they must bring. Both tables share the sample id,
 * question and notification below, so a change to one of these touches several cases. A form that
 * gains a compulsory field fails in the first table until its sample has that field too.
 */
import changePasswordSchema, {
  OnlyPassword,
  ResetPassword,
} from "korvessa-schema/components/accounts/change-password";
import forgotPasswordSchema from "korvessa-schema/components/accounts/forgot-password";
import { fileFormSchema } from "korvessa-schema/components/files/form";
import { filtersForm } from "korvessa-schema/components/filters/form";
import labelForm from "korvessa-schema/components/labels/form";
import meetingFileForm from "korvessa-schema/components/meetings/files/form";
import membershipForm from "korvessa-schema/components/meetings/memberships/form";
import { schema as privateMeetingForm } from "korvessa-schema/components/meetings/private-meetings/form";
import roleForm from "korvessa-schema/components/meetings/roles/form";
import messageForm from "korvessa-schema/components/messages/form";
import builtNotificationSchema from "korvessa-schema/components/notifications/builder-schema";
import organizationForm from "korvessa-schema/components/organizations/form";
import peopleForm from "korvessa-schema/components/people/form";
import { registrationSchema } from "korvessa-schema/components/people/registration";
import newAccountSchema from "korvessa-schema/components/sign-up/new";
import { SignUpSchema } from "korvessa-schema/components/sign-up/sign-up";
import {
  surveyAssignFromEntitiesFormSchema,
  surveyFormSchema,
  surveyMoveFormSchema,
  surveyUnassignFormSchema,
} from "korvessa-schema/components/survey/form";
import type { Schema } from "korvessa-platform/schema/schema";
import { createElement } from "korvessa-vendor/react";
import { expect, test } from "vitest";

/**
 * Seventeen letters, which pass as an id wherever a form wants one, and also as the key of a
 * person in _peopleRoles.
 */
const ID = "aaaaaaaaaaaaaaaaa";
/**
 * Has neither _id nor collectionName, as a question that was never saved. As editAttribute it is
 * checked field by field; within attributes its content is not looked at.
 */
const question = { type: "Labels", label: "Tea or coffee?", allowMultiple: false };
/**
 * Lacks the compulsory description on purpose: each case that spreads it adds its own, so the
 * faults it expects come from what that case adds.
 */
const notification = { _id: ID, type: "FLASH_WARNING", title: "Careful", isUnread: true };

/** What the screens submit, and what is changed or filled in. */
test.each<[string, Schema<object>, object, object]>([
  ["an empty change of password", changePasswordSchema, {}, {}],
  [
    "a new password with its blanks",
    ResetPassword,
    { password: " secret ", confirmPassword: " secret " },
    {},
  ],
  ["a forgotten password", forgotPasswordSchema, { email: "Ada@Ex.org" }, { email: "ada@ex.org" }],
  ["a new account", newAccountSchema, { email: "Ada@Ex.org", password: "secret" }, {}],
  [
    "a sign-up",
    SignUpSchema,
    { firstName: "Ada", lastName: "Lee", email: "a@b.org", password: "secret" },
    {},
  ],
  [
    "a file of a meeting",
    meetingFileForm,
    { url: "https://files.example/a.pdf" },
    { type: "FILE_UPLOADED", isDownloadEnabled: true },
  ],
  ["a saved filter", filtersForm, { _id: ID, name: "Hall B" }, { key: "hallB", group: "Custom" }],
  [
    "a label that its attribute shall suggest",
    labelForm,
    { name: "Green", collectionName: "meetings", addToAttributeSuggestedLabels: true },
    {},
  ],
  ["a place on the wait list", membershipForm, { personId: ID, meetingId: ID, _waitListNow: true }, {}],
  ["a role with its label", roleForm, { name: "Host", _label: { name: "Hosts" } }, {}],
  [
    "a private meeting",
    privateMeetingForm,
    {
      name: "Coffee",
      duration: 15,
      _startsAt: { date: "2030-05-01", time: "09:30 AM" },
      _locationIdOrName: "Bar",
      _peopleRoles: { [ID]: { rolesIds: [] } },
    },
    { hasStartDate: true, hasStartTime: true },
  ],
  ["a message", messageForm, { body: "<p>Hello</p>", forumId: ID }, {}],
  [
    "an organisation",
    organizationForm,
    { organization: { name: "Acme" }, profile: { organizationId: ID, communityId: ID, name: "Acme" } },
    {},
  ],
  [
    "a person",
    peopleForm,
    { person: { _id: ID, firstName: "Ada" }, profile: { firstName: "Ada" }, email: "A@b.org" },
    { email: "a@b.org" },
  ],
  ["a registration", registrationSchema, { profile: {}, newPassword: "secret" }, {}],
  [
    "a poll with a new question",
    surveyFormSchema,
    { communityId: ID, editAttribute: question, attributes: [question], labelsByAttribute: { 0: [] } },
    {},
  ],
  [
    "surveys for a selection",
    surveyAssignFromEntitiesFormSchema,
    { selected: [ID] },
    { mode: "partial", excluded: [] },
  ],
  ["a survey that goes to the top", surveyMoveFormSchema, { surveyInstanceId: ID }, { position: 0 }],
])("%s is accepted, with nothing that its form does not have", (_, form, given, added) => {
  expect(form.parse(given)).toMatchObject({ ...given, ...added });
  // Puts one unknown key beside the sample and wants it reported by name. Only this fault is
  // looked for among those returned; others beside it would not fail the case.
  expect(form.errors({ ...given, undeclared: 1 })).toContainEqual({
    name: "undeclared",
    type: "keyNotInSchema",
    value: 1,
  });
});

// Each row has a form, the values and the faults as one text; an empty text means that the values
// are right. Several values sit just beyond a limit: "short" has five characters where six are
// needed, the first name has 101 where 100 are allowed, and position -1 is one below the minimum
// of 0. The message body "<p></p>" counts as missing although the text is not empty, because it
// shows nothing.
test.each<[Schema<object>, object, string]>([
  [
    ResetPassword,
    { password: "short", confirmPassword: "short" },
    "password: minString, confirmPassword: minString",
  ],
  [ResetPassword, { password: "secret", confirmPassword: "secret " }, "confirmPassword: passwordMismatch"],
  [OnlyPassword, {}, "password: required"],
  [forgotPasswordSchema, {}, "email: required"],
  [
    SignUpSchema,
    { email: "ada", password: "secret", firstName: "a".repeat(101) },
    "email: regEx, firstName: maxString, lastName: required",
  ],
  [fileFormSchema, { url: "https://files.example/a.pdf" }, "name: required"],
  [privateMeetingForm, { _startsAt: { date: "2030-05-01" } }, "_startsAt.time: required"],
  [messageForm, { body: "<p></p>", isPrivate: true }, "body: required, recipientsIds: required"],
  [
    filtersForm,
    { name: "A", key: "a", communityId: ID, widgetConfigIds: [ID] },
    "communityId: keyNotInSchema, widgetConfigIds: keyNotInSchema",
  ],
  [surveyUnassignFormSchema, { surveyInstanceId: ID }, "communityId: required"],
  [surveyMoveFormSchema, { surveyInstanceId: ID, position: -1 }, "position: minNumber"],
  [builtNotificationSchema, { ...notification, description: "Wet floor", onClick: () => undefined }, ""],
  [builtNotificationSchema, { ...notification, description: createElement("b") }, ""],
  [
    builtNotificationSchema,
    { ...notification, description: "" },
    "description: Invalid string for description",
  ],
  [builtNotificationSchema, { ...notification, description: 5 }, "description: Not a valid react element."],
  [
    builtNotificationSchema,
    { ...notification, description: "a", onClick: "alert()", actions: [{ type: "jump" }] },
    "onClick: expectedType, actions.0.type: notAllowed, actions.0.text: required",
  ],
])("%# a form that is filled in wrongly says where", (form, values, errors) => {
  // Joins the faults into one text in the order in which the schema reports them, so a missing
  // fault, one too many or another order fails the case. Faults in nested values carry their path,
  // as in "actions.0.text: required".
  expect(
    form
      .errors(values)
      .map(({ name, type }) => `${name}: ${type}`)
      .join(", "),
  ).toBe(errors);
});
