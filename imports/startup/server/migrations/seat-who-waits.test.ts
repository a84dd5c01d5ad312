/*
 * Sets up a full waiting list beside a free seat and runs the migration twice. The one who has
 * waited longest must get the seat, and the other must go on waiting.
 */
import "korvessa-collections/collections";
import { seatWhoWaits } from "imports/startup/server/migrations/seat-who-waits";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

test("who has waited for a seat that is free by now has it", async () => {
  const store = testStore();
  const [communityId, meetingId, first, second] = [randomId(), randomId(), randomId(), randomId()];
  // Of 4 memberships 2 wait, so 2 of the 3 seats are taken and one is free.
  const counts = { capacity: 3, membershipsCount: 4, waitListCount: 2 };
  getCollection("meetings").table.insert({ _id: meetingId, communityId, ...counts });
  const memberships = getCollection("meetings-memberships");
  // The later one is inserted first, so that the order of insertion cannot pass for the order of
  // waiting.
  for (const [_id, day] of [
    [second, 5],
    [first, 4],
  ] as const)
    memberships.table.insert({ _id, communityId, meetingId, waitListedAt: new Date(2030, 1, day) });
  await seatWhoWaits.run(store);
  await seatWhoWaits.run(store);
  expect([first, second].map((id) => memberships.findOne(id)?.isWaitListed)).toEqual([false, true]);
});
