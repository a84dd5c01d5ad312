/*
 * Calls the server methods for meetings and for wish lists as people of different roles, then
 * reads the collections to see what was really stored. A call gives back the method's result or
 * the code of its error, so both are compared in the same way. The event, its people, roles and
 * permissions are set up once and shared, while meetings, memberships and wishes are emptied
 * before each test. A test that changes the community's features has to put them back.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import "korvessa-api/api/meetings/methods/create";
import "korvessa-api/api/meetings/methods/update";
import "korvessa-api/api/meetings/want-to-meet/create";
import "korvessa-api/api/meetings/want-to-meet/remove";
import "korvessa-api/api/meetings/want-to-meet/update-order";
import { fakeVideoService } from "korvessa-collections/collections/meetings/testing/video-service";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { valuesOf } from "korvessa-utilities/constants/table";

const event = await TestEvent.start();
afterAll(() => event.stop());

const { COMMUNITIES, MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES, WANT_TO_MEET } = COLLECTIONS_NAMES;
const { communityId, elsewhere } = event;
const { member, otherMember, staff, memberElsewhere } = event.people;
const group = GROUPS.PRIVATE_MEETINGS;

const features = [COMMUNITY_FEATURES.MEETINGS_PRIVATE.value, COMMUNITY_FEATURES.WANT_TO_MEET.value];
// Meeting by video is left out of these features, so only the test that adds it needs a video
// service.
getCollection(COMMUNITIES).table.update({ _id: communityId }, { $set: { features, timeZone: "UTC" } });
event.allow({ can: CRUD.CREATE, target: TARGET_ROLES.MEETINGS_PRIVATE_MEMBERSHIP, group });
event.allow({ can: CRUD.READ, target: TARGET_ROLES.MEETINGS_PRIVATE_EDIT, group });
event.allow({ can: CRUD.CREATE, target: TARGET_ROLES.WANT_TO_MEET, group });
event.allow({ can: CRUD.DESTROY, target: TARGET_ROLES.WANT_TO_MEET, group });
// Every role is named by its key, so the tests can find roles by key and compare people by it. The
// speaker's is the only one that is not a system role.
for (const key of valuesOf(ROLES_KEYS))
  event.store(MEETINGS_ROLES, { communityId, key, name: key, isSystem: key !== ROLES_KEYS.SPEAKER });

const call = event.call.bind(event);
const meetings = () => getCollection(MEETINGS);
const memberships = () => getCollection(MEETINGS_MEMBERSHIPS);
/**
 * Maps each person in a meeting to the key of their first role, so one comparison shows who takes
 * part and how they have answered.
 */
const peopleOf = (meetingId: unknown) =>
  Object.fromEntries(
    memberships()
      .find({ meetingId })
      .map((membership) => [membership.personId, membership.getRoles()[0]?.key]),
  );
const create = (doc: object, role: Role = "member") => call(role, "meetings/meetings#create", { doc });
const update = (_id: unknown, changes: object, role: Role = "member") =>
  call(role, "meetings/meetings#update", { selector: { _id }, changes });

beforeEach(() => {
  for (const name of [MEETINGS, MEETINGS_MEMBERSHIPS, WANT_TO_MEET]) getCollection(name).table.remove({});
});

/**
 * Months count from zero, so this is 1 May of next year at 09:00 UTC, which lies ahead whenever
 * the tests run.
 */
const startsAt = new Date(Date.UTC(new Date().getUTCFullYear() + 1, 4, 1, 9));
const coffee = { name: "Coffee", startsAt, duration: 30 };

test("a member asks others to a private meeting; they keep their answers when it changes", async () => {
  // The maker also sends fields that are not theirs to set. The meeting is private all the same,
  // mandatory is dropped, and the empty rolesIds do not keep the other member from starting as
  // unresponded. The maker is on the list of recipients too, but counts as the requestor.
  const meetingId = await create({
    ...coffee,
    recipientsIds: [member.personId, otherMember.personId],
    isPrivate: false,
    mandatory: true,
    _peopleRoles: { [otherMember.personId]: { rolesIds: [] } },
  });
  expect(meetings().findOne(String(meetingId))).toMatchObject({
    name: "Coffee",
    isPrivate: true,
    communityId,
  });
  expect(meetings().findOne(String(meetingId))?.mandatory).toBeUndefined();
  expect(peopleOf(meetingId)).toEqual({
    [member.personId]: ROLES_KEYS.REQUESTOR,
    [otherMember.personId]: ROLES_KEYS.UNRESPONDED,
  });

  const rolesIds = getCollection(MEETINGS_ROLES).findRolesIdsByKey([communityId], ROLES_KEYS.ATTENDEE);
  // The answer is written straight to the table, as if the other member had accepted. The next
  // change must leave it alone.
  memberships().table.update({ personId: otherMember.personId }, { $set: { rolesIds } });
  // The requestor is missing from this list and stays nevertheless; the staff member is new and
  // starts as unresponded.
  const recipientsIds = [otherMember.personId, staff.personId];
  expect(await update(meetingId, { name: "Tea", mandatory: true, recipientsIds })).toBe(1);
  expect(meetings().findOne(String(meetingId))).toMatchObject({ name: "Tea" });
  expect(peopleOf(meetingId)).toEqual({
    [member.personId]: ROLES_KEYS.REQUESTOR,
    [otherMember.personId]: ROLES_KEYS.ATTENDEE,
    [staff.personId]: ROLES_KEYS.UNRESPONDED,
  });
  // Who was invited can change the meeting too, and is no second one who has asked for it.
  const people = [member.personId, otherMember.personId];
  // This list leaves out the staff member, who is thereby removed from the meeting.
  expect(await update(meetingId, { recipientsIds: people }, "otherMember")).toBe(1);
  expect(peopleOf(meetingId)).toEqual({
    [member.personId]: ROLES_KEYS.REQUESTOR,
    [otherMember.personId]: ROLES_KEYS.ATTENDEE,
  });
  expect(await update(undefined, {})).toBe("invalid");
});

test("whoever changes a private meeting that has been called off meanwhile is told so", async () => {
  const meetingId = await create({ ...coffee, recipientsIds: [otherMember.personId] });
  meetings().findOne(String(meetingId))?.cancel();
  const change = { name: "Tea" };
  expect([await update(meetingId, change), await update(meetingId, change, "otherMember")]).toEqual([
    "not-allowed",
    "not-allowed",
  ]);
  // The staff member has no part in this meeting and is refused for that, not told that it has
  // been called off.
  expect(await update(meetingId, change, "staff")).toBe("permission-denied");
  expect(meetings().findOne(String(meetingId))?.name).toBe("Coffee");
});

test("where members can meet by video, a private meeting is one unless its maker says otherwise", async () => {
  fakeVideoService();
  const byVideo = [...features, COMMUNITY_FEATURES.MEETINGS_ZEMLO.value];
  getCollection(COMMUNITIES).table.update({ _id: communityId }, { $set: { features: byVideo } });
  const recipientsIds = [otherMember.personId];
  // Without enabledForZEMLO in the request the community's feature decides, which gives true; an
  // explicit false wins over it.
  const isByVideo = async (doc: object) =>
    meetings().findOne(String(await create({ ...coffee, recipientsIds, ...doc })))?.enabledForZEMLO;
  expect([await isByVideo({}), await isByVideo({ enabledForZEMLO: false })]).toEqual([true, false]);
  // Features are not reset between tests, so the later ones would otherwise create video meetings.
  getCollection(COMMUNITIES).table.update({ _id: communityId }, { $set: { features } });
});

test("nobody calls half the event together", async () => {
  const crowd = Array.from({ length: 101 }, () => event.addPerson({}).personId);
  expect(await create({ ...coffee, recipientsIds: crowd })).toBe("invalid");
  // Two people from the same crowd are accepted, so it was the number of 101 that was refused and
  // not the people.
  expect(await create({ ...coffee, recipientsIds: crowd.slice(1, 3) })).not.toBe("invalid");
});

test("nobody invites people of other events, or changes meetings of others", async () => {
  const invited = { ...coffee, recipientsIds: [memberElsewhere.personId] };
  expect([await create(invited), await create(invited, "memberElsewhere")]).toEqual([
    "not-found",
    "permission-denied",
  ]);
  // The refused calls must not leave a meeting behind without its people.
  expect(meetings().find({}).count()).toBe(0);

  const session = event.store(MEETINGS, { communityId, name: "Keynote" });
  const talk = event.store(MEETINGS, { communityId, name: "Coffee", isPrivate: true });
  const foreign = event.store(MEETINGS, { communityId: elsewhere.communityId, name: "Elsewhere" });
  event.store(MEETINGS_MEMBERSHIPS, { communityId, meetingId: session, personId: member.personId });
  const change = { name: "Mine" };
  // Taking part in the session gives no right to change it, and neither does the name of a private
  // meeting in which the member has no part. The meeting of the other event counts as not found.
  expect([await update(session, change), await update(talk, change), await update(foreign, change)]).toEqual([
    "permission-denied",
    "permission-denied",
    "not-found",
  ]);
  expect(meetings().find({ name: "Mine" }).count()).toBe(0);
  expect(await update(session, change, "administrator")).toBe(1);

  // The name goes along to show that this method takes the video settings alone: at the end the
  // meeting is still called "Mine", as the administrator left it.
  const release = (role: Role) =>
    call(role, "meetings/meetings#updateVideoSettings", {
      selector: { _id: session },
      changes: { releaseVideoOnStart: true, name: "Other" },
    });
  expect(await release("member")).toBe("permission-denied");
  // The member's existing membership gets the speaker's role, and the same call that was just
  // refused now succeeds.
  const rolesIds = getCollection(MEETINGS_ROLES).findRolesIdsByKey([communityId], ROLES_KEYS.SPEAKER);
  memberships().table.update({ meetingId: session }, { $set: { rolesIds } });
  expect(await release("member")).toBe(1);
  expect(meetings().findOne(session)).toMatchObject({ releaseVideoOnStart: true, name: "Mine" });
});

test("everybody keeps their own list of whom they would like to meet", async () => {
  const wish = (requesteeId: string, { personId: requesterId } = member) => ({
    doc: { requesterId, requesteeId, communityId, requesteeType: "PERSON" },
  });
  const add = "meetings/wantToMeet#create";
  const ids: unknown[] = [];
  for (const { personId } of [otherMember, staff]) ids.push(await call("member", add, wish(personId)));
  const { organizationId } = event;
  ids.push(await call("member", add, wish(organizationId)));
  // A second wish for the same person adds nothing and gives null, which is no error.
  expect(await call("member", add, wish(staff.personId))).toBeNull();
  expect(await call("otherMember", add, wish(staff.personId))).toBe("permission-denied");

  // Shows each wish by its place in ids, that is by when it was added, next to its present order.
  const list = () =>
    getCollection(WANT_TO_MEET)
      .findBy("personId", { personId: member.personId, communityId })
      .map(({ _id, order }) => [ids.indexOf(_id), order]);
  const move = (role: Role, given = {}) =>
    call(role, "meetings/wantToMeet#updateOrder", { _id: ids[0], sourceOrder: 0, targetOrder: 2, ...given });
  expect([await move("otherMember"), await move("member", { targetOrder: "last" })]).toEqual([
    "not-allowed",
    "validation-error",
  ]);
  // Moving the first wish from 0 to 2 shifts the two it passes: 1 becomes 0, and 2 becomes 1.
  await move("member");
  expect(list()).toEqual([
    [1, 0],
    [2, 1],
    [0, 2],
  ]);

  const remove = "meetings/wantToMeet#remove";
  expect(await call("otherMember", remove, { ids: [ids[1]] })).toBe("permission-denied");
  await call("member", remove, { ids: [ids[1]] });
  expect(list().map(([index]) => index)).toEqual([2, 0]);

  // Two wishes are left, and counting from 2 to 499 adds 498, which makes 500. The staff member's
  // wish was removed before, so the next call is refused for the length of the list and not as a
  // repetition.
  for (let count = 2; count < 500; count++)
    event.store(WANT_TO_MEET, { communityId, requesterId: member.personId, order: count });
  expect(await call("member", add, wish(staff.personId))).toBe("invalid");
});
