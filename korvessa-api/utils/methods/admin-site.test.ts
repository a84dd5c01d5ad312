/*
 * Checks that, with the admin setting on, a method for whoever is signed in answers administrators
 * alone, while one open to anybody still answers each role and a visitor.
 */
import { afterAll, expect, test, vi } from "vitest";
import { ValidatedMethod } from "./validated-method";
import { ROLES, TestEvent } from "korvessa-api/utils/testing/event";

// Vitest lifts this above the imports, so the setting exists before the imported modules are
// evaluated.
vi.hoisted(() => (globalThis.korvessaSettings = { public: { isAdmin: true } }));

const event = await TestEvent.start();
afterAll(() => event.stop());
const { communityId } = event;

const options = { validate: null, run: () => true } as const;
new ValidatedMethod({ ...options, name: "work", authorizable: { loggedInOnly: true } });
new ValidatedMethod({ ...options, name: "signIn", authorizable: { loggedInOnly: false } });

test.each([undefined, ...ROLES])("in the admin site %s needs to administer the community", async (role) => {
  const client = await event.connect(role);
  expect(await client.call("signIn", { communityId })).toMatchObject({ result: true });
  expect(await client.call("work", { communityId })).toMatchObject(
    role === "administrator" ? { result: true } : { error: { error: "permission-denied" } },
  );
});
