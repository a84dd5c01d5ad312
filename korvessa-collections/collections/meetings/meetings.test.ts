/*
 * Tests what else changes when a meeting is written: its end follows its start, rooms are booked
 * and freed, and memberships, labels, polls, forums and the community's mark come and go with it.
 * The tests write through the collections and then read the neighbouring documents, above all a
 * location's bookedPeriods. Steps within a test build on one another, since meetings, bookings and
 * the list of sent campaigns carry over from one to the next, so their order matters.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { expect, test, vi } from "vitest";

const { REQUESTOR, UNRESPONDED, DECLINED, SPEAKER, ATTENDEE } = ROLES_KEYS;
const meetings = getCollection("meetings");
const locations = getCollection("resources-locations");
const memberships = getCollection("meetings-memberships");

/**
 * Turns a room's bookings into plain triples of meeting, start and end, so that whole lists can be
 * compared. A room without bookings gives an empty list.
 */
const bookings = (id: string): unknown[] =>
  (locations.findOne(id)?.bookedPeriods ?? []).map(({ meetingId, startsAt, _endsAt }) => [
    meetingId,
    startsAt,
    _endsAt,
  ]);

test("a session whose time is taken back does not count as over", () => {
  const { communityId } = testEvent();
  const times = { startsAt: at(1, "09:00"), duration: 60 };
  const id = meetings.insert({ communityId, name: "Keynote", ...times });
  expect(meetings.findOne(id)).toMatchObject({ _endsAt: at(1, "10:00") });
  meetings.update(id, { $unset: { startsAt: "" } });
  expect(meetings.findOne(id)).not.toHaveProperty("_endsAt");
  // Only the start had been taken away. The 60 minutes are still stored, so a new start is enough
  // to give the session an end again, one hour later.
  meetings.update(id, { $set: { startsAt: at(2, "09:00") } });
  expect(meetings.findOne(id)).toMatchObject({ _endsAt: at(2, "10:00") });
});

test("a private meeting takes its room along, until it is called off", () => {
  const { communityId, ann, bob, eve, as, sent } = testEvent();
  const [lounge, terrace] = ["Lounge", "Terrace"].map((name) =>
    locations.insert({ communityId, name, isReservable: true }),
  );
  if (!lounge || !terrace) throw new Error("There are no rooms");
  // A form sends a day and a time of day as text, not a Date. The day is cut from the ISO form of
  // the expected start, and 09:00 AM on the community's clocks has to come out as 07:00.
  const start = { date: at(1, "07:00").toISOString().slice(0, 10), time: "09:00 AM" };
  const form = { communityId, isPrivate: true, name: "Secret plans", duration: 30 };
  const id = meetings.insert({
    ...form,
    _startsAt: start,
    _locationIdOrName: lounge,
    _peopleRoles: as({ [ann]: REQUESTOR, [bob]: UNRESPONDED }),
  });
  // Nine o'clock is that of the community, in Berlin.
  expect(meetings.findOne(id)).toMatchObject({
    startsAt: at(1, "07:00"),
    _endsAt: at(1, "07:30"),
    locationId: lounge,
    membershipsCount: 2,
  });
  // The roles are an instruction to make memberships, two of them here, and are not kept on the
  // meeting.
  expect(meetings.findOne(id)).not.toHaveProperty("_peopleRoles");
  expect(bookings(lounge)).toEqual([[id, at(1, "07:00"), at(1, "07:30")]]);
  expect(JSON.stringify(locations.findOne(lounge))).not.toContain("secret");

  // The second one who wants the room then does not get it; nothing of the attempt stays.
  const late = {
    ...form,
    _locationIdOrName: "lounge",
    _peopleRoles: as({ [eve]: REQUESTOR, [ann]: UNRESPONDED }),
  };
  // 07:15 lies within the first booking, which runs from 07:00 to 07:30.
  expect(() => meetings.insert({ ...late, _locationIdOrName: "Lounge", startsAt: at(1, "07:15") })).toThrow(
    "Lounge is already booked at this time",
  );
  expect(meetings.find({ communityId }).count()).toBe(1);
  // A start at 07:30 only touches the end of the first booking. That is no overlap, so the same
  // room can be had.
  const next = meetings.insert({ ...late, _locationIdOrName: "Lounge", startsAt: at(1, "07:30") });

  // Only the start is given; the booking must move with it and keep its 30 minutes. The Lounge
  // also holds the second meeting by now, so the check looks for one entry and not for the whole
  // list.
  meetings.update(id, { $set: { startsAt: at(1, "08:00") } });
  expect(bookings(lounge)).toContainEqual([id, at(1, "08:00"), at(1, "08:30")]);
  // Length and room change in one write. The Lounge must keep the other meeting's booking alone,
  // and the Terrace is taken from 08:00 to 09:00.
  meetings.update(id, { $set: { duration: 60, _locationIdOrName: "Terrace" } });
  expect(bookings(lounge)).toEqual([[next, at(1, "07:30"), at(1, "08:00")]]);
  expect(bookings(terrace)).toEqual([[id, at(1, "08:00"), at(1, "09:00")]]);
  // Two updates lead to two notices: the one that changed both length and room counts once.
  expect(
    sent().filter((name) => name === SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CHANGED_NOTIFICATION),
  ).toHaveLength(2);

  meetings.findOne(id)?.cancel();
  expect(bookings(terrace)).toEqual([]);
  expect(sent().at(-1)).toBe(SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CANCELED_NOTIFICATION);
  // The other meeting now has the Terrace from 08:15 to 08:45, within the hour that the canceled
  // one would need. Bringing that one back must therefore fail.
  meetings.update(next, { $set: { _locationIdOrName: terrace, startsAt: at(1, "08:15") } });
  expect(() => meetings.update(id, { $unset: { canceledAt: "" } })).toThrow("Terrace is already booked");

  // Who gives the room up meets at any time, and several where members have typed a place.
  const bar = { _locationIdOrName: "Coffee bar", startsAt: at(1, "08:15") };
  const elsewhere = meetings.insert({ ...late, _locationIdOrName: lounge, startsAt: at(1, "10:00") });
  const blocking = meetings.insert({ ...late, ...bar, _locationIdOrName: lounge });
  const move = { startsAt: at(1, "08:15") };
  expect(() => meetings.update(elsewhere, { $set: move })).toThrow("Lounge is already booked");
  // An empty text stands for no place at all. The start that was refused a moment ago goes
  // through, because the room is given up in the same write.
  expect(meetings.update(elsewhere, { $set: { ...move, _locationIdOrName: "" } })).toBe(1);
  expect(meetings.findOne(elsewhere)).not.toHaveProperty("locationId");
  // Both end up at 08:15 in a place that is only a typed name. The second must find the location
  // that the first has brought about, and neither is refused, unlike in the Lounge.
  for (const each of [elsewhere, blocking]) meetings.update(each, { $set: bar });
  expect(meetings.findOne(elsewhere)?.locationId).toBe(meetings.findOne(blocking)?.locationId);

  // Removing this meeting frees the Terrace, without which the canceled meeting could not be
  // brought back in the last step.
  meetings.remove({ _id: next, communityId });
  expect(bookings(terrace)).toEqual([]);
  expect(memberships.find({ meetingId: next }).count()).toBe(0);

  // Who has heard that it was called off hears that it takes place after all.
  const before = sent().length;
  meetings.update(id, { $unset: { canceledAt: "" } });
  expect(sent().slice(before)).toEqual([
    SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_NOTIFICATION,
    SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CHANGED_NOTIFICATION,
  ]);
});

test("a room is free again when everybody who was asked has declined", () => {
  const { communityId, ann, bob, eve, as } = testEvent();
  const room = locations.insert({ communityId, name: "Lounge", isReservable: true });
  const people = { [ann]: REQUESTOR, [bob]: UNRESPONDED };
  const id = meetings.insert({
    communityId,
    isPrivate: true,
    startsAt: at(2, "10:00"),
    duration: 20,
    locationId: room,
    _peopleRoles: as(people),
  });
  expect(bookings(room)).toHaveLength(1);
  // Bob's refusal leaves Ann with nobody to meet, so the room is given up although no one has
  // canceled the meeting.
  meetings.update(id, { $set: { _peopleRoles: as({ ...people, [bob]: DECLINED }) } });
  expect(bookings(room)).toEqual([]);

  // They change their mind when others have the room.
  const other = meetings.insert({
    communityId,
    isPrivate: true,
    startsAt: at(2, "10:10"),
    duration: 20,
    locationId: room,
    _peopleRoles: as({ [eve]: REQUESTOR, [ann]: UNRESPONDED }),
  });
  const membership = memberships.findOne({ meetingId: id, personId: bob });
  // A function, since it is tried twice. The first meeting runs from 10:00 to 10:20 and the other
  // begins at 10:10, so Bob cannot accept until the other one is canceled.
  const accept = () =>
    memberships.updateRole(ATTENDEE, { communityId, personId: bob, membershipId: membership?._id ?? "" });
  const taken = "Lounge is already booked at this time";
  expect(accept).toThrow(taken);
  // Changing the roles through the meeting must run into the same refusal as Bob's own answer.
  expect(() => meetings.update(id, { $set: { _peopleRoles: as(people) } })).toThrow(taken);
  // The failed attempts must leave no trace: Bob still counts as declined.
  expect(memberships.findOne(membership?._id)?.includesDeclinedRole()).toBe(true);
  const holders = () => locations.findOne(room)?.bookedPeriods?.map(({ meetingId }) => meetingId);
  expect(holders()).toEqual([other]);
  meetings.findOne(other)?.cancel();
  expect(accept()).toBe(1);
  expect(holders()).toEqual([id]);
  // When Bob leaves, Ann is alone once more, and the room goes just as it did when he declined.
  memberships.remove({ meetingId: id, personId: bob }, { checkMandatory: false });
  expect(holders()).toEqual([]);
});

test("members know their private meetings and calls by the community's colours, not by their own", () => {
  const { communityId } = testEvent();
  const labels = getCollection("labels");
  const privately = { communityId, isPrivate: true, startsAt: at(1, "09:00"), labelsIds: [communityId] };
  const labelsOf = (id: string) =>
    meetings
      .findOne(id)
      ?.getLabels()
      .map(({ key }) => key);
  // The community has no label set for colours yet, so the list is empty although labelsIds was
  // passed in.
  expect(labelsOf(meetings.insert(privately))).toEqual([]);

  const ofMeetings = { communityId, collectionName: "meetings" };
  const labelSetId = getCollection("labels-labelSets").insert({ ...ofMeetings, name: "Tracks" });
  const attribute = {
    ...ofMeetings,
    labelSetId,
    name: "track",
    label: "Track",
    type: "Labels",
    isColorCoding: true,
  };
  getCollection("profiles-attributes").insert(attribute, { noHooks: true, validate: false });
  labels.insert({ ...ofMeetings, labelSetId, name: "Private", key: "private" });
  expect(labelsOf(meetings.insert(privately))).toEqual(["private"]);
  for (let times = 0; times < 2; times++)
    expect(labelsOf(meetings.insert({ ...privately, isTalkNow: true }))).toEqual(["private", "talk-now"]);
  // Only the label for private meetings was made above. The one for calls has to come into being
  // with the first of the two inserts and be used again by the second, hence a count of 1.
  expect(labels.find({ communityId, key: "talk-now" }).count()).toBe(1);
});

test("a public session comes with all that belongs to it, and takes it along", async () => {
  const { communityId, ann, bob, as, rolesIds } = testEvent();
  const session = { communityId, name: "Opening", startsAt: at(1, "22:30"), duration: 60 };
  const id = meetings.insert({
    ...session,
    ceuCredit: 2,
    _peopleRoles: as({ [ann]: SPEAKER, [bob]: ATTENDEE }),
  });
  // This part begins at the same time as the session, yet the calendar below counts 1 for that
  // day. It must also disappear when the session is removed.
  const part = meetings.insert({ ...session, name: "Questions", parentId: id });
  // Gives way once, so that work put off to a microtask is done before the checks.
  await Promise.resolve();

  expect(meetings.findOne(id)).toMatchObject({ membershipsCount: 1, hasStartDate: true });
  expect(getCollection("messages-forums").find({ meetingId: id }).count()).toBe(1);
  const poll = getCollection("surveys-instances").findOne({ entityId: id });
  expect(getCollection("surveys").findOne(poll?.surveyId)).toMatchObject({
    name: "Questions for the speaker",
    attributesIds: [expect.any(String)],
  });
  expect(getCollection("communities").findOne(communityId)).toMatchObject({ hasMeetingWithCeuCredit: true });
  // Half past ten in the evening is the next day in Berlin.
  expect(getCollection("meetings-calendars").findOne({ communityId })).toMatchObject({
    publicMeetingsDays: [{ startsAt: at(1, "22:00"), count: 1 }],
    privateMeetingsDays: [{ count: 0 }, { count: 0 }, { count: 0 }],
  });
  // The session itself is called Opening, so it is found here by a word that is not in its own
  // name.
  expect(meetings.findOne({ "_searchCache.value": "questions", _id: id })).toBeDefined();

  // Whom the session no longer names leaves it; its audience stays.
  meetings.update(id, { $set: { name: "Welcome", _peopleRoles: {} } });
  expect(memberships.find({ meetingId: id }).map(({ personId }) => personId)).toEqual([bob]);
  // Once it is for everybody, its speakers are part of the audience.
  meetings.update(id, { $set: { mandatory: true, _peopleRoles: as({ [ann]: SPEAKER }) } });
  // The same empty roles that took Ann out of the session before now only turn her from a speaker
  // into an attendee, because the session has become mandatory.
  meetings.update(id, { $set: { _peopleRoles: {} } });
  expect(memberships.findOne({ meetingId: id, personId: ann })?.rolesIds).toEqual(rolesIds(ATTENDEE));

  // No other meeting of the community gives credits, so the mark has to go along with the session.
  meetings.remove({ _id: id, communityId });
  await Promise.resolve();
  expect(meetings.findOne(part)).toBeUndefined();
  for (const name of ["meetings-memberships", "messages-forums"] as const)
    expect(getCollection(name).find({ meetingId: id }).count()).toBe(0);
  // The collection's name is compared together with the count, so that a failure tells which one
  // still has documents.
  for (const name of ["surveys", "surveys-instances", "profiles-attributes"] as const)
    expect([name, getCollection(name).find({ communityId }).count()]).toEqual([name, 0]);
  expect(getCollection("communities").findOne(communityId)).not.toHaveProperty("hasMeetingWithCeuCredit");
  expect(getCollection("meetings-calendars").findOne({ communityId })?.publicMeetingsDays).toEqual([]);
});

test("when something fails that follows a new meeting, a session stays and a private meeting goes", () => {
  const { communityId, ann, bob, as } = testEvent();
  vi.spyOn(console, "error").mockReturnValue(undefined);
  // A forum that cannot be made stands for a failure after the meeting has been stored.
  vi.spyOn(getCollection("messages-forums"), "findOrCreate").mockImplementation(() => {
    throw new Error("no forum today");
  });
  const locationId = locations.insert({ communityId, name: "Lounge" });
  const planned = { communityId, startsAt: at(1, "09:00"), duration: 60 };
  const _peopleRoles = as({ [ann]: REQUESTOR, [bob]: UNRESPONDED });
  // Both inserts throw, but they leave different things behind. The session stays, while the
  // private meeting must vanish together with its memberships and its booking, or the Lounge would
  // remain taken for a meeting that does not exist.
  expect(() => meetings.insert({ ...planned, name: "Keynote" })).toThrow("no forum today");
  expect(() => meetings.insert({ ...planned, isPrivate: true, locationId, _peopleRoles })).toThrow(
    "no forum today",
  );
  expect(meetings.find({ communityId }).map(({ name }) => name)).toEqual(["Keynote"]);
  expect(memberships.find({ communityId }).count()).toBe(0);
  expect(locations.findOne(locationId)?.bookedPeriods ?? []).toEqual([]);
});
