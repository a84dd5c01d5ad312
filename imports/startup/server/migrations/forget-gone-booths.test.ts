/*
 * Lets one person wish to meet two booths and another person, then runs the migration twice. Only
 * the wish for the booth without a profile in the community may go.
 */
import { forgetGoneBooths } from "imports/startup/server/migrations/forget-gone-booths";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { currentStore } from "korvessa-platform/store/current";
import { expect, test } from "vitest";

test("nobody waits any more to meet a booth that was taken out before", async () => {
  const { communityId, ann: requesterId, bob } = testEvent();
  const [here, gone] = [randomId(), randomId()];
  // This profile is what makes the first booth take part; the other id gets none, as if its booth
  // had been taken out.
  getCollection("organizations-profiles").table.insert({
    _id: randomId(),
    communityId,
    organizationId: here,
  });
  const wishes = getCollection("meetings-wantToMeet");
  for (const [requesteeId, requesteeType] of [
    [here, "ORGANIZATION"],
    [gone, "ORGANIZATION"],
    [bob, "PERSON"],
  ])
    wishes.table.insert({ _id: randomId(), communityId, requesterId, requesteeId, requesteeType });
  await forgetGoneBooths.run(currentStore());
  await forgetGoneBooths.run(currentStore());
  // Bob has no organization's profile either, but his wish is of type PERSON, which the migration
  // does not select.
  expect(wishes.find({}).map(({ requesteeId }) => requesteeId)).toEqual([here, bob]);
});
