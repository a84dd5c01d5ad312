/*
 * Checks the order of work in the migration and removal managers: the device is changed first, and
 * only then is the time noted up to which the server was followed. Stores are plain maps that the
 * tests can look into, and fake timers pass the waiting times at once.
 */
import type { DeviceStore } from "korvessa-utilities/lib/offline/database/device-database";
import {
  MIGRATIONS_KEY,
  MigrationSyncManager,
} from "korvessa-utilities/lib/offline/database/migration-sync-manager";
import {
  REMOVED_ITEMS_KEY,
  RemoveSyncManager,
} from "korvessa-utilities/lib/offline/database/remove-sync-manager";
import Subscriber from "korvessa-utilities/lib/ddp/subscriber";
import * as client from "korvessa-platform/client/default";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

// Only callServer is replaced; the rest of the module stays real.
vi.mock(import("korvessa-platform/client/default"), async (load) => ({
  ...(await load()),
  callServer: vi.fn(),
}));

/**
 * The map is used directly, not copied, so a test sees each write and two managers can share what
 * is kept.
 */
function storeOf(values: Map<string, unknown>): DeviceStore {
  return {
    getItem: async (key) => values.get(key),
    setItem: async (key, value) => void values.set(key, value),
    removeItem: async (key) => void values.delete(key),
    keys: async () => [...values.keys()],
    length: async () => values.size,
  };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("each order to clear is carried out before its time is noted, and then the device is filled again", async () => {
  const noted = new Map<string, unknown>();
  const steps: string[] = [];
  // Yields once before it records its step, so a manager that did not wait for clear would show
  // the time as noted already.
  const clear = vi.fn(async () => {
    await Promise.resolve();
    steps.push(`cleared, noted ${noted.has(MIGRATIONS_KEY)}`);
  });
  const [first, last] = [new Date(1), new Date(2)];
  vi.mocked(client.callServer).mockImplementation((_name, _params, _options, callback) => {
    callback?.(undefined, [
      { action: "clear", createdAt: first },
      { action: "clear", createdAt: last },
    ]);
  });
  const database = { clear, configStore: storeOf(noted) };
  const manager = new MigrationSyncManager({ database, reset: () => steps.push("filled") });
  manager.start();
  await vi.advanceTimersByTimeAsync(5000);
  manager.stop();
  expect(steps).toEqual(["cleared, noted false", "cleared, noted false", "filled"]);
  // The later of the two orders gives the time, as the very same Date object.
  expect(noted.get(MIGRATIONS_KEY)).toBe(last);
});

test("an order that could not be asked for is asked for again", async () => {
  const lastOrder = new Date(1);
  const noted = new Map<string, unknown>([[MIGRATIONS_KEY, lastOrder]]);
  vi.spyOn(console, "error").mockReturnValue();
  vi.mocked(client.callServer).mockImplementation((_name, _params, _options, callback) => {
    callback?.(new Error("The server is busy"), undefined);
  });
  const database = { clear: vi.fn(), configStore: storeOf(noted) };
  const manager = new MigrationSyncManager({ database, reset: vi.fn() });
  manager.start();
  await vi.advanceTimersByTimeAsync(5000);
  manager.stop();
  // The failed call leaves the noted time as it was, so the next request starts from there.
  expect(noted.get(MIGRATIONS_KEY)).toBe(lastOrder);
});

test("what was removed on the server leaves the device, and the time moves on when it has", async () => {
  const noted = new Map<string, unknown>();
  const removeItem = vi.fn(async () => {});
  const database = {
    canAccess: () => true,
    configStore: storeOf(noted),
    // Only "notes" has a store, so the record for "unknown" deletes nothing and must not stop the
    // one after it.
    getStore: (name: string) => (name === "notes" ? { removeItem, length: async () => 0 } : undefined),
  };
  // No community or account is given, so subscribing again after the batch returns early and needs
  // no connection.
  const manager = new RemoveSyncManager({ database });
  const createdAt = new Date(5);
  manager.processRemovedItems([
    { collectionName: "unknown", itemIds: ["x"], createdAt: new Date(4) },
    { collectionName: "notes", itemIds: ["a", "b"], createdAt },
  ]);
  // Exactly the quiet time of the debounce; a shorter advance would leave the batch waiting.
  await vi.advanceTimersByTimeAsync(5000);
  expect(removeItem.mock.calls).toEqual([["a"], ["b"]]);
  expect(noted.get(REMOVED_ITEMS_KEY)).toBe(createdAt);
});

test("what is removed between two visits is asked for at the second, also when nothing was removed before", async () => {
  // Returning the subscriber keeps the chained add calls working while nothing is subscribed.
  const asked = vi.spyOn(Subscriber.prototype, "add").mockReturnThis();
  // Both visits use this one map, as two page loads on the same device would.
  const database = { canAccess: () => true, configStore: storeOf(new Map()), getStore: () => undefined };
  const visit = (): Promise<void> =>
    new RemoveSyncManager({ database, communityId: "event", accountId: "account" }).subscribeRemovedItems();
  // The faked clock stands still until it is advanced, so this equals the time that the first
  // visit notes.
  const firstVisit = new Date();
  await visit();
  await vi.advanceTimersByTimeAsync(60_000);
  await visit();
  // Without a personId the account's subscription is the last one added. It carries the first
  // visit's time, not the one a minute later.
  expect(asked).toHaveBeenLastCalledWith("offline/removedItems#byAccountId", {
    createdAt: firstVisit,
    accountId: "account",
  });
});
