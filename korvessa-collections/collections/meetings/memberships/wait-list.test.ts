/*
 * Checks who moves up from the wait list when a seat gets free, a session ends or returns, or an
 * exclusive label stops keeping somebody out. Each test builds sessions of one seat, changes a
 * membership or a meeting through the collections, and reads back who is seated. Nothing here
 * calls the wait-list functions directly, so the tests also cover the hooks that lead to them. The
 * order in which people are inserted is the order in which they wait.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { beforeEach, expect, test } from "vitest";

const meetings = getCollection("meetings");
const memberships = getCollection("meetings-memberships");

let event: ReturnType<typeof testEvent>;
// A fresh event for each test; the helpers read the variable when they are called, so they must
// not run before this hook. `void` keeps the hook from returning a value, as Vitest would call a
// returned function as cleanup.
beforeEach(() => void (event = testEvent()));

/** A session with one seat, for which people come in this order. */
function session(people: readonly string[], fields: object = {}): string {
  const { communityId } = event;
  const time = { startsAt: at(1, "09:00"), duration: 60 };
  const room = { capacity: 1, enabledForWaitList: true };
  // The fields come last, so a test can override the defaults, the single seat included.
  const meetingId = meetings.insert({ communityId, name: "Workshop", ...time, ...room, ...fields });
  // The first person takes the seat and the rest wait in turn: with ann, bob and eve, ann is
  // seated and bob is next.
  for (const personId of people) memberships.insert({ communityId, meetingId, personId });
  return meetingId;
}

/**
 * A seat is a membership without waitListedAt; a removed membership is simply not found.
 */
const seatedIn = (meetingId: string) =>
  memberships.find({ meetingId, waitListedAt: null }).map(({ personId }) => personId);

type Seat = Readonly<{ meetingId: string; personId: string }>;

// Each change makes exactly one seat available, either by taking it from ann or by raising the
// capacity from 1 to 2.
test.each<[what: string, (seat: Seat) => unknown]>([
  ["somebody leaves", (seat) => memberships.remove(seat)],
  [
    "somebody speaks instead",
    (seat) => memberships.update(seat, { $set: { rolesIds: event.rolesIds(ROLES_KEYS.SPEAKER) } }),
  ],
  ["somebody is sent back", (seat) => memberships.update(seat, { $set: { _waitListNow: true } })],
  ["the room is larger", ({ meetingId }) => meetings.update(meetingId, { $set: { capacity: 2 } })],
])("%s: who has waited longest gets the seat, and others still wait", (_, change) => {
  const { ann, bob, eve } = event;
  const meetingId = session([ann, bob, eve]);
  expect(seatedIn(meetingId)).toEqual([ann]);
  change({ meetingId, personId: ann });
  expect(seatedIn(meetingId)).toContain(bob);
  expect(seatedIn(meetingId)).not.toContain(eve);
  // No seat may stay empty: bob has the only one, or ann and bob have both in the larger room.
  expect(meetings.findOne(meetingId)?.seatsLeft()).toBe(0);

  // Without a capacity there is no limit left, so eve moves up too.
  meetings.update(meetingId, { $unset: { capacity: "" } });
  expect(seatedIn(meetingId)).toContain(eve);
});

test.each([
  ["over", { startsAt: new Date(2020, 1) }, { startsAt: at(2, "09:00") }],
  ["called off", { canceledAt: new Date() }, { canceledAt: null }],
])("nobody moves up in a session that is %s, until it takes place after all", (_, end, begin) => {
  const { ann, bob } = event;
  const meetingId = session([ann, bob]);
  meetings.update(meetingId, { $set: end });
  // The seat gets free while the session is over or called off, so bob must stay on the list.
  memberships.remove({ meetingId, personId: ann });
  expect(seatedIn(meetingId)).toEqual([]);
  // No membership changes here: the update of the meeting alone has to fill the seat that was left
  // empty.
  meetings.update(meetingId, { $set: begin });
  expect(seatedIn(meetingId)).toEqual([bob]);
});

/** A label of which everybody can have one session alone. */
const exclusiveLabel = () =>
  getCollection("labels").insert({
    communityId: event.communityId,
    collectionName: "meetings",
    name: "Tour",
    isExclusiveOnMyAgenda: true,
  });

test.each<[what: string, (meetingId: string) => unknown]>([
  ["called off", (id) => meetings.update(id, { $set: { canceledAt: new Date() } })],
  ["marked as removed", (id) => meetings.update(id, { $set: { removedAt: new Date() } })],
  ["removed", (id) => meetings.remove(id)],
  ["without its label", (id) => meetings.update(id, { $set: { labelsIds: [] } })],
])("when an exclusive session is %s, its people get the seats for which they wait elsewhere", (_, end) => {
  const { ann, bob } = event;
  const labelsIds = [exclusiveLabel()];
  const morning = session([ann], { labelsIds });
  const evening = session([bob, ann], { labelsIds });
  // One of the two seats stays free, so only ann's seat in the morning can be what keeps her
  // waiting.
  meetings.update(evening, { $set: { capacity: 2 } });
  expect(seatedIn(evening)).toEqual([bob]);
  end(morning);
  expect(seatedIn(evening)).toEqual([bob, ann]);
});

test("who has a seat in one of two exclusive sessions gets that in the other by giving it up", () => {
  const { ann, bob, eve } = event;
  const labelsIds = [exclusiveLabel()];
  const morning = session([ann], { labelsIds });
  const evening = session([bob, ann, eve], { labelsIds });
  memberships.remove({ meetingId: evening, personId: bob });
  // Ann has waited longer, but her morning seat excludes her, so eve is served first and ann keeps
  // her place on the list.
  expect(seatedIn(evening)).toEqual([eve]);
  memberships.remove({ meetingId: evening, personId: eve });
  // A free seat is left empty rather than given to somebody who is still excluded.
  expect(seatedIn(evening)).toEqual([]);
  memberships.remove({ meetingId: morning, personId: ann });
  expect(seatedIn(evening)).toEqual([ann]);
});
