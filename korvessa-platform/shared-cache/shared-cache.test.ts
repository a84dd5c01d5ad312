/*
 * Runs one scenario against the store and against Redis, then checks that a Redis copy catches up
 * after a lost connection and that a small cache drops old entries. A "process" here is just
 * another `CacheEntries` object; `onStore` and `onRedis` hide how it is made. What travels by
 * message is awaited with `vi.waitFor`.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { RedisEntries } from "korvessa-platform/shared-cache/redis-entries";
import { startRedisStandIn } from "korvessa-platform/shared-cache/testing/redis-stand-in";
import { SharedCache, useCacheEntries } from "korvessa-platform/shared-cache/shared-cache";
import type { CacheEntries } from "korvessa-platform/shared-cache/shared-cache";
import { StoreEntries } from "korvessa-platform/shared-cache/store-entries";
import { testFolder, testStore } from "korvessa-platform/store/testing";

const options = { ttl: 60_000, size: 1000 };

/** Two processes' views of the same entries, and a third that begins later. */
type Processes = Readonly<{ one: CacheEntries; other: CacheEntries; later(): Promise<CacheEntries> }>;

async function onStore(): Promise<Processes> {
  const folder = testFolder();
  const begin = (): CacheEntries => {
    // `StoreEntries` takes the current tables when it is constructed, so each view opens its store
    // just before, on the one folder they share.
    testStore({ folder });
    return new StoreEntries();
  };
  return { one: begin(), other: begin(), later: async () => begin() };
}

async function onRedis(): Promise<Processes> {
  const redis = await startRedisStandIn();
  onTestFinished(redis.stop);
  const begin = async (): Promise<CacheEntries> => {
    const entries = new RedisEntries(process.env["REDIS_URL"] ?? redis.url);
    onTestFinished(() => entries.stop());
    await entries.connect();
    return entries;
  };
  return { one: await begin(), other: await begin(), later: begin };
}

test.each([
  ["the store", onStore],
  ["Redis", onRedis],
])("all processes share what one has put into %s", async (_title, start) => {
  const { one, other, later } = await start();
  const value = { at: new Date(5), list: [1, "ü", null], "a.b": { $c: true } };
  one.set("people", "a:1", value, options);
  one.set("people", "a:2", "second", options);
  one.set("people", "b*:3", "third", { ...options, ttl: Infinity });
  one.set("other", "a:1", "another cache", options);
  one.set("people", "short", "gone", { ...options, ttl: 30 });
  expect(one.get("people", "a:1")).toEqual(value);
  // Messages arrive in the order they were sent, so once this third entry is there, the earlier
  // "a:1" is too.
  await vi.waitFor(() => expect(other.get("people", "b*:3")).toBe("third"));
  expect(other.get("people", "a:1")).toEqual(value);
  await vi.waitFor(() =>
    expect([one, other].map((entries) => entries.get("people", "short"))).toEqual([undefined, undefined]),
  );
  expect((await later()).get("people", "a:2")).toBe("second");

  other.clear("people", "a:");
  await vi.waitFor(() => expect(one.get("people", "a:1")).toBeUndefined());
  const latest = await later();
  // On Redis `clear` returns before the deletion is done, so new processes are begun until one no
  // longer finds the entry.
  await vi.waitFor(async () => expect((await later()).get("people", "a:2")).toBeUndefined());
  expect([latest.get("people", "b*:3"), latest.get("other", "a:1")]).toEqual(["third", "another cache"]);
});

test("after a lost connection a process knows what the others did meanwhile", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const redis = await startRedisStandIn();
  const [one, other] = [new RedisEntries(redis.url), new RedisEntries(redis.url)];
  onTestFinished(() => [one, other, redis].forEach((part) => part.stop()));
  await Promise.all([one.connect(), other.connect()]);
  one.set("people", "a", 1, options);
  await vi.waitFor(() => expect(other.get("people", "a")).toBe(1));
  redis.drop();
  // The write is repeated because one made while the connection is down reaches nobody.
  await vi.waitFor(() => {
    one.set("people", "b", 2, options);
    expect(other.get("people", "b")).toBe(2);
  });
});

test("a cache keeps about as many entries as it may, the newest ones", () => {
  testStore();
  // Makes the next cache call create new `StoreEntries`, on the store opened above and with the
  // count of writes at 0.
  useCacheEntries(undefined);
  const cache = new SharedCache("small", { size: 50 });
  for (let index = 0; index <= 200; index++) cache.set(String(index), index);
  const kept = Array.from({ length: 201 }, (_, index) => cache.get(String(index))).filter(
    (value) => value !== undefined,
  );
  // Every hundredth write tidies: index 100 cuts 101 entries to 50, the next ones bring them to
  // 150, and index 200 cuts again. So 150 holds even just before a tidying.
  expect(kept.length).toBeLessThanOrEqual(150);
  expect(kept.at(-1)).toBe(200);
  cache.clear();
  expect(cache.get("200")).toBeUndefined();
});
