/*
 * Joins a meeting and leaves it again through the browser's collections, checking that the
 * membership read back carries the application's own join addresses, built from its id.
 */
import { Cache } from "korvessa-platform/cache/cache";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { randomId } from "korvessa-platform/random";
import "korvessa-collections/collections";
import { expect, test, vi } from "vitest";

// Hoisting runs this before the imports, so the setting exists by the time their modules load and
// Membership's constructor reads it.
vi.hoisted(() => {
  globalThis.korvessaSettings = { public: { secureZoomURLs: true } };
});

test("the browser gets no links of the video service, and shows at once what a member does", () => {
  keepDocumentsIn(new Cache());
  const [communityId, meetingId, personId, role] = [randomId(), randomId(), randomId(), randomId()];
  const memberships = getCollection("meetings-memberships");
  getCollection("meetings-roles").table.insert({ _id: role, communityId, key: "attendee" });
  // One seat of one is already counted, yet the new membership is expected off the wait list.
  getCollection("meetings").table.insert({ _id: meetingId, communityId, capacity: 1, membershipsCount: 1 });
  const wish = { meetingId, personId, communityId };
  // The wish names no role; the attendee role expected below has to be filled in.
  const { insertedId = "" } = memberships.upsert({ meetingId, personId }, { $set: wish });
  const joinUrl = `${location.origin}/zoom/join?id=${insertedId}`;
  expect(memberships.findOne(insertedId)).toMatchObject({
    rolesIds: [role],
    isWaitListed: false,
    externalWebinar: { joinUrl, joinUrlWeb: `${joinUrl}&w=1`, startUrl: `${joinUrl}&s=1` },
  });
  expect(memberships.removeBy("owner", { communityId, personId, meetingIds: [meetingId] })).toBe(1);
});
