/*
 * Covers the cache from its keys up to memoized calls: which values share a key, when entries end,
 * how shared and local layers work together, and how a caller gets past the cache. Time is faked
 * throughout, so entries expire only when a test moves the clock. The shared store is state of the
 * cache module, which is why it is taken away after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { parse, stringify } from "korvessa-platform/ejson";
import {
  Cache,
  contentKey,
  memoizeWithCache,
  methodCacheableArgumentsAnalyze,
  useSharedCacheStore,
} from "korvessa-utilities/common/cache";
import moment from "korvessa-utilities/common/dates";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  useSharedCacheStore(undefined);
});

/**
 * On this day Berlin and Paris are both one hour ahead of UTC and Tokyo nine; the key holds the
 * offset, not the name of the zone.
 */
const at = "2026-03-04T12:00:00Z";
test.each([
  [{ a: 1, b: [new Date(5), null] }, { b: [new Date(5), null], a: 1 }, true],
  [["p1", { fields: { a: 1, b: 1 } }], ["p1", { fields: { b: 1, a: 1 } }], true],
  [{ sort: { a: 1, b: 1 } }, { sort: { b: 1, a: 1 } }, false],
  [{ a: undefined }, {}, false],
  [["1"], [1], false],
  [[null], ["null"], false],
  [/a/g, /a/, false],
  [new Date(5), 5, false],
  [moment.tz(at, "Europe/Berlin"), moment.tz(at, "Europe/Paris"), true],
  [moment.tz(at, "Europe/Berlin"), moment.tz(at, "Asia/Tokyo"), false],
])("%# keys of equal content are one, others are not", (a, b, isOne) => {
  expect(contentKey(a) === contentKey(b)).toBe(isOne);
});

test("a key may hold itself", () => {
  const key: Record<string, unknown> = { a: 1 };
  // The inner "key" leads back to the outermost object, which is number 0 among the objects above
  // it, hence ^0.
  key["self"] = { key };
  expect(contentKey(key)).toBe('{"a":1,"self":{"key":^0}}');
});

test("entries end with their time or when there are too many, the unused first", () => {
  const cache = new Cache<string>({ keyPrefix: "t", ttl: 100, size: 2 });
  cache.set({ id: 1 }, "one");
  cache.set({ id: 2 }, "two");
  // Reading moves entry 1 behind entry 2, so 2 is the one to go when the third comes in.
  expect(cache.get({ id: 1 })).toBe("one");
  cache.set({ id: 3 }, "three");
  expect([1, 2, 3].map((id) => cache.get({ id }))).toEqual(["one", undefined, "three"]);
  // An entry is already over at exactly its ttl, not just after it.
  vi.advanceTimersByTime(100);
  expect(cache.get({ id: 1 })).toBeUndefined();

  const rolling = new Cache({ keyPrefix: "t", ttl: 100, rollingTtl: true });
  rolling.set("a", 1);
  vi.advanceTimersByTime(60);
  // This read at 60 moves the end from 100 to 160, so the read at 120 still finds the entry.
  rolling.get("a");
  vi.advanceTimersByTime(60);
  expect(rolling.get("a")).toBe(1);
});

test("keys that come from outside cannot fill the memory", () => {
  const cache = new Cache<number>({ keyPrefix: "large", ignoreAppSettings: true });
  // Each key comes to a little over 100,000 characters, so five exceed the limit of 500,000 and
  // four stay. The default of 1000 entries is never reached.
  for (let number = 0; number < 20; number++) cache.set([number, "x".repeat(100_000)], number);
  const kept = Array.from({ length: 20 }, (_, number) => cache.get([number, "x".repeat(100_000)]));
  expect(kept.filter((value) => value !== undefined)).toEqual([16, 17, 18, 19]);
});

test("shared entries are seen by every process, under the cache's name; a layer in front answers for a moment", () => {
  // Plays the storage that processes share. Values go in as text and come out parsed, so the date
  // has to survive that.
  const entries = new Map<string, string>();
  const reads: string[] = [];
  useSharedCacheStore((name) => ({
    get: (key) => {
      reads.push(name);
      const text = entries.get(name + key);
      return text === undefined ? undefined : parse(text);
    },
    set: (key, value) => void entries.set(name + key, stringify(value)),
  }));
  const options = { keyPrefix: "method", useRedis: true, ttl: 10_000 };
  // Every line makes a new Cache, as another process would; only the map connects them.
  new Cache(options).set(["a"], { at: new Date(5) });
  expect(new Cache(options).get(["a"])).toEqual({ at: new Date(5) });
  expect(new Cache({ ...options, keyPrefix: "other" }).get(["a"])).toBeUndefined();

  // Forgets the two reads made above, so that only those of the layered cache count.
  reads.length = 0;
  // The first read finds nothing nearby, asks the shared store and copies the answer into the
  // local layer, which answers the second. That layer keeps entries for 1000 ms at most, despite
  // the ttl of 10,000, so after 2000 ms the shared store is asked again.
  const layered = new Cache({ ...options, multiLayer: true });
  layered.get(["a"]);
  layered.get(["a"]);
  expect(reads).toHaveLength(1);
  vi.advanceTimersByTime(2000);
  layered.get(["a"]);
  expect(reads).toHaveLength(2);
});

test("equal calls are made once; a result that counts as false is a miss", () => {
  const count = vi.fn(({ of }: { of: number[] }) => of.length);
  const counted = memoizeWithCache(count, "counted", { ignoreAppSettings: true });
  expect([counted({ of: [1] }), counted({ of: [1] }), counted({ of: [] }), counted({ of: [] })]).toEqual([
    1, 1, 0, 0,
  ]);
  // One call for [1], whose result 1 is kept, and two for [], since 0 is not.
  expect(count).toHaveBeenCalledTimes(3);
});

test("a caller asks among the options to bypass the cache, and the method never sees it", () => {
  expect(methodCacheableArgumentsAnalyze(["id", { fields: { a: 1 }, skipMethodCacheable: true }])).toEqual({
    skipMethodCacheable: true,
    resolvedArguments: ["id", { fields: { a: 1 } }],
  });
  // Without the request the arguments keep their number and places, also an undefined one.
  expect(methodCacheableArgumentsAnalyze([{ _id: "a" }, undefined])).toEqual({
    skipMethodCacheable: false,
    resolvedArguments: [{ _id: "a" }, undefined],
  });
});
