/*
 * Calls the methods for joining, leaving and answering an invitation by name over test
 * connections, then reads the memberships collection to see what was written. One event with its
 * permissions and roles is set up while the module loads and serves all tests. Memberships are
 * emptied before each test, but meetings and community settings stay, so tests make their own
 * meetings or filter by meeting id, and a changed setting has to be put back.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import "imports/api/methods";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";
import { valuesOf } from "korvessa-utilities/constants/table";

const event = await TestEvent.start();
afterAll(() => event.stop());

const { COMMUNITIES, MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES } = COLLECTIONS_NAMES;
const { communityId, elsewhere } = event;
const { member, otherMember } = event.people;

event.allow({ can: CRUD.CREATE, target: TARGET_ROLES.MEETINGS_MEMBERSHIP, group: GROUPS.MEETINGS });
event.allow({
  can: CRUD.UPDATE,
  target: TARGET_ROLES.MEETINGS_PRIVATE_MEMBERSHIP,
  group: GROUPS.PRIVATE_MEETINGS,
});
/**
 * Maps each role key to the id of its stored role, so that expectations can be written in keys
 * while memberships hold ids. Only the speaker role is stored as not being a system role.
 */
const roles = new Map(
  valuesOf(ROLES_KEYS).map((key) => [
    key,
    event.store(MEETINGS_ROLES, { communityId, key, name: key, isSystem: key !== ROLES_KEYS.SPEAKER }),
  ]),
);
const rolesIds = (key: RoleKey) => [roles.get(key)];

const memberships = () => getCollection(MEETINGS_MEMBERSHIPS);
const meeting = (fields: object = {}) => event.store(MEETINGS, { communityId, name: "Talk", ...fields });
/**
 * Builds the argument for joining. The person and the meeting stand in both selector and changes,
 * while extra fields go into changes alone, so they cannot alter which membership is looked up.
 */
const seat = (meetingId: string, { personId } = member, more = {}) => {
  const own = { personId, meetingId };
  return { selector: own, changes: { ...own, ...more }, communityId };
};
/**
 * Reads every membership without a filter, which gives a usable answer only because the table is
 * emptied before each test.
 */
const stored = () =>
  memberships()
    .find({})
    .map(({ personId, isWaitListed }) => [personId, isWaitListed]);

// The void keeps the hook from returning anything, since Vitest would take a returned function for
// a cleanup step.
beforeEach(() => void memberships().table.remove({}));

test("the last free seat goes to the first, and the second waits where there is a list", async () => {
  const [first, second] = [await event.connect("member"), await event.connect("otherMember")];
  const withList = meeting({ capacity: 1, enabledForWaitList: true });
  const join = "meetings/memberships#upsert";
  expect(await first.call(join, seat(withList))).toMatchObject({ result: { isWaitListed: false } });
  expect(await second.call(join, seat(withList, otherMember))).toMatchObject({
    result: { isWaitListed: true },
  });
  expect(stored()).toEqual([
    [member.personId, false],
    [otherMember.personId, true],
  ]);

  // The same single seat without a wait list: the second person is now refused instead of being
  // stored as waiting.
  const withoutList = meeting({ capacity: 1 });
  await first.call(join, seat(withoutList));
  expect(await second.call(join, seat(withoutList, otherMember))).toMatchObject({
    error: {
      error: "not-allowed",
      reason: "This meeting is filled to capacity and may not be added to your agenda.",
      details: { meetingId: withoutList },
    },
  });
  // Whoever has the seat may ask for it again.
  const again = await first.call(join, seat(withoutList));
  expect(again).toMatchObject({ result: { numberAffected: 1 } });
  // The wait list flag is read back only for a newly inserted membership. Asking again updates the
  // existing one, so the answer carries the count but no flag.
  expect(again["result"]).not.toHaveProperty("isWaitListed");
  expect(memberships().find({ meetingId: withoutList }).count()).toBe(1);
});

test("what is left for those who took part keeps its door shut once it is over, except to administrators", async () => {
  // Months count from zero, so both meetings began in February 2020. The member joins one of them
  // before the restriction is switched on, which makes having a seat the only difference between
  // them.
  const [over, held] = [meeting({ startsAt: new Date(2020, 1) }), meeting({ startsAt: new Date(2020, 1) })];
  const client = await event.connect("member");
  const administrator = await event.connect("administrator");
  const join = "meetings/memberships#upsert";
  await client.call(join, seat(held));
  event.change(COMMUNITIES, communityId, { restrictContentAfterMeeting: true });
  const refused = { error: { error: "not-allowed", details: { meetingId: over } } };
  expect(await client.call(join, seat(over))).toMatchObject(refused);
  expect(stored()).toEqual([[member.personId, false]]);
  // Somebody who is coming already skips the checks for an open meeting and a free seat, so the
  // restriction does not reach them.
  expect(await client.call(join, seat(held))).toMatchObject({ result: { numberAffected: 1 } });
  await administrator.call(join, seat(over, otherMember));
  // Puts the shared community back for later tests, and shows that the same member gets in once
  // the restriction is gone. The count of 2 is this member and the one whom the administrator
  // added.
  event.change(COMMUNITIES, communityId, { restrictContentAfterMeeting: false });
  await client.call(join, seat(over));
  expect(memberships().find({ meetingId: over }).count()).toBe(2);
});

test("nobody puts a session on their agenda that was called off meanwhile", async () => {
  const meetingId = meeting({ canceledAt: new Date() });
  const client = await event.connect("member");
  expect(await client.call("meetings/memberships#upsert", seat(meetingId))).toMatchObject({
    error: { error: "not-allowed", reason: "This session has been canceled." },
  });
  expect(stored()).toEqual([]);
});

test("a member leaves meetings, and takes nobody with them", async () => {
  // Two people in two meetings make four memberships, stored directly so that the test depends on
  // leaving alone.
  const [one, other] = [meeting(), meeting()];
  for (const { personId } of [member, otherMember])
    for (const meetingId of [one, other])
      event.store(MEETINGS_MEMBERSHIPS, { communityId, personId, meetingId });
  const leave = "meetings/memberships#destroy";
  const client = await event.connect("member");
  const { personId } = member;
  await client.call(leave, { personId, meetingIds: [one], communityId });
  // An empty list must take nothing away, rather than being read as the whole agenda.
  await client.call(leave, { personId, meetingIds: [], communityId });
  expect(
    memberships()
      .find({ personId })
      .map(({ meetingId }) => meetingId),
  ).toEqual([other]);
  const administrator = await event.connect("administrator");
  // The administrator names the member, but the method removes only the caller's own memberships
  // and the administrator has none here. Of the four, just the one that the member left is gone,
  // hence 3.
  await administrator.call(leave, { personId, meetingIds: [other], communityId });
  expect(memberships().find({}).count()).toBe(3);
  // Whoever was there keeps their attendance.
  memberships().update({ personId, meetingId: other }, { $set: { checkedInAt: new Date() } });
  expect(await client.call(leave, { personId, meetingIds: [other], communityId })).toMatchObject({
    error: { error: "not-allowed" },
  });
  expect(memberships().find({ personId }).count()).toBe(1);
});

/**
 * The table of cases below is built while the module loads, before any hook or test runs, so its
 * meetings have to be stored here. They outlast the emptying of memberships.
 */
const privateMeeting = meeting({ isPrivate: true });
const session = meeting();

// The cases stop at different stages: the caller's rights, the argument's shape, or the search for
// the meeting. A private meeting without an invitation gives the same error as one from another
// event, so the answer does not reveal that it exists.
test.each([
  { what: "a visitor", role: undefined, argument: seat(session), error: "permission-denied" },
  { what: "for somebody else", role: "otherMember", argument: seat(session), error: "permission-denied" },
  {
    what: "a meeting of another event",
    role: "member",
    argument: seat(event.store(MEETINGS, { communityId: elsewhere.communityId })),
    error: "not-found",
  },
  {
    what: "a private meeting without an invitation",
    role: "member",
    argument: seat(privateMeeting),
    error: "not-found",
  },
  {
    what: "a condition in place of a meeting",
    role: "member",
    argument: { ...seat(session), selector: { personId: member.personId, meetingId: { $ne: "" } } },
    error: "validation-error",
  },
] as const)("joining, $what: $error, and nothing is written", async ({ role, argument, error }) => {
  const client = await event.connect(role);
  expect(await client.call("meetings/memberships#upsert", argument)).toMatchObject({ error: { error } });
  expect(stored()).toEqual([]);
});

test("a member comes as a listener, whatever they say; an administrator names speakers", async () => {
  const asSpeaker = { rolesIds: rolesIds(ROLES_KEYS.SPEAKER) };
  // Joins as the same person each time and changes only who is calling. Every call gets a fresh
  // meeting, so looking up by meeting id finds the one membership just made.
  const join = async (role: Role, meetingId: string) => {
    const client = await event.connect(role);
    await client.call("meetings/memberships#upsert", seat(meetingId, member, asSpeaker));
    return memberships().findOne({ meetingId })?.rolesIds;
  };
  expect(await join("member", meeting())).toEqual(rolesIds(ROLES_KEYS.ATTENDEE));
  expect(await join("administrator", meeting())).toEqual(rolesIds(ROLES_KEYS.SPEAKER));
});

test("an invitation is answered by whom it is for, and nobody makes themselves a speaker", async () => {
  const invite = (meetingId: string, { personId } = member) =>
    event.store(MEETINGS_MEMBERSHIPS, {
      communityId,
      personId,
      meetingId,
      rolesIds: rolesIds(ROLES_KEYS.UNRESPONDED),
    });
  // Three unanswered invitations: the member's own, somebody else's to the same private meeting,
  // and the member's own to a meeting that is not private.
  const [own, foreign, listening] = [
    invite(privateMeeting),
    invite(privateMeeting, otherMember),
    invite(session),
  ];
  const client = await event.connect("member");
  // Gives back either the error code or the number of changed memberships, so that each
  // expectation below compares a single value.
  const answer = async (membershipId: string, roleKey: RoleKey, meetingId = privateMeeting) => {
    const argument = { membershipId, meetingId, roleKey, communityId };
    const { result, error } = await client.call("meetings/memberships#updateRole", argument);
    return error ? Object(error).error : result;
  };
  expect(await answer(own, ROLES_KEYS.ATTENDEE)).toBe(1);
  expect(memberships().findOne(own)?.rolesIds).toEqual(rolesIds(ROLES_KEYS.ATTENDEE));
  // Whose invitation it is comes from the stored membership, not from the argument, so naming
  // another person's id does not help.
  expect(await answer(foreign, ROLES_KEYS.DECLINED)).toBe("permission-denied");
  expect(await answer(own, ROLES_KEYS.SPEAKER)).toBe("permission-denied");
  expect(await answer(listening, ROLES_KEYS.ATTENDEE, session)).toBe("permission-denied");
  // Here the membership belongs to the open session but the argument names the private meeting.
  // The two disagree, so nothing changes and the answer is 0, without an error.
  expect(await answer(listening, ROLES_KEYS.ATTENDEE)).toBe(0);
  for (const id of [foreign, listening])
    expect(memberships().findOne(id)?.rolesIds).toEqual(rolesIds(ROLES_KEYS.UNRESPONDED));
  // The member has accepted by now, so the exception for those who declined does not apply. The
  // meeting stays canceled for any test added below.
  event.change(MEETINGS, privateMeeting, { canceledAt: new Date() });
  expect(await answer(own, ROLES_KEYS.ATTENDEE)).toBe("not-allowed");
});

// A case without a result expects the acceptance to be refused. Only where the other person is
// still coming can the member's change of mind bring the meeting back.
test.each([
  { what: "that is off since they declined", other: ROLES_KEYS.ATTENDEE, result: 1 },
  { what: "that whoever had asked for it has called off", other: ROLES_KEYS.CANCELED },
  { what: "that others have called off before", other: ROLES_KEYS.ATTENDEE, isCanceled: true },
])("whoever declines a private meeting $what, and then accepts it", async ({ other, isCanceled, result }) => {
  // The meeting starts 3,600,000 milliseconds from now, which is one hour ahead, so it is not over
  // when the answers arrive.
  const meetingId = meeting({ isPrivate: true, startsAt: new Date(Date.now() + 3_600_000), duration: 30 });
  const [own] = [[member, ROLES_KEYS.ATTENDEE] as const, [otherMember, other] as const].map(
    ([{ personId }, key]) =>
      event.store(MEETINGS_MEMBERSHIPS, { communityId, personId, meetingId, rolesIds: rolesIds(key) }),
  );
  if (isCanceled) event.change(MEETINGS, meetingId, { canceledAt: new Date() });
  const client = await event.connect("member");
  const answer = (roleKey: RoleKey) =>
    client.call("meetings/memberships#updateRole", { membershipId: own, meetingId, roleKey, communityId });
  // With the meeting canceled beforehand, this answer is refused too, because the member has not
  // declined yet. In the other two cases it is this answer that calls the meeting off.
  await answer(ROLES_KEYS.DECLINED);
  expect(getCollection(MEETINGS).findOne(meetingId)?.canceledAt).toBeInstanceOf(Date);
  expect(await answer(ROLES_KEYS.ATTENDEE)).toMatchObject(
    result ? { result } : { error: { error: "not-allowed", reason: "This meeting has been canceled." } },
  );
  // Accepting with a result of 1 must also clear the cancellation; where the acceptance was
  // refused, the date has to be there still.
  expect(Boolean(getCollection(MEETINGS).findOne(meetingId)?.canceledAt)).toBe(!result);
});
