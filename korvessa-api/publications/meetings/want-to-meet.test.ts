/*
 * Checks that a subscription to wanted meetings answers by who is connected and not by the
 * personId sent along. One stored request, from member to otherMember, serves all four cases, and
 * each case connects anew.
 */
import { afterAll, expect, test } from "vitest";
import "korvessa-api/publications/meetings/want-to-meet";
import { TestEvent, type Role } from "korvessa-api/utils/testing/event";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { WANT_TO_MEET } = COLLECTIONS_NAMES;

const event = await TestEvent.start();
afterAll(() => event.stop());
const { communityId, people } = event;
const request = event.store(WANT_TO_MEET, {
  communityId,
  requesterId: people.member.personId,
  requesteeId: people.otherMember.personId,
});

test.each<[Role | undefined, string[]]>([
  ["member", [request]],
  ["staff", []],
  ["memberElsewhere", []],
  [undefined, []],
])("%s gets the own requests only, whoever is asked for", async (role, ids) => {
  const client = await event.connect(role);
  const { error } = await client.subscribe("meetings/wantToMeet#search", {
    communityId,
    personId: people.member.personId,
  });
  // Readers without requests of their own get an empty answer, not an error, even without a role.
  expect(error).toBeUndefined();
  expect(Object.keys(client.documents(WANT_TO_MEET))).toEqual(ids);
});
