/*
 * Checks the rules behind the controls of meetings and people without drawing any component. Plain
 * objects with just the members that the rules read stand in for meetings and memberships, while
 * the last test builds real profile models and replaces the permission check. The tables pair a
 * situation with the texts or the answer expected of it, so a changed rule shows up as a named
 * row.
 */
import { openCache } from "imports/startup/client/open-cache";
import "korvessa-collections/collections";
import OrganizationProfile from "korvessa-collections/models/organizations/profile";
import PeopleProfile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import { doesNotHaveAccessToManage } from "korvessa-ui/components/shared/controls/helpers";
import { membershipState } from "korvessa-ui/components/shared/controls/membership-state";
import { mayWantToMeet } from "korvessa-ui/components/shared/controls/permissions";
import { handleNewMeeting } from "korvessa-ui/components/shared/controls/router-helpers";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { expect, test, vi } from "vitest";

openCache();

const no = (): boolean => false;
const yes = (): boolean => true;
/**
 * Capacity and closing are methods on a meeting, hence functions here. The variants below spread
 * this one and turn a single answer around, so each row differs from an open meeting only in what
 * it names.
 */
const free = { isOverCapacity: no, isClosedToNewcomers: no };
const full = { ...free, isOverCapacity: yes };
const closed = { ...free, isClosedToNewcomers: yes };
/**
 * Rows that spread this change one trait at a time. Their order of precedence matters too: the
 * waiting member also has the attendee role, yet must be told of the wait list.
 */
const attendee = { isWaitListed: false, includesAttendeeRole: yes };

test.each([
  ["a visitor", free, undefined, false, "Sign in to join"],
  ["a member", free, undefined, true, "Join"],
  ["a member, with a wait list", { ...full, enabledForWaitList: true }, undefined, true, "Join wait list"],
  ["a member, too late", full, undefined, true, "Full"],
  ["a member, once it is over for others", closed, undefined, true, ""],
  ["who took part, once it is over for others", closed, attendee, true, "Joined Leave"],
  ["who has joined", full, attendee, true, "Joined Leave"],
  ["who was there", free, { ...attendee, checkedInAt: new Date() }, true, "Checked in"],
  ["who waits", full, { ...attendee, isWaitListed: true }, true, "On the wait list Leave"],
  ["who has to come", { ...free, mandatory: true }, attendee, true, "For everybody"],
  ["who speaks", free, { ...attendee, includesAttendeeRole: no }, true, "Taking part"],
  ["anybody, once it is off", { ...free, canceledAt: new Date() }, attendee, true, "Canceled"],
])("%s is offered what is possible", (_, meeting, membership, isLoggedIn, expected) => {
  // Status and action are joined by a space and a missing one is dropped, so "Joined Leave" means
  // a status with a button, "Join" a button alone, and an empty text neither.
  const { status, action } = membershipState(meeting, membership, isLoggedIn);
  expect([status?.text, action?.text].filter(Boolean).join(" ")).toBe(expected);
});

const ALLOWED = { handoutsUploadAllowed: true, checkInAllowed: true };
const IN_PRIVATE = { isPrivate: true };

test.each([
  ["an administrator may, also without a part in it", { isAdmin: true, meeting: IN_PRIVATE }, false],
  ["whoever may check people in manages a public one", { checkInAllowed: true, meeting: {} }, false],
  ["whoever may nothing does not", { meeting: {} }, true],
  ["a private one is closed to who takes no part", { ...ALLOWED, meeting: IN_PRIVATE }, true],
])("managing a meeting: %s", (_, { meeting, ...access }, expected) => {
  // The membership is always undefined, so a private meeting can be managed here by administrators
  // alone, whatever permissions the row grants.
  const given = { ...access, community: {}, meeting: { ...meeting, getMembershipFor: () => undefined } };
  expect(doesNotHaveAccessToManage(given)).toBe(expected);
});

test("the form for a private meeting learns whom it is for, and whether to come back", () => {
  const push = vi.fn();
  // The first call only makes the click's handler; the second pair of brackets runs it.
  handleNewMeeting({ push }, "ada")();
  handleNewMeeting({ push }, "ada", true)();
  expect(push.mock.calls).toEqual([
    ["/meetings/private#/?recipientId=ada"],
    ["/meetings/private#/?backAfterSubmit=1&recipientId=ada"],
  ]);
});

test("exhibitors want to meet other organisations than their own", () => {
  // With every permission granted, only the organisations can make the two answers differ.
  vi.spyOn(getCollection(COLLECTIONS_NAMES.PERMISSIONS), "can").mockReturnValue(true);
  const member = new PeopleProfile({ _id: "tomas", staffOrganizationId: "rainwell" });
  const community = { isSomeFeatureEnabled: yes, allowWantToMeetOrganizations: true };
  const may = (organizationId: string) =>
    mayWantToMeet(community, "harbour", member, new OrganizationProfile({ _id: "p", organizationId }), true);
  // The member is staff of "rainwell", so that profile is refused and "curbside" is accepted.
  expect([may("rainwell"), may("curbside")]).toEqual([false, true]);
});
