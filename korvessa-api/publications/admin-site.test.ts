/*
 * Connects to the admin site as a visitor, a member and an administrator, and compares what each
 * may ask for. Lists, changes and counts are refused to all but the administrator, while the
 * initial data opens for everybody and differs in its contents.
 */
import { afterAll, expect, test, vi } from "vitest";
// Set before the imports, so modules that read it while loading already find an admin site.
vi.hoisted(() => (globalThis.korvessaSettings = { public: { isAdmin: true } }));
import "korvessa-api/publications";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const event = await TestEvent.start();
afterAll(() => event.stop());
const { communityId } = event;
event.store(COLLECTIONS_NAMES.PAGES, { communityId, name: "Home" });

test.each<[Role | undefined, boolean]>([
  [undefined, false],
  ["member", false],
  ["administrator", true],
])("in the admin site %s sees more than what signing in takes: %s", async (role, isAllowed) => {
  const client = await event.connect(role);
  const questions = [
    await client.subscribe("people/profiles#bySearch", { communityId, limit: 20 }),
    await client.subscribe("changes", { namespace: communityId }),
    await client.call("meta/counts", { communityId, collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES }),
  ];
  // An answer without an error is compared as an empty object, so one line serves both outcomes.
  for (const { error } of questions)
    expect(error ?? {}).toEqual(isAllowed ? {} : expect.objectContaining({ error: "permission-denied" }));

  expect((await client.subscribe("extraInitialData", { communityId })).error).toBeUndefined();
  // Those who are refused still get the event itself, but not its page.
  expect(Object.keys(client.documents(COLLECTIONS_NAMES.COMMUNITIES))).toEqual([communityId]);
  expect(Object.keys(client.documents(COLLECTIONS_NAMES.PAGES))).toHaveLength(isAllowed ? 1 : 0);
});
