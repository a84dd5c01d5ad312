/*
 * Runs meetings through inserts, updates and removals against a fake video service, and checks
 * both the calls that reach it and the documents that stay here. Before each test a new event and
 * a new fake are made and the outbox is started. Work that leads to outside calls is wrapped in
 * `during` and awaited, since the service is called from the outbox and its refusal comes back as
 * a rejection. Tests steer the fake through `failOnce` or by replacing a function of `service`.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { outbox } from "korvessa-platform/jobs/outbox";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { fakeVideoService } from "korvessa-collections/collections/meetings/testing/video-service";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { beforeEach, expect, test, vi } from "vitest";

const meetings = getCollection("meetings");

let event: ReturnType<typeof testEvent>;
let video: ReturnType<typeof fakeVideoService>;
beforeEach(() => {
  event = testEvent([COMMUNITY_FEATURES.MEETINGS_ZEMLO.value, COMMUNITY_FEATURES.MEETINGS_MESSAGES.value]);
  video = fakeVideoService();
  outbox.start();
});

const during = (work: () => unknown): Promise<unknown> => Promise.resolve(outbox.during(work));

/**
 * A function and not a constant, because `event` is only set before each test. An hour from 09:00
 * gives the end at 10:00 that is checked below.
 */
const live = () => ({
  communityId: event.communityId,
  name: "Live",
  startsAt: at(1, "09:00"),
  duration: 60,
  enabledForZEMLO: true,
});

test("a meeting at the video service follows the one here", async () => {
  const { communityId } = event;
  const id = String(await during(() => meetings.insert({ ...live(), meetingZEMLOMode: "WEBINAR" })));
  expect(meetings.findOne(id)?.externalWebinar).toMatchObject({ id: `outside ${id}` });

  // A new location is no news to the service and makes no call, while a new name makes one.
  await during(() => meetings.update(id, { $set: { locationId: communityId } }));
  expect(video.calls).toEqual([`create ${id}`]);
  await during(() => meetings.update(id, { $set: { name: "Still live" } }));
  expect(video.calls).toEqual([`create ${id}`, `update ${id}`]);
  expect(() =>
    meetings.update(id, { $set: { "externalWebinar.joinUrl": "https://elsewhere.example" } }),
  ).toThrow("Not allowed to change zoom data");

  // It is gone here; there it will go when the service can be reached.
  video.failOnce("remove");
  vi.spyOn(console, "error").mockReturnValue(undefined);
  await during(() => meetings.remove({ _id: id, communityId }));
  expect(meetings.findOne(id)).toBeUndefined();
  await vi.waitFor(() =>
    expect(getCollection("outbox").findOne({ retried: 1 })).toMatchObject({ data: { _id: id } }),
  );
});

test("what the service refuses is taken back, and the caller hears of it", async () => {
  const { communityId, ann, bob, as } = event;
  const _peopleRoles = as({ [ann]: "requestor", [bob]: "unresponded" });
  const booked = { ...live(), isPrivate: true, _peopleRoles };
  video.failOnce("create");
  await expect(during(() => meetings.insert(booked))).rejects.toThrow("Please try again later");
  expect(meetings.find({ communityId }).count()).toBe(0);
  expect(getCollection("meetings-memberships").find({ communityId }).count()).toBe(0);

  video.failOnce("create");
  await expect(
    during(() => meetings.insert({ ...live(), meetingZEMLOMode: "GROUP_MEETING" })),
  ).rejects.toThrow();
  // Nothing is left of the private meeting above, so the community alone finds this one. A public
  // meeting survives the refusal, without its video part.
  const publicOne = meetings.findOne({ communityId });
  expect(publicOne).toMatchObject({ name: "Live" });
  expect(publicOne).not.toHaveProperty("enabledForZEMLO");
  // It has the discussion of a meeting that is held here, not only the chat of the one that it was to be.
  expect(publicOne?.forum()).toMatchObject({ maxLevel: 2 });

  const locationId = getCollection("resources-locations").insert({ communityId, name: "Studio" });
  const id = String(await during(() => meetings.insert({ ...booked, locationId })));
  // When the service refuses the new time, the meeting and the booking of its location both go
  // back to the first day, and no period stays behind on the second.
  video.failOnce("update");
  await expect(during(() => meetings.update(id, { $set: { startsAt: at(2, "09:00") } }))).rejects.toThrow();
  expect(meetings.findOne(id)).toMatchObject({ startsAt: at(1, "09:00"), _endsAt: at(1, "10:00") });
  expect(getCollection("resources-locations").findOne(locationId)?.bookedPeriods).toMatchObject([
    { startsAt: at(1, "09:00") },
  ]);
});

test("a video meeting needs a free host, and many members need more seats", async () => {
  const { communityId } = event;
  // The check runs while the meeting is inserted, before anything is sent: the insert throws at
  // once and `calls` stays empty.
  video.service.check = () => {
    throw new MethodError("Not enough licenses available");
  };
  const meeting = { ...live(), meetingZEMLOMode: "GROUP_MEETING", capacity: 300 };
  expect(() => meetings.insert(meeting)).toThrow("Not enough licenses available");
  expect(video.calls).toEqual([]);
  video.service.check = () => undefined;
  const id = String(await during(() => meetings.insert(meeting)));

  const memberships = getCollection("meetings-memberships");
  const add = (index: number) =>
    memberships.insert(
      { communityId, meetingId: id, personId: `p${index}` },
      { noHooks: true, validate: false },
    );
  // With 269 members added the 300 seats stay; the 270th, nine tenths of 300, raises them to 500.
  // Hooks are off in `add`, so the capacity waits for the explicit call.
  for (let index = 0; index < 269; index++) add(index);
  await during(() => meetings.findOne(id)?.checkAndAdjustRecommendedCapacity());
  expect(meetings.findOne(id)?.capacity).toBe(300);
  add(269);
  await during(() => meetings.findOne(id)?.checkAndAdjustRecommendedCapacity());
  expect(meetings.findOne(id)).toMatchObject({ capacity: 500, externalWebinar: { autoUpdated: true } });
  await vi.waitFor(() => expect(video.calls).toEqual([`create ${id}`, `update ${id}`]));
});

test("a host who is booked for another time than their meeting is reported", () => {
  const [right, moved] = [at(1, "09:00"), at(2, "09:00")].map((startsAt) =>
    meetings.insert({ ...live(), startsAt, externalWebinar: { id: "1" } }, { noHooks: true }),
  );
  // Both bookings say the first day at 09:00. One meeting starts then, the other a day later, so
  // only the latter is found, together with the period that is booked for it.
  video.service.findBookedPeriods = () =>
    [right, moved].map((meetingId = "") => ({
      meetingId,
      startsAt: at(1, "09:00"),
      _endsAt: at(1, "10:00"),
    }));
  const found = meetings.findWithInconsistentBookedPeriodTime({ type: 2, isWebinar: true });
  expect(found).toMatchObject([{ _id: moved, bookedPeriod: { startsAt: at(1, "09:00") } }]);
});
