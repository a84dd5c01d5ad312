/*
 * Checks which place a new wish gets in its requester's list.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections/meetings/want-to-meet";
import { expect, test } from "vitest";

test("wishes go to the end of their owner's list, unless they name another place", () => {
  testStore();
  const requests = getCollection("meetings-wantToMeet");
  const [communityId, requesterId, other] = [randomId(), randomId(), randomId()];
  const orderOf = (fields: object) =>
    requests.findOne(requests.insert({ communityId, requesterId, requesteeId: randomId(), ...fields }))
      ?.order;
  // The inserts run in this order: 0 counts as no place and goes behind the 7, to 8; -3 is raised
  // to 0; the other requester's list begins at 0.
  expect([{}, {}, { order: 7 }, { order: 0 }, { order: -3 }, { requesterId: other }].map(orderOf)).toEqual([
    0, 1, 7, 8, 0, 0,
  ]);
});
