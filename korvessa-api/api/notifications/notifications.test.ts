/*
 * Calls the methods that clear, mark and snooze notifications, and follows the subscription to the
 * snoozed ones, through one client that is connected as the member. The methods and the
 * publication are imported for their side effects and reached by name. Notifications are removed
 * before each test, but the count on the profile is not, so tests that look at it set it first.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import "korvessa-api/api/notifications/methods/clear-notifications";
import "korvessa-api/api/notifications/methods/set-notifications-as-read";
import "korvessa-api/api/notifications/methods/snooze";
import "korvessa-api/publications/notifications/notifications";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SNOOZE_MINUTES, TYPES } from "korvessa-utilities/constants/notifications";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const event = await TestEvent.start();
afterAll(() => event.stop());

const { MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES, NOTIFICATIONS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;
const { communityId, elsewhere } = event;
const { member, otherMember } = event.people;
const client = await event.connect("member");

/**
 * An unread notification of the member in their own community, unless the fields say otherwise:
 * they come last and replace the defaults.
 */
const notify = (fields: object = {}) =>
  event.store(NOTIFICATIONS, {
    communityId,
    recipientPersonId: member.personId,
    type: TYPES.LEAD,
    ...fields,
  });
/**
 * The count is set by hand and need not match the notifications that are stored; tests follow only
 * how it changes.
 */
const count = (unreadNotificationsCount: number) =>
  event.change(PEOPLE_PROFILES, member.profileId, { unreadNotificationsCount });
const counted = () => getCollection(PEOPLE_PROFILES).findOne(member.profileId)?.unreadNotificationsCount;

beforeEach(() => void getCollection(NOTIFICATIONS).table.remove({}));

test("members dismiss what is theirs, and keep what campaigns have sent", async () => {
  const campaign = notify({ type: TYPES.CAMPAIGN });
  const foreign = notify({ recipientPersonId: otherMember.personId });
  const other = notify({ communityId: elsewhere.communityId });
  // With the three above this makes six. The last one needs no name, as it only has to be gone in
  // the end.
  const [one, read] = [notify(), notify({ read: true }), notify()];
  count(4);
  const clear = (argument = {}) =>
    client.call("notifications/notifications#clear", { communityId, ...argument });
  // Neither id fits the method's selector, one being a campaign's and the other somebody else's,
  // so all six stay and the count remains 4.
  for (const _id of [campaign, foreign]) await clear({ _id });
  expect([event.idsIn(NOTIFICATIONS).length, counted()]).toEqual([6, 4]);
  await clear({ _id: one });
  expect([event.idsIn(NOTIFICATIONS).includes(one), event.idsIn(NOTIFICATIONS).includes(read)]).toEqual([
    false,
    true,
  ]);
  // Dismissing one unread notification has brought the count from 4 to 3. Of the two that go now
  // one was read before, so only 1 is taken off and 2 are left.
  await clear();
  expect([event.idsIn(NOTIFICATIONS), counted()]).toEqual([[campaign, foreign, other], 2]);
});

// The first pair shows the floor: 3 less 5 is stored as 0, not as -2.
test.each([
  [3, 0],
  [9, 4],
])("of %i unread ones %i are left when five have been read", async (before, after) => {
  const ids = Array.from({ length: 5 }, () => notify());
  count(before);
  await client.call("notifications/notifications#setAsRead", { communityId, ids });
  expect([counted(), getCollection(NOTIFICATIONS).find({ read: true }).count()]).toEqual([after, 5]);
});

test("members are told which of their notifications sleep, also when one falls asleep again", async () => {
  const [mine, foreign] = [notify(), notify({ recipientPersonId: otherMember.personId })];
  // Its time is long past, so it does not sleep any more and must not turn up among the events.
  notify({ snoozedUntil: new Date(0) });
  const snooze = (_id: string) => client.call("notifications/notifications#snooze", { communityId, _id });
  const { id } = await client.subscribe("notifications/notifications#snoozed", { communityId });
  const before = Date.now();
  for (const _id of [mine, foreign, mine]) await snooze(_id);
  // A change to a field that is not among those sent; it is expected to add no event of its own.
  getCollection(NOTIFICATIONS).update(mine, { $set: { read: true } }, { noHooks: true });
  await client.settle();
  // Messages of other kinds can carry the same id without an event; they give undefined and are
  // filtered out below.
  const events = client.messages.flatMap((message) => (message["id"] === id ? [message["event"]] : []));
  const asleep = { e: "i", doc: { _id: mine, snoozedUntil: expect.any(Date) as Date } };
  // Snoozing the same notification again is expected as a removal followed by a new insertion, and
  // the other member's notification does not appear at all.
  expect(events.filter(Boolean)).toEqual([asleep, { e: "r", doc: { _id: mine } }, asleep]);
  expect(getCollection(NOTIFICATIONS).findOne(foreign)?.snoozedUntil).toBeUndefined();
  // Measured from just before the calls, the wait is the full time plus what the calls took;
  // rounding down to minutes takes that off again.
  const wait = Number(getCollection(NOTIFICATIONS).findOne(mine)?.snoozedUntil) - before;
  expect(Math.floor(wait / 60_000)).toBe(SNOOZE_MINUTES);
  // Nobody is reminded of a meeting that is not there any more.
  const ofMeeting = notify({ reminderData: { meetingId: mine } });
  // The meeting id in this reminder is that of a notification, so there is no such meeting.
  expect(await snooze(ofMeeting)).toMatchObject({ result: false });
  expect(getCollection(NOTIFICATIONS).findOne(ofMeeting)?.snoozedUntil).toBeUndefined();
});

// One minute on either side of the limit: the session begins just before the reminder would come
// back, or just after.
test.each([
  [SNOOZE_MINUTES - 1, false],
  [SNOOZE_MINUTES + 1, true],
])("%i minutes before a session one can be reminded again: %s", async (minutes, result) => {
  const startsAt = new Date(Date.now() + minutes * 60_000);
  const meetingId = event.store(MEETINGS, { communityId, name: "Talk", startsAt });
  // Role and membership are the same in both cases, so only the start of the meeting can make the
  // difference.
  const rolesIds = [event.store(MEETINGS_ROLES, { communityId, key: ROLES_KEYS.ATTENDEE, name: "Attendee" })];
  event.store(MEETINGS_MEMBERSHIPS, { communityId, personId: member.personId, meetingId, rolesIds });
  const _id = notify({ reminderData: { meetingId, startsAt } });
  const answer = await client.call("notifications/notifications#snooze", { communityId, _id });
  expect(answer).toMatchObject({ result });
  expect(Boolean(getCollection(NOTIFICATIONS).findOne(_id)?.snoozedUntil)).toBe(result);
});
