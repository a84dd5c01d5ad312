/*
 * Calls the offline fetch as a connected member and compares the ids that come back with what was
 * stored: the member's own notes, those changed since a time, a collection too large for one
 * answer, and the places of private meetings. Both tests share one event, which is started once
 * before them.
 */
import "korvessa-api/api/offline/methods/bulk-fetchers/documents";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { memberOf } from "korvessa-utilities/common/operation";
import { afterAll, beforeAll, expect, test } from "vitest";

let event: TestEvent;
beforeAll(async () => {
  event = await TestEvent.start();
});
afterAll(() => event.stop());

test("a device gets what its user may read, in slices when it is much, and later only what has changed", async () => {
  const { member, otherMember } = event.people;
  const since = new Date();
  const own = event.store("notes", { ...member, updatedAt: new Date(0) });
  // Changed at exactly the time that is asked for later. The method compares with $gte, so this
  // one has to be sent.
  const changed = event.store("notes", { ...member, updatedAt: since });
  event.store("notes", { ...otherMember, updatedAt: since });
  const client = await event.connect("member");
  const fetch = async (terms: object): Promise<unknown> => {
    const { error, result } = await client.call("offline/documents#fetch", {
      communityId: event.communityId,
      ...terms,
    });
    expect(error).toBeUndefined();
    return result;
  };
  // Sorted, because the tests ask which documents come and not in what order.
  const idsOf = (answer: unknown): string[] => {
    const documents = memberOf(answer, "documents");
    return Array.isArray(documents) ? documents.map(({ _id }) => String(_id)).toSorted() : [];
  };
  expect(idsOf(await fetch({ collectionName: "notes" }))).toEqual([own, changed].toSorted());
  expect(idsOf(await fetch({ collectionName: "notes", since }))).toEqual([changed]);

  // With the two from above the member has 503 notes, more than the 500 that are sent at once. The
  // call without a slice therefore brings no documents, only 0 as the slice to begin with.
  const many = Array.from({ length: 501 }, () => event.store("notes", member));
  const found: string[] = [];
  let answer = await fetch({ collectionName: "notes" });
  // Slice 0 is falsy, so the end has to be told by undefined. An empty slice does not end the loop
  // either.
  for (let next = memberOf(answer, "next"); next !== undefined; next = memberOf(answer, "next")) {
    answer = await fetch({ collectionName: "notes", slice: next });
    found.push(...idsOf(answer));
  }
  // Compared as lists, so a note that came in two slices would fail this just as a lost one would.
  expect(found.toSorted()).toEqual([own, changed, ...many].toSorted());
  const { error } = await client.call("offline/documents#fetch", { collectionName: "api-keys" });
  expect(error).toMatchObject({ error: "validation-error" });
});

test("a device gets the places that were typed for its user's own private meetings, and no others", async () => {
  const collectionName = "resources-locations";
  const { communityId } = event;
  // Both people get a place, a private meeting there and a membership, but only the member's place
  // is kept for the comparison.
  const [own] = [event.people.member, event.people.otherMember].map(({ personId }) => {
    const locationId = event.store(collectionName, { communityId, isManaged: false });
    const meetingId = event.store("meetings", { communityId, isPrivate: true, locationId });
    event.store("meetings-memberships", { communityId, meetingId, personId });
    return locationId;
  });
  const client = await event.connect("member");
  const { result } = await client.call("offline/documents#fetch", { communityId, collectionName });
  expect(memberOf(result, "documents")).toEqual([expect.objectContaining({ _id: own })]);
});
