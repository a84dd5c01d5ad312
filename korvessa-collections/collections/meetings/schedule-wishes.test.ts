/*
 * Runs scheduleWishes on small events and checks who meets whom, when and where. The first test
 * follows one event through three runs, each building on what the last one left; the second
 * repeats a single wish to a booth while its staff changes. Both count on the exact numbers of
 * arranged and remaining wishes.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { scheduleWishes } from "korvessa-collections/collections/meetings/schedule-wishes";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { expect, test } from "vitest";

const wishes = getCollection("meetings-wantToMeet");

test("who wants to meet somebody does, when both and a table are free", async () => {
  const { communityId, ann, bob, eve, sent } = testEvent();
  const community = getCollection("communities").findOne(communityId) ?? expect.fail();
  const minutes = { communityId, duration: 30 };
  getCollection("meetings-timeSlotSets").insert({
    ...minutes,
    startsAt: at(1, "09:00"),
    endsAt: at(1, "09:30"),
  });
  getCollection("resources-locations").insert({ communityId, name: "Table", isReservable: true });
  const session = getCollection("meetings").insert({ ...minutes, name: "Talk", startsAt: at(1, "09:00") });
  // Attending the talk keeps Ann busy at 09:00, so 09:30 is the only time left for her.
  getCollection("meetings-memberships").insert({ communityId, meetingId: session, personId: ann });
  for (const [requesterId, requesteeId] of [
    [ann, eve],
    [ann, bob],
    [eve, bob],
    [bob, ann],
  ])
    wishes.insert({ communityId, requesterId, requesteeId });

  // Ann has time for one, and Bob wants to meet her too.
  expect(await scheduleWishes(community)).toEqual({ arranged: 2, left: 1 });
  // Bob and Ann wish for each other, so theirs is handled first and takes 09:30, which settles
  // both wishes. Ann then has no time for Eve, while Eve and Bob get 09:00.
  const arranged = getCollection("meetings")
    .find({ isPrivate: true }, { sort: { startsAt: 1 } })
    .fetch();
  expect(
    arranged.map((meeting) => [meeting.startsAt, meeting.locationName(), meeting.peopleIds().sort()]),
  ).toEqual([
    [at(1, "09:00"), "Table", [bob, eve].sort()],
    [at(1, "09:30"), "Table", [ann, bob].sort()],
  ]);
  // Two meetings with two people each make four messages.
  expect(sent()).toEqual(Array(4).fill(SYSTEM_CAMPAIGNS.SEND_ANONYMOUS_PRIVATE_MEETING_NOTIFICATION));
  expect(wishes.find({ meetingId: null }).map((wish) => wish.requesteeId)).toEqual([eve]);

  // What somebody has called off is not arranged again.
  for (const { _id } of arranged) getCollection("meetings").findOne(_id)?.cancel();
  // Ann is free again at 09:30 and now meets Eve. The cancelled meetings' wishes keep their
  // meetingId, so they are no longer open.
  expect(await scheduleWishes(community)).toEqual({ arranged: 1, left: 0 });
  expect(await scheduleWishes(community)).toEqual({ arranged: 0, left: 0 });
});

test("who wants to meet a booth meets who works there, and a helper from another one only when nobody does", async () => {
  const { communityId, ann, bob, eve } = testEvent();
  const community = getCollection("communities").findOne(communityId) ?? expect.fail();
  const meetings = getCollection("meetings");
  const slots = { communityId, duration: 30, startsAt: at(1, "09:00"), endsAt: at(1, "10:00") };
  getCollection("meetings-timeSlotSets").insert(slots);
  const [organizationId, another] = [randomId(), randomId()];
  const staff = getCollection("organizations-memberships");
  staff.addMembers({ communityId, organizationId: another, peopleIds: [eve] });
  staff.addMembers({ communityId, organizationId, peopleIds: [eve] });
  const meet = async () => {
    wishes.insert({
      communityId,
      requesterId: ann,
      requesteeId: organizationId,
      requesteeType: "ORGANIZATION",
    });
    expect(await scheduleWishes(community)).toEqual({ arranged: 1, left: 0 });
    const met = meetings.findOne({ isPrivate: true })?.peopleIds();
    // Has to go before the next round: a private meeting that the two already have would make the
    // wish fail.
    meetings.remove({ isPrivate: true });
    wishes.remove({ communityId });
    return met?.filter((id) => id !== ann);
  };
  expect(await meet()).toEqual([eve]);
  staff.addMembers({ communityId, organizationId, peopleIds: [bob] });
  // Eve's earlier meeting has been removed, so it isn't a fuller calendar that puts Bob before
  // her.
  expect(await meet()).toEqual([bob]);
});
