/*
 * Exercises the staff of a booth: adding and removing members, editing the booth's profile,
 * switching people to take calls, and the helpers that pick responders and sessions. The tests
 * share one event and its people, and only the memberships are reset between them, so profile
 * changes made by one test can still be there in the next. Refusals are compared as strings
 * because the call helper answers an error's code where a result would stand.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import "korvessa-api/api/organizations/profiles/members";
import "korvessa-api/api/organizations/profiles/update";
import "korvessa-api/api/people/profiles/toggle-is-talk-now-staff";
import {
  findAllTalkNowSessions,
  findNextOrCurrentTalkNowSession,
  getAssignedResponderIds,
  getTalkNowStaffMemberIds,
  setInBoothStaffAvailability,
} from "korvessa-api/api/organizations/talk-now/helpers";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

const event = await TestEvent.start();
afterAll(() => event.stop());

const {
  MEETINGS,
  ORGANIZATIONS,
  ORGANIZATIONS_MEMBERSHIPS,
  ORGANIZATIONS_PROFILES,
  ORGANIZATIONS_TALK_NOW,
  PEOPLE_PROFILES,
  USERS,
} = COLLECTIONS_NAMES;
const { communityId, organizationId, elsewhere } = event;
const { member, otherMember, staff, memberElsewhere } = event.people;

event.allow({ can: CRUD.UPDATE, target: TARGET_ROLES.ORGANIZATION_EDIT, group: GROUPS.PAGES });

const call = event.call.bind(event);
const people = () => getCollection(ORGANIZATIONS_MEMBERSHIPS).getPeopleIds({ organizationId, communityId });
const profileOf = ({ personId }: Readonly<{ personId: string }>) =>
  getCollection(PEOPLE_PROFILES).findOne({ personId, communityId });

// Leaves a single membership, that of the staff person, so each test can count from one.
beforeEach(() => {
  const { personId } = staff;
  getCollection(ORGANIZATIONS_MEMBERSHIPS).table.remove({});
  event.store(ORGANIZATIONS_MEMBERSHIPS, { communityId, organizationId, personId });
});

test("staff add colleagues by person or address, and take them off again", async () => {
  const emails = [{ address: "ada@example.org" }];
  getCollection(USERS).table.update({ _id: member.userId }, { $set: { emails } });
  event.change(PEOPLE_PROFILES, member.profileId, { firstName: "Ada", lastName: "Lovelace" });
  const add = (role: Role, given: object) =>
    call(role, "organizations/profile#addMember", { organizationId, ...given });
  // The address is stored in small letters and asked for in capitals: it must still find Ada,
  // while the other comes back as unknown just as it was typed.
  const addresses = ["ADA@example.org", "nobody@example.org"];
  // A mistyped address among others is told.
  expect(await add("staff", { emails: addresses })).toEqual({
    names: ["Ada Lovelace"],
    unknown: ["nobody@example.org"],
    awaited: [],
  });
  // The chosen person outweighs the addresses, so only otherMember is added here. Ada is in the
  // list below because of the call before.
  await add("staff", { selectedPersonId: otherMember.personId, emails: addresses });
  expect(people()).toEqual([staff, member, otherMember].map(({ personId }) => personId));
  expect(profileOf(member)?.staffOrganizationId).toBe(organizationId);

  // When not one address finds somebody, the call fails instead of answering a list of unknown
  // ones.
  expect(await add("staff", { emails: ["x@example.org", "y@example.org"] })).toBe(
    'Nobody was found registered with this email "x@example.org,y@example.org"',
  );
  // The lookup asks for the caller's account as well as the id, so a person from elsewhere is not
  // found.
  expect(await add("staff", { selectedPersonId: memberElsewhere.personId })).toBe("not-found");
  expect(await add("memberElsewhere", { selectedPersonId: memberElsewhere.personId })).toBe(
    "permission-denied",
  );
  const remove = { organizationId, personId: member.personId };
  expect(await call("memberElsewhere", "organizations/profile#removeMember", remove)).toBe(
    "permission-denied",
  );
  expect(people()).toHaveLength(3);
  await call("staff", "organizations/profile#removeMember", remove);
  expect(people()).toHaveLength(2);
  // Taking somebody off must also clear the booth from the profile, where adding had set it.
  expect(profileOf(member)?.staffOrganizationId).toBeUndefined();
});

test("nobody takes the staff of other booths; whom the organisers place at one works there from then on", async () => {
  const rival = event.store(ORGANIZATIONS, { accountId: event.accountId });
  event.store(ORGANIZATIONS_PROFILES, { organizationId: rival, communityId });
  const booths = getCollection(ORGANIZATIONS_MEMBERSHIPS);
  booths.addMembers({ communityId, organizationId: rival, peopleIds: [otherMember.personId] });
  const { administrator } = event.people;
  const add = (role: Role, { personId }: Readonly<{ personId: string }>) =>
    call(role, "organizations/profile#addMember", { organizationId, selectedPersonId: personId });
  // Three different reasons give the same code: the first works for the rival booth, the second
  // administers the event, and the third is on this staff already.
  for (const person of [otherMember, administrator, staff])
    expect(await add("staff", person)).toBe("not-allowed");
  expect(people()).toEqual([staff.personId]);
  expect([otherMember, administrator].map((one) => profileOf(one)?.staffOrganizationId)).toEqual([
    rival,
    undefined,
  ]);
  // The same request from an administrator moves the person: the profile names the new booth, and
  // the rival's membership is gone.
  await add("administrator", otherMember);
  expect(profileOf(otherMember)?.staffOrganizationId).toBe(organizationId);
  expect(booths.getPeopleIds({ organizationId: rival, communityId })).toEqual([]);
});

test("staff say how their organisation looks, not what it has booked or whose profile it is", async () => {
  const profiles = getCollection(ORGANIZATIONS_PROFILES);
  const _id = profiles.findOne({ organizationId })?._id ?? "";
  // Carries fields that staff may not set, among them another organisation and another event, to
  // see that they are dropped or overruled.
  const profile = {
    _id,
    name: "Harbour Cranes",
    enabledForLeadRetrieval: true,
    organizationId: "anotherAnother234",
    communityId: elsewhere.communityId,
  };
  const update = (role: Role, given = {}) =>
    call(role, "organizations/profile#update", { profile: { ...profile, ...given } });
  // A query object in place of an id finds no profile, so there is no organisation whose staff the
  // caller could be.
  expect([await update("member"), await update("staff", { _id: { $ne: "" } })]).toEqual([
    "permission-denied",
    "permission-denied",
  ]);
  expect(profiles.findOne(_id)?.name).toBeUndefined();
  expect(await update("staff")).toBe(1);
  expect(profiles.findOne(_id)).toMatchObject({ name: "Harbour Cranes", organizationId, communityId });
  expect(profiles.findOne(_id)?.enabledForLeadRetrieval).toBeUndefined();

  // A colleague who has yet to join the event keeps no administrator out.
  event.store(ORGANIZATIONS_MEMBERSHIPS, { communityId, organizationId, personId: memberElsewhere.personId });
  expect(await update("administrator", { name: "Harbour Cranes" })).toBe(1);

  // Two of them write at the same time.
  const write = (name: string, read: string) =>
    call("staff", "organizations/profile#update", { profile: { _id, name }, basedOn: { name: read } });
  // The first write has read the name that is still stored, so it passes. The second has read the
  // same one, but by then Harbour Lifts is stored, and it is refused.
  expect(await write("Harbour Lifts", "Harbour Cranes")).toBe(1);
  expect(await write("Harbour Hooks", "Harbour Cranes")).toBe("not-allowed");
  expect(profiles.findOne(_id)?.name).toBe("Harbour Lifts");
});

test("staff answer calls for their own booth alone", async () => {
  const toggle = (role: Role, { personId }: Readonly<{ personId: string }>) =>
    call(role, "people/profiles#toggleIsTalkNowStaff", { personId, isTalkNowStaff: true });
  const profiles = getCollection(PEOPLE_PROFILES).table;
  // Puts otherMember's profile at another organisation, so that the staff's request below concerns
  // somebody who isn't theirs.
  profiles.update({ personId: otherMember.personId }, { $set: { staffOrganizationId: "anotherAnother234" } });
  expect(await toggle("member", staff)).toBe("not-allowed");
  await toggle("staff", staff);
  expect(await toggle("staff", otherMember)).toBe("not-allowed");
  expect(getTalkNowStaffMemberIds(organizationId)).toEqual([staff.personId]);
  expect(profileOf(otherMember)?.membership?.isTalkNowStaff).toBeUndefined();
  expect(setInBoothStaffAvailability({ communityId })).toBe(1);
  await toggle("administrator", otherMember);
  expect(profileOf(otherMember)?.membership?.isTalkNowStaff).toBe(true);
});

test("open calls keep people busy while they wait; sessions come by their end", () => {
  const now = Date.now();
  // Counts seconds back from one fixed moment; negative numbers lie in the future.
  const ago = (seconds: number) => new Date(now - 1000 * seconds);
  const ring = (fields: object) =>
    event.store(ORGANIZATIONS_TALK_NOW, { communityId, organizationId, personId: "visitor", ...fields });
  // With the usual wait, calls made 60 and 70 seconds ago still hold people, and one made 100
  // seconds ago doesn't until the wait is raised to 120. Eve's has been responded to, so it no
  // longer waits.
  ring({ createdAt: ago(60), responderId: "ann" });
  ring({ createdAt: ago(70), personId: "other" });
  ring({ createdAt: ago(100), responderId: "bob" });
  ring({ createdAt: ago(10), responderId: "eve", respondedAt: ago(5) });
  const community = { _id: communityId };
  // Both ends of a waiting call are busy, the responder named before the caller. The visitor
  // appears once despite having several calls.
  expect(getAssignedResponderIds({ community, organizationId })).toEqual(["ann", "visitor", "other"]);
  const patient = { ...community, talkNowStaffWaitPeriod: 120 };
  expect(getAssignedResponderIds({ community: patient, organizationId })).toContain("bob");

  const session = (startsAt: number, endsAt: number, more = {}) =>
    event.store(MEETINGS, {
      communityId,
      isTalkNow: true,
      startsAt: ago(startsAt),
      _endsAt: ago(endsAt),
      ...more,
    });
  // In seconds from now, later runs from 50 to 90, running from -50 to 10, and past from -90 to
  // -60.
  const [later, running, past] = [session(-50, -90), session(50, -10), session(90, 60)];
  // This one is under way too and ends sooner, in 5 seconds against 10, so it would be found first
  // if private sessions counted.
  session(5, -5, { isPrivate: true });
  expect(findNextOrCurrentTalkNowSession({ communityId })?._id).toBe(running);
  const ids = (onlyFuture: boolean) =>
    findAllTalkNowSessions({ communityId, onlyFuture }).map(({ _id }) => _id);
  // Sorting by end gives past, running, later, which isn't the order of storing. With onlyFuture,
  // a session that has begun is left out even though it hasn't ended.
  expect([ids(false), ids(true)]).toEqual([[past, running, later], [later]]);
});
