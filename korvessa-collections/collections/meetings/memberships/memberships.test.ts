/*
 * Checks what a write to a membership does to everything around it: seats and counts, profiles,
 * the search cache, messages, campaigns, rooms and credits. Before each test a new event with its
 * people is set up, and the helpers read it when they are called, so they work only inside a test.
 * The tests write through the collections and then read the stored documents again, without
 * waiting, since the consequences are expected to be there once the write returns. Campaigns are
 * compared as lists, so one too many fails as well as one too few.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { runFor } from "korvessa-platform/methods/invocation";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";
import { beforeEach, expect, test } from "vitest";

const { ATTENDEE, CANCELED, DECLINED, REQUESTOR, SPEAKER, UNRESPONDED } = ROLES_KEYS;
const meetings = getCollection("meetings");
const memberships = getCollection("meetings-memberships");
const profiles = getCollection("people-profiles");
const credits = getCollection("ceu-credits");

let event: ReturnType<typeof testEvent>;
// The void matters: Vitest takes a function returned from this hook as a cleanup, so nothing is
// returned.
beforeEach(() => void (event = testEvent()));

/**
 * The given fields come last and replace the defaults, which are one hour from 09:00 on day 1.
 * Answers the id of the meeting.
 */
const session = (fields: object = {}): string =>
  meetings.insert({
    communityId: event.communityId,
    name: "Keynote",
    startsAt: at(1, "09:00"),
    duration: 60,
    ...fields,
  });

/** Puts a meeting on somebody's agenda, as members do. */
const join = (meetingId: string, personId: string) => {
  const { communityId } = event;
  // No role is given, so that a newcomer gets the one of the audience and somebody who is in
  // already keeps theirs.
  memberships.upsert({ meetingId, personId }, { $set: { meetingId, personId, communityId } });
  return of(meetingId, personId);
};
/**
 * Reads from the collection at each call, so a test sees the state after its last write. It is
 * undefined once the person is out.
 */
const of = (meetingId: string, personId: string) => memberships.findOne({ meetingId, personId });
const profileOf = (personId: string) => profiles.findOne({ personId, communityId: event.communityId });

test("a full session puts its audience on the wait list, and counts with each who comes and goes", () => {
  const { communityId, ann, bob, eve, rolesIds } = event;
  // With one seat the first person fills the meeting and the second has to wait.
  const id = session({ capacity: 1, enabledForWaitList: true });
  expect(join(id, ann)).toMatchObject({ isWaitListed: false, rolesIds: rolesIds(ATTENDEE) });
  const waiting = join(id, bob);
  expect(waiting).toMatchObject({ isWaitListed: true, rolesIds: rolesIds(ATTENDEE) });
  // A role of her own spares Eve the wait list, although the only seat is taken.
  memberships.insert({ meetingId: id, personId: eve, communityId, rolesIds: rolesIds(SPEAKER) });
  expect(of(id, eve)?.isWaitListed).toBe(false);
  // Ann and Bob make 2, since who waits is counted too. Eve is a speaker and is not.
  expect(meetings.findOne(id)).toMatchObject({ membershipsCount: 2, waitListCount: 1 });

  // The same call once more: everybody keeps their seat, their place on the list, their role.
  expect([join(id, ann)?.isWaitListed, join(id, eve)?.rolesIds]).toEqual([false, rolesIds(SPEAKER)]);
  // The time decides the place on the list, so a repeated call must not renew it.
  expect(join(id, bob)?.waitListedAt).toEqual(waiting?.waitListedAt);

  // An administrator finds a seat for one who waits, or makes them a speaker.
  memberships.update({ _id: waiting?._id }, { $set: { _waitListNow: false } });
  // The seat is given beyond the capacity of 1. Bob was counted while he waited, so the total
  // stays at 2.
  expect(meetings.findOne(id)).toMatchObject({ membershipsCount: 2, waitListCount: 0 });
  memberships.update({ _id: waiting?._id }, { $set: { _waitListNow: true } });
  // Bob is back on the wait list at this point. The new role alone has to take him off it, since a
  // speaker does not wait.
  memberships.update({ _id: waiting?._id }, { $set: { rolesIds: rolesIds(SPEAKER) } });
  expect(of(id, bob)?.isWaitListed).toBe(false);
  // Ann is the only one left in the audience: Bob is now left out of the count, as Eve is.
  expect(meetings.findOne(id)).toMatchObject({ membershipsCount: 1, waitListCount: 0 });

  // Answers how many memberships were removed.
  expect(memberships.removeBy("owner", { communityId, personId: ann, meetingIds: [id] })).toBe(1);
  expect(meetings.findOne(id)).toMatchObject({ membershipsCount: 0 });
  expect(profileOf(ann)?.meetingsIds).toEqual([]);
});

test("a speaker is found by name, wears their label and cannot hide while they speak", () => {
  const { communityId, ann, rolesIds } = event;
  const labelId = getCollection("labels").insert({
    communityId,
    name: "Speaker",
    collectionName: "people-profiles",
  });
  // The label hangs on the role, and the profile gets it through the membership.
  getCollection("meetings-roles").update(rolesIds(SPEAKER)[0] ?? "", { $set: { labelId } });
  // Ann is hidden before she becomes a speaker, so the visibility expected below can only come
  // from the new role.
  profiles.update({ personId: ann }, { $set: { firstName: "Anna", "membership.isVisible": false } });
  const [first, second] = [session(), session({ name: "Workshop" })];
  for (const meetingId of [first, second])
    memberships.insert({ meetingId, personId: ann, communityId, rolesIds: rolesIds(SPEAKER) });
  expect(profileOf(ann)).toMatchObject({
    meetingsIds: [first, second],
    labelsIds: [labelId],
    membership: { isVisible: true, cannotBeHidden: true },
  });
  // The name is stored in lower case together with the role, so that a search can find the session
  // by its speaker.
  expect(meetings.findOne(first)?._searchCache).toContainEqual(
    expect.objectContaining({ value: "anna test", tags: [SPEAKER], ref: "people-profiles" }),
  );
  // The first text is the name of the session itself, which has to survive each change to the
  // speaker.
  const texts = () => meetings.findOne(first)?._searchCache?.map(({ value }) => value);
  profiles.update({ personId: ann }, { $set: { firstName: "Annabel" } });
  expect(texts()).toEqual(["keynote", "annabel test"]);
  // Hiding the profile takes the name out of the session at once, and showing it again puts it
  // back.
  profiles.update({ personId: ann }, { $set: { "membership.isVisible": false } });
  expect(texts()).toEqual(["keynote"]);
  profiles.update({ personId: ann }, { $set: { firstName: "Anna", "membership.isVisible": true } });
  expect(texts()).toEqual(["keynote", "anna test"]);

  // Without the speaker's role in this session Ann's name must be gone from its cache entirely,
  // not just carry another tag.
  memberships.update({ meetingId: first }, { $set: { rolesIds: rolesIds(ATTENDEE) } });
  expect(JSON.stringify(meetings.findOne(first)?._searchCache)).not.toContain("anna");
  // Being in the audience as well changes nothing: one speaker's role is enough to keep the
  // profile from being hidden.
  memberships.update({ meetingId: second }, { $set: { rolesIds: rolesIds(SPEAKER, ATTENDEE) } });
  expect(profileOf(ann)?.membership.cannotBeHidden).toBe(true);
  // This was the last session where Ann speaks, so the mark has to disappear. The first session
  // stays on her agenda, since she is still in its audience.
  memberships.remove({ meetingId: second, communityId });
  expect(profileOf(ann)?.membership).not.toHaveProperty("cannotBeHidden");
  expect(profileOf(ann)?.meetingsIds).toEqual([first]);
});

test("an invitation to a private meeting shows nobody who hides, whatever they answer", () => {
  const { ann, bob, as, rolesIds } = event;
  profiles.update({ personId: bob }, { $set: { "membership.isVisible": false } });
  // The people of a private meeting are written with the meeting itself, as a map from person to
  // role.
  const id = session({ isPrivate: true, _peopleRoles: as({ [ann]: REQUESTOR, [bob]: UNRESPONDED }) });
  // The first round writes the role that Bob has already, the others a refusal and an acceptance.
  // None of them may make him visible, as a speaker's role would.
  for (const answer of [UNRESPONDED, DECLINED, ATTENDEE]) {
    memberships.update({ meetingId: id, personId: bob }, { $set: { rolesIds: rolesIds(answer) } });
    expect(profileOf(bob)?.membership).toMatchObject({ isVisible: false });
    expect(profileOf(bob)?.membership).not.toHaveProperty("cannotBeHidden");
  }
});

test("those who meet in private hear of each other, until whoever has asked calls it off", () => {
  const { communityId, ann, bob, eve, as, sent } = event;
  // Makes Bob a member of the staff, for whom the job below is expected. Hooks are left out, so
  // this sets nothing else off.
  profiles.update({ personId: bob }, { $set: { staffOrganizationId: communityId } }, { noHooks: true });
  const locationId = getCollection("resources-locations").insert({ communityId, name: "Lounge" });
  const bookings = () => getCollection("resources-locations").findOne(locationId)?.bookedPeriods;
  const people = as({ [bob]: UNRESPONDED, [ann]: REQUESTOR });
  const id = session({ isPrivate: true, locationId, _peopleRoles: people });
  expect(sent()).toEqual([SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_NOTIFICATION]);
  // The job is due at 10:00, which is the start at 09:00 plus the 60 minutes of the meeting.
  expect(getCollection("jobs").find({ "data.meetingId": id }).fetch()).toMatchObject([
    { type: "PRIVATE_MEETING_LEAD_STAFF_COUNTER", after: at(1, "10:00") },
  ]);

  const forum = getCollection("messages-forums").findOne({ meetingId: id });
  // The message is stored without hooks or validation, so its readers are exactly those given here
  // until a membership changes them.
  const note = { communityId, forumId: forum?._id, authorId: ann, recipientsIds: [bob], message: "Hi" };
  const message = getCollection("messages").insert(note, { noHooks: true, validate: false });
  const readers = () => getCollection("messages").findOne(message)?.recipientsIds;
  // Eve comes when the message is already written and still has to become one of its readers.
  const late = memberships.insert({ meetingId: id, personId: eve, communityId });
  expect(readers()).toEqual([bob, eve]);

  // Answers how many memberships were changed.
  const answer = (personId: string, key: typeof DECLINED | typeof CANCELED): number =>
    memberships.updateRole(key, { communityId, personId, membershipId: of(id, personId)?._id ?? "" });
  expect(answer(bob, DECLINED)).toBe(1);
  expect(sent().at(-1)).toBe(SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_MEMBERSHIP_CHANGED_NOTIFICATION);
  expect(profileOf(bob)?.meetingsIds).toEqual([]);
  // Bob has refused, but Ann and Eve are still coming, so the room stays booked.
  expect(bookings()).toHaveLength(1);
  memberships.remove(late);
  expect(readers()).toEqual([bob]);
  // With Eve gone too, only Ann is left, and the room is free again.
  expect(bookings()).toEqual([]);
  expect(memberships.getActiveOrPendingMeetingsIds(communityId, bob)).toEqual([]);
  // The refusal is kept as a membership. It just doesn't count as a meeting that is active or
  // pending.
  expect(of(id, bob)?.getPrivateMeetingStatus().value).toBe("declined");

  const asked = { communityId, personId: ann, roleKey: REQUESTOR, isPrivateMeeting: true };
  // The first number is asked of the memberships and the second is read from the profile; the two
  // have to agree.
  expect([memberships.getRoleCount(asked), profileOf(ann)?.requestedPrivateMeetingCount]).toEqual([1, 1]);
  // Ann has asked for the meeting, so her cancellation ends it for everybody, unlike Bob's refusal
  // before.
  answer(ann, CANCELED);
  expect(meetings.findOne(id)?.canceledAt).toBeInstanceOf(Date);
  const requests = () => [memberships.getRoleCount(asked), profileOf(ann)?.requestedPrivateMeetingCount];
  expect(requests()).toEqual([0, 0]);

  // It counts no more either when an administrator calls it off, or removes it.
  const endings = [
    (meetingId: string) => meetings.findOne(meetingId)?.cancel(),
    (meetingId: string) => meetings.remove({ _id: meetingId, communityId }),
  ];
  // Each way gets a meeting of its own, so that the count goes up to 1 and has to come down again
  // by that way alone.
  for (const end of endings) {
    const another = session({ isPrivate: true, _peopleRoles: people });
    expect(requests()).toEqual([1, 1]);
    end(another);
    expect(requests()).toEqual([0, 0]);
  }
});

test("a private meeting that organisers have arranged is called off once only one of its people is left", () => {
  const { communityId, ann, bob, eve, as, sent } = event;
  const locationId = getCollection("resources-locations").insert({ communityId, name: "Lounge" });
  // Nobody is the requestor here, so no single person's answer calls the meeting off by itself.
  const _peopleRoles = as({ [ann]: ATTENDEE, [bob]: UNRESPONDED, [eve]: UNRESPONDED });
  const id = session({ isPrivate: true, locationId, _peopleRoles });
  const decline = (personId: string) =>
    memberships.updateRole(DECLINED, { communityId, personId, membershipId: of(id, personId)?._id ?? "" });
  decline(eve);
  // Ann and Bob remain. Bob has not answered yet, but he may still come, so two are enough to go
  // on.
  expect(meetings.findOne(id)).not.toHaveProperty("canceledAt");
  decline(bob);
  // After the second refusal Ann is alone, so the meeting is canceled, its people are told and the
  // room is given back.
  expect(meetings.findOne(id)?.canceledAt).toBeInstanceOf(Date);
  expect(sent().at(-1)).toBe(SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CANCELED_NOTIFICATION);
  expect(getCollection("resources-locations").findOne(locationId)?.bookedPeriods).toEqual([]);
});

test("who has declined by mistake what organisers have arranged brings it back, while all have time and a place", () => {
  const { communityId, ann, bob, eve, as, sent } = event;
  const locations = getCollection("resources-locations");
  const locationId = locations.insert({ communityId, name: "Lounge", isReservable: true });
  // Everybody is in the audience and nobody is the requestor, as in a meeting that organisers
  // arrange.
  const meet = (people: readonly string[], fields: object = {}) =>
    session({
      isPrivate: true,
      _peopleRoles: as(Object.fromEntries(people.map((personId) => [personId, ATTENDEE]))),
      ...fields,
    });
  const id = meet([ann, bob], { locationId });
  const membershipId = of(id, bob)?._id ?? "";
  const answer = (key: RoleKey) => memberships.updateRole(key, { communityId, personId: bob, membershipId });
  // Leaves Ann alone, which calls the meeting off. The next answer has to undo that.
  answer(DECLINED);
  // Remembers how many campaigns there are, so that only those caused by the acceptance are
  // compared.
  const before = sent().length;
  answer(ATTENDEE);
  expect(meetings.findOne(id)).not.toHaveProperty("canceledAt");
  expect(sent().slice(before)).toEqual([SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CHANGED_NOTIFICATION]);
  expect(locations.findOne(locationId)?.bookedPeriods).toHaveLength(1);

  answer(DECLINED);
  // Bob's second refusal has freed the room, and a meeting of Eve's takes it for the same hour.
  const inPlace = meet([eve], { locationId });
  expect(() => answer(ATTENDEE)).toThrow("Lounge is already booked at this time.");
  // The acceptance that failed must leave no trace: Bob's stored answer is still the refusal.
  expect(of(id, bob)?.includesDeclinedRole()).toBe(true);
  meetings.remove({ _id: inPlace, communityId });
  // Now the room is free but Ann is not: she meets Eve at that hour, so the acceptance fails for
  // another reason.
  meet([ann, eve]);
  expect(() => answer(ATTENDEE)).toThrow("Somebody has another meeting then.");
});

test.each(["requestor", "requestee"])(
  "who is left alone in a private meeting, as its %s, hears of it",
  (left) => {
    const { communityId, ann, bob, eve, as, sent } = event;
    const locationId = getCollection("resources-locations").insert({ communityId, name: "Lounge" });
    const pair = as({ [ann]: REQUESTOR, [bob]: UNRESPONDED });
    // The index puts the two meetings on day 1 and day 2, so they can use the same room without a
    // clash.
    const [ofTwo, ofThree] = [pair, { ...pair, ...as({ [eve]: UNRESPONDED }) }].map((_peopleRoles, day) =>
      session({ isPrivate: true, startsAt: at(day + 1, "09:00"), locationId, _peopleRoles }),
    );
    const before = sent().length;
    // Nobody answers here: the profile itself is removed, and its memberships have to go with it.
    // In the second case it is the profile of the requestor.
    profiles.remove({ communityId, personId: left === "requestor" ? bob : ann });
    // The meeting of two has one person left and is canceled. That of three still has two and goes
    // on, even without its requestor.
    expect([ofTwo, ofThree].map((id) => Boolean(meetings.findOne(id)?.canceledAt))).toEqual([true, false]);
    // The one booking left belongs to the meeting of three.
    expect(getCollection("resources-locations").findOne(locationId)?.bookedPeriods).toHaveLength(1);
    expect(sent().slice(before)).toEqual([SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CANCELED_NOTIFICATION]);
  },
);

test("of a private meeting's changes hears who is still in it, but not who makes them", () => {
  const { communityId, ann, bob, eve, as } = event;
  // Eve's role is a canceled one from the beginning, so she must hear of nothing that changes.
  const _peopleRoles = as({ [ann]: REQUESTOR, [bob]: ATTENDEE, [eve]: CANCELED });
  const id = session({ isPrivate: true, _peopleRoles });
  const campaigns = getCollection("communication-campaigns");
  const userOf = (personId: string) => getCollection("people").findOne(personId)?.userId ?? "";
  // Clears the queue, runs the write as the given person and answers the audience of each campaign
  // queued by it.
  const toldBy = (author: string, write: () => unknown) => {
    campaigns.remove({ status: "queued" });
    runFor({ userId: userOf(author), connection: null }, write);
    return campaigns.find({ status: "queued" }).map(({ audienceList }) => audienceList);
  };
  // Gives back a function, so that the update runs inside toldBy, under the author's name.
  const move = (time: string) => () =>
    meetings.update({ _id: id, communityId }, { $set: { startsAt: at(1, time) } });
  const membershipId = of(id, ann)?._id ?? "";
  const callOff = () => memberships.updateRole(CANCELED, { communityId, personId: ann, membershipId });
  expect(toldBy(ann, move("11:00"))).toEqual([[userOf(bob)]]);
  // Takes the fields for one person out of the map. Eve's answer changes from canceled to
  // declined, and the next move still must not reach her.
  memberships.update({ meetingId: id, personId: eve }, { $set: as({ [eve]: DECLINED })[eve] ?? {} });
  expect(toldBy(bob, move("12:00"))).toEqual([[userOf(ann)]]);
  // Who is asked by the same write is told the time with that.
  const moved = {
    startsAt: at(1, "13:00"),
    _peopleRoles: as({ [ann]: REQUESTOR, [bob]: ATTENDEE, [eve]: UNRESPONDED }),
  };
  // A second meeting without Eve, so that one write can both invite her and change the time for
  // Bob.
  const another = session({ isPrivate: true, _peopleRoles: as({ [ann]: REQUESTOR, [bob]: ATTENDEE }) });
  // There are two campaigns, the invitation for Eve and the change for Bob. Eve gets no second one
  // about the time, and Ann, who writes, gets none.
  expect(toldBy(ann, () => meetings.update({ _id: another, communityId }, { $set: moved }))).toEqual([
    [userOf(eve)],
    [userOf(bob)],
  ]);
  // Ann's cancellation ends the first meeting. Eve has refused it, so Bob alone is told.
  expect(toldBy(ann, callOff)).toEqual([[userOf(bob)]]);
});

test("who is taken off a private meeting hears of it, unless they know, have refused, or do it themselves", () => {
  const { communityId, ann, bob, eve, as } = event;
  const userOf = (personId: string) => getCollection("people").findOne(personId)?.userId ?? "";
  // Takes Bob off a new meeting and answers who is told of a cancellation, with the start time
  // they are given. The first argument is stored beforehand, the second is written together with
  // the removal.
  const toldWhenOff = (
    stored: Fields = {},
    change: Fields = {},
    { answer = ATTENDEE, author = ann }: { answer?: RoleKey; author?: string } = {},
  ) => {
    const people = { [ann]: REQUESTOR, [eve]: UNRESPONDED };
    const _peopleRoles = as({ ...people, [bob]: answer });
    const id = session({ isPrivate: true, _peopleRoles });
    // Without hooks the meeting is simply in this state, and nobody has been told of it.
    meetings.update(id, { $set: stored }, { noHooks: true });
    const campaigns = getCollection("communication-campaigns");
    campaigns.remove({ status: "queued" });
    // Bob is missing from the map, and that is what takes him off.
    const $set = { ...change, _peopleRoles: as(people) };
    runFor({ userId: userOf(author), connection: null }, () =>
      meetings.update({ _id: id, communityId }, { $set }),
    );
    expect(of(id, bob)).toBeUndefined();
    return campaigns
      .find({ status: "queued", "notificationData.type": "meeting-private-canceled" })
      .map(({ audienceList, notificationData }) => [audienceList, notificationData?.startsAt]);
  };
  const told = [[userOf(bob)], at(1, "09:00")];
  expect(toldWhenOff()).toEqual([told]);
  expect(toldWhenOff({}, {}, { answer: UNRESPONDED })).toEqual([told]);
  // Bob is told 09:00, the time he knows, and not the 11:00 that the same write sets.
  expect(toldWhenOff({}, { startsAt: at(1, "11:00") })).toEqual([told]);
  // The same write calls the meeting off, so Eve hears of it too, in a campaign of her own. Ann
  // does it herself and is left out.
  expect(toldWhenOff({}, { canceledAt: new Date() })).toEqual([told, [[userOf(eve)], at(1, "09:00")]]);
  expect(toldWhenOff({}, {}, { answer: DECLINED })).toEqual([]);
  expect(toldWhenOff({}, {}, { author: bob })).toEqual([]);
  // The meeting was canceled before, so there is nothing new to tell.
  expect(toldWhenOff({ canceledAt: new Date() })).toEqual([]);
  // This meeting ended long ago, in 1970, so being taken off it is no news.
  expect(toldWhenOff({ startsAt: new Date(0), _endsAt: new Date(1) })).toEqual([]);
});

test("whoever can't open a private meeting any more keeps no invitation to it", () => {
  const { communityId, ann, bob, eve, as } = event;
  const notifications = getCollection("notifications");
  const all = { [ann]: REQUESTOR, [bob]: UNRESPONDED, [eve]: UNRESPONDED };
  const [changed, removed] = [0, 1].map(() => session({ isPrivate: true, _peopleRoles: as(all) }));
  // Makes 8 notifications: two meetings, two people and two types for each.
  for (const meetingId of [changed, removed])
    for (const recipientPersonId of [bob, eve])
      for (const type of ["meeting-private", "meeting-private-canceled"])
        notifications.insert({ communityId, recipientPersonId, meetingId, type });
  const invited = () =>
    notifications
      .find({ communityId, type: "meeting-private" })
      .map(({ recipientPersonId, meetingId }) => [recipientPersonId, meetingId]);
  // Bob is taken off the first meeting while Eve stays. The second meeting is then removed as a
  // whole.
  meetings.update(
    { _id: changed, communityId },
    { $set: { _peopleRoles: as({ [ann]: REQUESTOR, [eve]: UNRESPONDED }) } },
  );
  meetings.remove({ _id: removed, communityId });
  // Of four invitations one is left: Eve's, to the meeting that she can still open.
  expect(invited()).toEqual([[eve, changed]]);
  expect(notifications.find({ communityId, type: "meeting-private-canceled" }).count()).toBe(4);
  // Bob's count has to follow the deletion: his two invitations are gone, and the two notices of
  // cancellation remain.
  expect(profiles.findOne({ communityId, personId: bob })?.unreadNotificationsCount).toBe(2);
});

test("who has refused a private meeting, and was taken off it, hears that they are expected after all", () => {
  const { communityId, ann, bob, as, sent } = event;
  const others = as({ [ann]: REQUESTOR });
  const _id = session({ isPrivate: true, _peopleRoles: { ...others, ...as({ [bob]: UNRESPONDED }) } });
  memberships.updateRole(DECLINED, { communityId, personId: bob, membershipId: of(_id, bob)?._id ?? "" });
  const before = sent().length;
  // The first write takes Bob off, the second puts him back as one who comes.
  for (const _peopleRoles of [others, { ...others, ...as({ [bob]: ATTENDEE }) }])
    meetings.update({ _id, communityId }, { $set: { _peopleRoles } });
  // One campaign for two writes: Bob had refused, so his removal is silent, and only his return is
  // told.
  expect(sent().slice(before)).toEqual([SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CHANGED_NOTIFICATION]);
});

test("who has refused a private meeting, and is put back into it by others, hears of it", () => {
  const { ann, bob, as } = event;
  const meetingId = session({ isPrivate: true, _peopleRoles: as({ [ann]: ATTENDEE, [bob]: UNRESPONDED }) });
  const campaigns = getCollection("communication-campaigns");
  const userId = getCollection("people").findOne(bob)?.userId ?? "";
  // Each call starts from a refusal, so that the role given next is a return. Without a caller the
  // write runs outside of any user's call.
  const toldWhen = (role: RoleKey, caller?: string) => {
    const answer = (key: RoleKey) =>
      memberships.update({ meetingId, personId: bob }, { $set: as({ [bob]: key })[bob] ?? {} });
    answer(DECLINED);
    // Marks as completed what the refusal has queued, so that the search below finds only what the
    // return causes.
    campaigns.update({ status: "queued" }, { $set: { status: "completed" } }, { multi: true, noHooks: true });
    runFor(caller ? { userId: caller, connection: null } : undefined, () => answer(role));
    return campaigns
      .find({ status: "queued", audienceList: userId })
      .map(({ notificationData }) => notificationData?.type);
  };
  // Who is asked again gets a new invitation, and who is put in as coming hears of a change. Bob
  // hears nothing when he accepts himself.
  expect(toldWhen(UNRESPONDED)).toEqual(["meeting-private"]);
  expect(toldWhen(ATTENDEE)).toEqual(["meeting-private-changed"]);
  expect(toldWhen(ATTENDEE, userId)).toEqual([]);
});

// An undefined first role means that the person was taken off the meeting, not that they refused.
test.each([
  [DECLINED, UNRESPONDED, "meeting-private"],
  [DECLINED, ATTENDEE, "meeting-private-changed"],
  [undefined, ATTENDEE, "meeting-private-changed"],
])("who comes back into a private meeting (%s, %s) as it moves hears of it once", (before, after, type) => {
  const { communityId, ann, bob, as } = event;
  const others = as({ [ann]: REQUESTOR });
  const _id = session({ isPrivate: true, _peopleRoles: { ...others, ...as({ [bob]: UNRESPONDED }) } });
  const campaigns = getCollection("communication-campaigns");
  const update = (role: RoleKey | undefined, $set: Fields = {}) => {
    campaigns.update({ status: "queued" }, { $set: { status: "completed" } }, { multi: true, noHooks: true });
    // Spreading undefined adds nothing, so without a role Bob is missing from the map and is
    // removed.
    const _peopleRoles = { ...others, ...(role && as({ [bob]: role })) };
    meetings.update({ _id, communityId }, { $set: { ...$set, _peopleRoles } });
  };
  update(before);
  // The return and the new time come in one write, and each of them alone would be a reason to
  // tell Bob.
  update(after, { startsAt: at(1, "15:00") });
  const audienceList = getCollection("people").findOne(bob)?.userId;
  const told = campaigns.find({ status: "queued", audienceList }).fetch();
  // The list has exactly one entry, so the move is not told a second time.
  expect(told.map(({ notificationData }) => notificationData?.type)).toEqual([type]);
});

test("nobody leaves a meeting that is for everybody, and then nothing is taken from anybody", () => {
  const { communityId, ann } = event;
  const [free, mandatory] = [session({ ceuCredit: 1 }), session({ mandatory: true })];
  for (const id of [free, mandatory]) join(id, ann);
  // The check-in is what earns the credit: joining a session that gives one is not enough.
  memberships.update({ meetingId: free }, { $set: { checkedInAt: new Date() } });
  expect(profileOf(ann)).toMatchObject({ ceuCredits: 1, meetingsIds: [free, mandatory] });
  // Taken before the attempt, to show afterwards that profile, meeting and credits are as they
  // were.
  const before = [profileOf(ann), meetings.findOne(free), credits.find({}).count()];
  // The selector matches both sessions. The mandatory one refuses, and the free one must not be
  // left halfway either.
  expect(() => memberships.remove({ personId: ann, communityId })).toThrow(
    "Cannot remove membership to mandatory meeting",
  );
  expect([profileOf(ann), meetings.findOne(free), credits.find({}).count()]).toEqual(before);
  // Without the check the same call removes both memberships.
  expect(memberships.remove({ personId: ann, communityId }, { checkMandatory: false })).toBe(2);
});

test("an agenda takes what is neither full nor excluded by another session", () => {
  const { communityId, ann, bob } = event;
  // With this label on two sessions a person may have only one of them on their agenda.
  const label = { communityId, collectionName: "meetings", name: "Workshop", isExclusiveOnMyAgenda: true };
  const labelsIds = [getCollection("labels").insert(label)];
  const [first, second, full] = [session({ labelsIds }), session({ labelsIds }), session({ capacity: 1 })];
  // Gives back a function, since toThrow has to make the call itself.
  const check = (meetingId: string, options?: { overCapacityCheck: boolean }) => () =>
    memberships.canCreateOrThrow({ meetingId, personId: ann }, options);
  // Bob takes the only seat, and this session has no wait list.
  join(full, bob);
  expect(check(full)).toThrow("This meeting is filled to capacity and may not be added to your agenda.");
  // The check of the capacity can be left out, as for somebody who is let in at the door.
  expect(check(full, { overCapacityCheck: false })).not.toThrow();

  join(first, ann);
  const refused = expect.objectContaining({
    error: "not-allowed",
    reason: 'You may only choose one session with the label "Workshop"',
    details: { meetingId: second },
  });
  expect(check(second)).toThrow(refused);
  // The session that Ann has already is no obstacle to itself.
  expect(check(first)).not.toThrow();
  // A canceled session excludes no other. Once it takes place again, it does.
  meetings.update(first, { $set: { canceledAt: new Date() } });
  expect(check(second)).not.toThrow();
  meetings.update(first, { $unset: { canceledAt: "" } });
  expect(check(second)).toThrow(refused);
  // Waiting for a seat does not bind Ann either: while she is on the list of the first session,
  // she may choose the second.
  memberships.update({ meetingId: first }, { $set: { _waitListNow: true } });
  expect(check(second)).not.toThrow();
});
