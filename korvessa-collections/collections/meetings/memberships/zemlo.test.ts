/*
 * Follows members of live meetings through the outbox to a fake video service, whose list of calls
 * shows what was asked of it and in which order. The first test covers registration and the wait
 * list; the second leads one membership through audience, stage, host and back, then removes it.
 * Work that is awaited can be checked right after `during`, background work only with
 * `vi.waitFor`.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { outbox } from "korvessa-platform/jobs/outbox";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { fakeVideoService } from "korvessa-collections/collections/meetings/testing/video-service";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";
import { beforeEach, expect, test, vi } from "vitest";

const { ATTENDEE, SPEAKER, TRADE_SHOW_HOST } = ROLES_KEYS;
const meetings = getCollection("meetings");
const memberships = getCollection("meetings-memberships");

let event: ReturnType<typeof testEvent>;
let video: ReturnType<typeof fakeVideoService>;
beforeEach(() => {
  event = testEvent([COMMUNITY_FEATURES.MEETINGS_ZEMLO.value]);
  video = fakeVideoService();
  outbox.start();
  // The code under test goes by these flags and not by the role keys, so the roles need them
  // before any membership is made.
  const flags = { [SPEAKER]: "enabledForWebinarPanelist", [TRADE_SHOW_HOST]: "enabledForWebinarHost" };
  for (const [key, flag] of Object.entries(flags))
    getCollection("meetings-roles").update({ key }, { $set: { [flag]: true } }, { noHooks: true });
});

/**
 * Wraps a change so that the test goes on once the outbox work awaited with it is done;
 * registrations are not awaited and may come later.
 */
const during = (work: () => unknown): Promise<unknown> => Promise.resolve(outbox.during(work));

test("who waits for a seat gets the way into a live meeting with it", async () => {
  const { communityId, ann, bob } = event;
  const live = { communityId, startsAt: at(1, "09:00"), duration: 60, enabledForZEMLO: true };
  const full = { capacity: 1, enabledForWaitList: true, meetingZEMLOMode: "GROUP_MEETING" };
  const meetingId = String(await during(() => meetings.insert({ ...live, ...full })));
  const join = (personId: string) => memberships.insert({ meetingId, personId, communityId });
  const [seated, waiting] = [join(ann), join(bob)];
  // Asks for registrations again; bob must be left out of them as long as waitListedAt is set.
  memberships.reprocessMembershipsMissingZoomData(communityId);
  const isDone = () => expect(getCollection("outbox").find({}).count()).toBe(0);
  await vi.waitFor(isDone);
  // Sets ignore order and repetition, since ann may be registered on joining and again by the
  // reprocessing.
  expect(new Set(video.calls)).toEqual(new Set([`create ${meetingId}`, `register ${seated}`]));

  // Seats bob directly, although the capacity is still 1: getting the seat must be enough to
  // register him.
  memberships.update(waiting, { $set: { _waitListNow: false } });
  await vi.waitFor(isDone);
  expect(video.calls.at(-1)).toBe(`register ${waiting}`);
});

test("each member of a webinar gets the way in that belongs to their role", async () => {
  const { communityId, ann, rolesIds } = event;
  const live = { communityId, startsAt: at(1, "09:00"), duration: 60, enabledForZEMLO: true };
  const id = String(await during(() => meetings.insert({ ...live, meetingZEMLOMode: "WEBINAR" })));
  let _id = "";
  await during(() => (_id = memberships.insert({ meetingId: id, personId: ann, communityId })));
  await vi.waitFor(() => expect(video.calls).toEqual([`create ${id}`, `register ${_id}`]));
  // The fake's registration has stored no link, so the membership still counts as missing one.
  expect(memberships.findMembershipsMissingZoomData(communityId).map((each) => each._id)).toEqual([_id]);

  const become = (key: RoleKey) =>
    during(() => memberships.update(_id, { $set: { rolesIds: rolesIds(key) } }));
  await become(SPEAKER);
  expect(video.calls.at(-1)).toBe(`add ${ann}`);
  const onStage = {
    "externalWebinar.joinUrl": "https://join.example",
    "externalWebinar.zoomPanelistId": "7",
  };
  // Written by hand, as the test needs a stored panelist id: without one, leaving the stage would
  // queue no removal.
  memberships.update(_id, { $set: onStage });
  expect(memberships.findOne(_id)?.externalWebinarIsReady).toBe(true);
  expect(memberships.findOne(_id)?.getExternalWebinarUrlData()).toEqual({ url: "https://join.example" });

  await become(TRADE_SHOW_HOST);
  // Removal is the last call because a host is not registered afterwards; the way in is now the
  // start link copied from the meeting.
  expect(video.calls.at(-1)).toBe(`remove ${ann}`);
  expect(memberships.findOne(_id)?.getExternalWebinarUrlData()).toEqual({
    url: "https://start.example",
    isStarting: true,
  });

  // The way back into the audience is a registration, once the place on the stage is closed.
  await become(SPEAKER);
  expect(memberships.findOne(_id)?.externalWebinar).not.toHaveProperty("startUrl");
  // Emptied so that the next check sees the exact order: the registration is queued only after the
  // removal has succeeded.
  video.calls.length = 0;
  await become(ATTENDEE);
  await vi.waitFor(() => expect(video.calls).toEqual([`remove ${ann}`, `register ${_id}`]));

  // They are gone here at once, whatever the service says.
  vi.spyOn(console, "error").mockReturnValue(undefined);
  // The removal of the membership doesn't wait for the service, so the failure shows up only as a
  // warning.
  video.failOnce("remove");
  await during(() => memberships.remove(_id));
  expect(memberships.findOne(_id)).toBeUndefined();
  await vi.waitFor(() =>
    expect(console.warn).toHaveBeenCalledWith(
      `Error while removing panelist for {meeting: ${id}, person: ${ann}}`,
      expect.any(Error),
    ),
  );
});
