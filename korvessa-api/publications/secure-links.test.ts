/*
 * Checks that a webinar's link reaches neither a member nor an administrator, whether through
 * subscriptions or the offline fetch. Each run stores a meeting and a seat that carry the link,
 * then searches everything the client received.
 */
import { afterAll, expect, test, vi } from "vitest";

// Has to run before the modules below load, so that one reading the setting while loading finds
// it; they are imported dynamically for the same order.
vi.hoisted(() => (globalThis.korvessaSettings = { public: { secureZoomURLs: true } }));

await import("korvessa-api/publications");
await import("korvessa-api/api/offline/methods/bulk-fetchers/documents");
const { TestEvent } = await import("korvessa-api/utils/testing/event");
const { stringify } = await import("korvessa-platform/ejson");
const { COLLECTIONS_NAMES } = await import("korvessa-utilities/constants/collections-names");

const event = await TestEvent.start();
afterAll(() => event.stop());

const { communityId, people } = event;
const link = "https://video.example/secret";
const externalWebinar = { id: "5", startUrl: link, joinUrl: link };

test.each(["member", "administrator"] as const)("no link of the video service reaches a %s", async (role) => {
  const { personId } = people[role];
  const startsAt = new Date(Date.now() + 3_600_000);
  const meetingId = event.store(COLLECTIONS_NAMES.MEETINGS, { communityId, startsAt, externalWebinar });
  const seat = {
    communityId,
    meetingId,
    personId,
    rolesIds: [],
    externalWebinar: { ...externalWebinar, joinUrlWeb: link },
  };
  const seatId = event.store(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS, seat);
  event.openToAll();
  const client = await event.connect(role);
  await client.subscribe("meetings/memberships#byOwner", { communityId, personId, meetingIds: [meetingId] });
  await client.subscribe("meetings/meetings#appBySearch", { communityId, limit: 20 });
  for (const collectionName of [COLLECTIONS_NAMES.MEETINGS, COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS])
    await client.call("offline/documents#fetch", { communityId, collectionName });
  // The seat must arrive with its webinar, or the link's absence could just mean that nothing was
  // sent.
  expect(client.documents(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)[seatId]).toHaveProperty("externalWebinar");
  expect(stringify(client.messages)).not.toContain(link);
});
