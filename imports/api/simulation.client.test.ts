/*
 * Runs the methods as the browser does before the server answers, and looks at what they leave in
 * the local tables. No server takes part: store puts in what subscriptions would have brought, and
 * simulate runs a method within an invocation marked as a simulation. The ids stay the same
 * throughout, while the documents are set up anew before each test. Whether the browser counts as
 * online decides what some methods do.
 */
import "imports/api/methods";
import "korvessa-collections/collections";
import { Cache } from "korvessa-platform/cache/cache";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import { callHere } from "korvessa-platform/methods/call-here";
import { Invocation, runFor } from "korvessa-platform/methods/invocation";
import { randomId } from "korvessa-platform/random";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { isOnline, setOnline } from "korvessa-utilities/lib/offline/offline";
import { beforeEach, expect, test, vi } from "vitest";

const NAMES = COLLECTIONS_NAMES;
const ids = { communityId: randomId(), personId: randomId(), userId: randomId(), otherId: randomId() };
const { communityId, personId, userId, otherId } = ids;

/** What the subscriptions have brought. */
const store = (name: CollectionName, fields: Fields): string => {
  // A given _id is kept so that documents can refer to each other; otherwise a new one is made.
  // The community comes first in the insert, so the fields may name another.
  const _id = typeof fields["_id"] === "string" ? fields["_id"] : randomId();
  getCollection(name).table.insert({ communityId, ...fields, _id });
  return _id;
};

/**
 * The community is added last and wins over one in the argument. The context has no connection,
 * and its two functions do nothing, as there is no session to act on.
 */
const simulate = (name: string, argument: object): unknown => {
  const context = { userId, connection: null, isSimulation: true, setUserId() {}, unblock() {} };
  const invocation = new Invocation(context);
  return runFor(invocation, () => callHere(name, [{ ...argument, communityId }]));
};

const beOnline = (isNowOnline: boolean): void => {
  setOnline(isNowOnline);
  isOnline({ reactive: true });
};

beforeEach(() => {
  vi.spyOn(console, "log").mockReturnValue(undefined);
  vi.spyOn(console, "warn").mockReturnValue(undefined);
  // The new cache must be in place before the first store, or the documents would go into the
  // tables of the test before.
  keepDocumentsIn(new Cache());
  beOnline(true);
  store(NAMES.COMMUNITIES, { _id: communityId, features: ["MEETINGS_PRIVATE", "WANT_TO_MEET"] });
  store(NAMES.PEOPLE, { _id: personId, userId });
  const attendee = store(NAMES.PERMISSIONS_ROLES, { name: SOURCE_ROLES.ATTENDEE });
  store(NAMES.PEOPLE_PROFILES, { personId, rolesIds: [attendee], membership: {} });
  // The other person has a profile but no roles, as the tests just need somebody to meet.
  store(NAMES.PEOPLE_PROFILES, { personId: otherId, membership: {} });
  // Makes a role to act on and a permission that lets attendees do everything in CRUD to it within
  // the group. Methods that check rights find these in the local tables, as they would in a
  // browser.
  const allow = (target: string, group: string): void => {
    const targetIds = [store(NAMES.PERMISSIONS_ROLES, { name: target })];
    store(NAMES.PERMISSIONS, { sourceIds: [attendee], targetIds, can: Object.values(CRUD), group });
  };
  allow(TARGET_ROLES.MEETINGS_MEMBERSHIP, GROUPS.MEETINGS);
  allow(TARGET_ROLES.MEETINGS_PRIVATE_MEMBERSHIP, GROUPS.PRIVATE_MEETINGS);
  allow(TARGET_ROLES.WANT_TO_MEET, GROUPS.PRIVATE_MEETINGS);
  // The key serves as the name as well, so that keysOf can tell the roles of a membership by their
  // keys.
  for (const key of Object.values(ROLES_KEYS)) store(NAMES.MEETINGS_ROLES, { key, name: key });
});

const memberships = () => getCollection(NAMES.MEETINGS_MEMBERSHIPS);
/**
 * Gives one list of role keys for each membership found: [["attendee"]] is one membership with one
 * role, and [] means that there is no membership.
 */
const keysOf = (selector: Fields) =>
  memberships()
    .find(selector)
    .map((membership) => membership.getRoles().map(({ key }) => key));

test("joining, leaving and answering show before the server has answered", () => {
  const meetingId = store(NAMES.MEETINGS, { name: "Talk" });
  const own = { personId, meetingId };
  simulate("meetings/memberships#upsert", { selector: own, changes: own });
  expect(keysOf(own)).toEqual([["attendee"]]);
  simulate("meetings/memberships#destroy", { personId, meetingIds: [meetingId] });
  expect(keysOf(own)).toEqual([]);

  const invited = { personId, meetingId: store(NAMES.MEETINGS, { name: "Coffee", isPrivate: true }) };
  // The membership is stored without a role, so "declined" below can only come from the simulated
  // answer.
  const membershipId = store(NAMES.MEETINGS_MEMBERSHIPS, invited);
  // personId is set to undefined after the spread, so the membership is named by its own id and
  // not by the person.
  simulate("meetings/memberships#updateRole", {
    ...invited,
    personId: undefined,
    membershipId,
    roleKey: "declined",
  });
  expect(keysOf(invited)).toEqual([["declined"]]);
});

test("a profile changes at once", () => {
  const profiles = getCollection(NAMES.PEOPLE_PROFILES);
  simulate("person.update", { selector: { _id: personId }, changes: { profile: { firstName: "Ada" } } });
  simulate("person.register", {});
  // Both calls change the same profile, and the name from the first must survive the second.
  expect(profiles.findOne({ personId })).toMatchObject({ firstName: "Ada", membership: { isVisible: true } });
});

test("messages and wishes wait for the server, and show at once while there is none", () => {
  const doc = { body: "<p>Hello</p>", forumId: store(NAMES.MESSAGES_FORUMS, {}) };
  const wish = { requesterId: personId, requesteeId: otherId, requesteeType: "PERSON", communityId };
  // Sends one message and one wish, and returns how many of each the tables then hold.
  const send = () => {
    simulate("messages/messages#create", { doc });
    simulate("meetings/wantToMeet#create", { doc: wish });
    return [NAMES.MESSAGES, NAMES.WANT_TO_MEET].map((name) => getCollection(name).find({}).count());
  };
  // Online both counts stay at 0, since the documents are to come from the server. Offline the
  // same calls leave one of each.
  expect(send()).toEqual([0, 0]);
  beOnline(false);
  expect(send()).toEqual([1, 1]);

  // What is answered shows its replies where it counts some.
  const messages = getCollection(NAMES.MESSAGES);
  const parentId = messages.findOne({})?._id;
  // The browser is still offline here, so the reply is stored at once and raises the count of its
  // parent to 1.
  simulate("messages/messages#create", { doc: { ...doc, parentId } });
  expect(messages.findOne(parentId)?.messagesCount).toBe(1);
});

test("notifications go at once, and a phone without a connection reads codes by itself", () => {
  store(NAMES.NOTIFICATIONS, { recipientPersonId: personId, type: "lead" });
  store(NAMES.NOTIFICATIONS, { recipientPersonId: personId, type: "campaign" });
  simulate("notifications/notifications#clear", {});
  // Clearing without an id removes the lead and leaves the campaign.
  expect(getCollection(NAMES.NOTIFICATIONS).find({}).fetch()).toMatchObject([{ type: "campaign" }]);

  const decoded = store(NAMES.MEETINGS, { name: "Talk" });
  // What a code holds is here simply the id of a meeting. Online the scan gives null and leaves
  // the work to the server; offline it checks the person in and makes a membership.
  const scan = () => simulate("scanner#scan", { decoded });
  expect(scan()).toBe(null);
  beOnline(false);
  expect(scan()).toMatchObject({ isFastScan: true, fastScanMessage: 'You are checked-in into "Talk".' });
  expect(keysOf({ personId, meetingId: decoded })).toEqual([["attendee"]]);
  // This id belongs to a person and not to a meeting, so even offline the scan gives no result.
  expect(simulate("scanner#scan", { decoded: otherId })).toBe(null);
});

test("what only the server can do, and what the browser does not know, is left to the server", () => {
  // The forms that an answer may take when the simulation did nothing. toContainEqual compares by
  // content, so a new empty object counts too.
  const nothing = [null, undefined, {}];
  for (const [name, argument] of [
    ["users.checkOrCreateProfile", {}],
    ["users.generateLoginUrl", { userId }],
    ["users.signUp", { email: "ada@example.org", password: "first password" }],
    ["person.firstSignedInAt", {}],
    ["getScopeByDomain", { domain: "event.example" }],
    ["messages/message#destroy", { messageId: randomId() }],
    ["surveys/surveysInstances#answer", { surveyInstanceId: randomId(), answersByAttributeKey: {} }],
    ["people/profiles#toggleIsInBooth", { isInBooth: true }],
    ["statistics/statistics#persistEvent", { type: "PAGE_VIEW" }],
  ] as const)
    expect(nothing).toContainEqual(simulate(name, argument));
  // Without the person's document the browser cannot tell who is calling, and the meeting's id is
  // unknown to it as well. Joining must then leave no membership behind.
  getCollection(NAMES.PEOPLE).table.remove({});
  const own = { personId, meetingId: randomId() };
  expect(nothing).toContainEqual(simulate("meetings/memberships#upsert", { selector: own, changes: own }));
  expect(memberships().find({}).count()).toBe(0);
});
