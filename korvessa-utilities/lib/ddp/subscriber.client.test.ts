/*
 * Follows subscriptions from the asking code through `Subscriber` and the shared manager to a
 * running site, and back into the local `notes` collection. The tests share one connection, one
 * manager cache and one online state, so each has to end what it keeps open and restore what it
 * switches. Times are real, hence the pauses and the waiting for a condition.
 */
import type { JSDOM } from "jsdom";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { Cache } from "korvessa-platform/cache/cache";
import { callServerAsync, defaultConnection, receiveInto } from "korvessa-platform/client/default";
import { notes } from "korvessa-platform/client/testing/notes";
import { SiteProcess } from "korvessa-platform/client/testing/site-process";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { autorun, flush } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";
import {
  invalidateMethod,
  subscribeMethod,
} from "korvessa-utilities/lib/ddp/method-poll-data/subscribe-with-method";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { subscribeExpireIn } from "korvessa-utilities/lib/ddp/subscribe-expire-in";
import Subscriber from "korvessa-utilities/lib/ddp/subscriber";
import subscriptionManager from "korvessa-utilities/lib/ddp/subscription-manager";
import { tellFailedSubscriptionsBy } from "korvessa-utilities/lib/ddp/subscription-thrower";
import { isOnline, setOnline } from "korvessa-utilities/lib/offline/offline";
import { initializeOfflineDetection } from "korvessa-utilities/lib/offline/offline-detection";
import { provideStoreScope } from "korvessa-utilities/lib/scope/client-scope";

// Has to be there before the imported modules load, hence the hoisting.
vi.hoisted(() => (globalThis.korvessaSettings = { public: { isApp: true } }));
declare const jsdom: JSDOM;

const site = await SiteProcess.start();
beforeAll(() => {
  jsdom.reconfigure({ url: site.url });
  const cache = new Cache();
  keepDocumentsIn(cache);
  receiveInto(cache.replicas);
  provideStoreScope(() => ({ communityId: "community" }));
  setOnline(true);
});
afterAll(async () => {
  defaultConnection().disconnect();
  await site.remove();
});

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));
const isKept = (name: string) =>
  Object.values(subscriptionManager.cache).some(({ publicationName }) => publicationName === name);

test("equal subscriptions are one, carry the scope, and outlive their last user a little", async () => {
  const topic = new ReactiveVariable("a");
  const seen: boolean[] = [];
  const computation = autorun(() => {
    topic.get();
    seen.push(subscribeExpireIn(0.005, "notes", { page: 1 }).ready());
  });
  const other = subscribeExpireIn(0.005, "notes", { page: 1 });
  // The key is the EJSON text of everything but the callbacks: the scope has added `communityId`,
  // and `null` fills the place of extras that were not given.
  expect(Object.keys(subscriptionManager.cache)).toEqual([
    '["notes",{"page":1,"communityId":"community"},null]',
  ]);
  await vi.waitFor(() => expect(seen.at(-1)).toBe(true));
  await callServerAsync("notes/add", [{ text: "a" }]);
  expect(notes.find({}).count()).toBe(1);

  // The computation runs again and asks anew; the shared subscription has outlived the first run,
  // so the second finds it ready at once.
  topic.set("b");
  flush();
  expect(seen.at(-1)).toBe(true);
  computation.stop();
  // Longer than the 300 ms that 0.005 minutes make: without `other`, the subscription would have
  // ended by now.
  await pause(400);
  expect(isKept("notes")).toBe(true);
  other.stop();
  expect(isKept("notes")).toBe(true);
  await vi.waitFor(() => expect(notes.find({}).count()).toBe(0));
  expect(isKept("notes")).toBe(false);
});

test("however many subscriptions a page has, they go on when it is drawn again", async () => {
  const draw = () => Array.from({ length: 30 }, (_, page) => subscribe("notes", { page }));
  const first = draw();
  for (const subscriber of first) subscriber.stop();
  await pause(0);
  const again = draw();
  // Keeps the pages whose connection handle differs, so an empty list means that all 30
  // subscriptions were taken up again and none was reopened.
  expect(again.filter((each, page) => each.first() !== first[page]?.first())).toEqual([]);
  // A plain `stop` would keep them for a while, into the tests that follow.
  for (const subscriber of again) subscriber.subscriptions[0]?.stopNow?.();
});

test("offline everything counts as ready", () => {
  // Never ready by itself, so `true` can come only from being offline.
  const subscriber = new Subscriber().addSubscription({ ready: () => false, stop() {} });
  expect(subscriber.ready()).toBe(false);
  setOnline(false);
  expect(subscriber.ready()).toBe(true);
  setOnline(true);
  expect(subscriber.isLoading()).toBe(true);
});

test("a refused subscription is told to the user and to who asked, and asked for anew the next time", async () => {
  const log = vi.spyOn(console, "error").mockReturnValue();
  const onError = vi.fn<() => void>();
  const tellUser = vi.fn<() => void>();
  tellFailedSubscriptionsBy(tellUser);
  subscribe("nothing", {}, { options: { onError } });
  await vi.waitFor(() =>
    expect(onError).toHaveBeenCalledWith("nothing", expect.objectContaining({ error: 404 })),
  );
  expect(tellUser).toHaveBeenCalledTimes(1);
  // An `onStop` with an error forgets the entry, so the next asker opens a new subscription
  // instead of sharing the failed one.
  expect(isKept("nothing")).toBe(false);
  expect(log).toHaveBeenCalled();
});

test("an answer that stands for a subscription is shared until it is said to be outdated", async () => {
  // `note` is declared below, which works because it is read only when `fetch` is called.
  const fetch = () =>
    new Promise<void>((onReady) => void subscribeMethod("echo", { notes: [note] }, { onReady }));
  const note = { _id: "n", text: "first" };
  await Promise.all([fetch(), fetch()]);
  expect(notes.findOne("n")).toMatchObject({ text: "first" });
  // Empties the local table while the answer still counts as fresh: if the next `fetch` asked the
  // server, the note would return.
  notes.table.remove({});
  await fetch();
  expect(notes.findOne("n")).toBeUndefined();
  invalidateMethod("echo", { notes: [note] });
  await fetch();
  expect(notes.findOne("n")).toMatchObject({ text: "first" });
});

test("who was offline counts as online when what they have opened meanwhile is there", async () => {
  globalThis.ENABLED_FEATURES = ["OFFLINE"];
  const detection = initializeOfflineDetection();
  defaultConnection().disconnect();
  await vi.waitFor(() => expect(isOnline({ reactive: true })).toBe(false));
  // Straight from the manager, because a `Subscriber` counts as ready while offline. The `{}`
  // stands in the callbacks' place, and without `onStop` `hear` ignores it.
  const { sub } = subscriptionManager.subscribe("notes", { openedOffline: true }, null, {});
  const readyWhenOnline: boolean[] = [];
  // Notes readiness only while online. Exactly one `true` in the end shows that the state did not
  // turn to online before the subscription was ready.
  const following = autorun(() => {
    if (isOnline({ reactive: true })) readyWhenOnline.push(sub.ready());
  });
  defaultConnection().reconnect();
  await vi.waitFor(() => expect(sub.ready()).toBe(true));
  await vi.waitFor(() => expect(readyWhenOnline).toEqual([true]));
  following.stop();
  detection.stop();
  globalThis.ENABLED_FEATURES = undefined;
});
