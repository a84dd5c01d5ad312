/*
 * Tries `call` and the store behind it against a real site process, which the tests kill, pause
 * and begin again. The usual path is to take the site away, make calls, wait until they are in the
 * store, bring the site back, let a `SyncMethods` device make the stored calls, and read the texts
 * the server then has. Site, connection and notes are shared by the tests, so the order of tests
 * matters: a text added by one is still there for the next, which is why they compare with
 * `before` or look at the last texts only.
 */
import type { JSDOM } from "jsdom";
import { setTimeout as wait } from "node:timers/promises";
import { afterAll, beforeAll, beforeEach, expect, test, vi } from "vitest";
import type { CallCallback } from "korvessa-platform/client/calls";
import { Cache } from "korvessa-platform/cache/cache";
import { callServerAsync, defaultConnection, receiveInto } from "korvessa-platform/client/default";
import { addNote, notes, removeNotes } from "korvessa-platform/client/testing/notes";
import { SiteProcess } from "korvessa-platform/client/testing/site-process";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { parse } from "korvessa-platform/ejson";
import { call } from "korvessa-utilities/lib/ddp/call";
import { openMethodsStore, type StoredCall } from "korvessa-utilities/lib/ddp/methods-store";
import { hasUnsavedChanges } from "korvessa-utilities/lib/ddp/unsaved-changes";
import { isOnline, setOnline } from "korvessa-utilities/lib/offline/offline";
import {
  queuedCalls,
  refusedCalls,
  sendQueuedCalls,
} from "korvessa-utilities/lib/offline/database/queued-calls";
import { SyncMethods } from "korvessa-utilities/lib/offline/database/sync-methods";
import { provideStoreScope } from "korvessa-utilities/lib/scope/client-scope";

declare const jsdom: JSDOM;

const site = await SiteProcess.start();
const scope = { communityId: "community", accountId: "account", siteId: "site" };

beforeAll(async () => {
  jsdom.reconfigure({ url: site.url });
  const cache = new Cache();
  keepDocumentsIn(cache);
  receiveInto(cache.replicas);
  provideStoreScope(() => scope);
  const handle = defaultConnection().subscribe("notes");
  await vi.waitFor(() => expect(handle.ready()).toBe(true));
});
afterAll(async () => {
  defaultConnection().disconnect();
  await site.remove();
});

/**
 * Sets only what the page believes about being online. The site itself is changed by `kill` and
 * `begin`, so a test can have the two disagree.
 */
const count = (isNowOnline: boolean) => {
  setOnline(isNowOnline);
  isOnline({ reactive: true });
};
// Some tests take the store away or put another in its place, so it is opened anew before each
// one.
beforeEach(() => {
  count(true);
  globalThis.methodsStore = openMethodsStore("community");
});

async function stored(): Promise<Record<string, StoredCall>> {
  const entries: Record<string, StoredCall> = {};
  // In localForage a callback that returns a value ends the iteration, hence the `void`. Without a
  // store the result is empty.
  await globalThis.methodsStore?.iterate((entry, key) => void (entries[key] = entry));
  return entries;
}
const texts = () => callServerAsync("notes/texts", []);
const answerTo = (method: string, args: object) =>
  new Promise((resolve, reject) => {
    // Only the first answer settles the promise. A later one for the same call changes nothing.
    call(method, args, (error, result) => (error ? reject(error) : resolve(result)));
  });
/**
 * The page counts as online only after the new connection has caught up. Tests that need a change
 * made between these two moments spell the steps out instead of using this.
 */
async function comeBack(): Promise<void> {
  await site.begin();
  defaultConnection().reconnect();
  await vi.waitFor(() => expect(defaultConnection().isCaughtUp()).toBe(true));
  count(true);
}

async function makeStored(onRefused?: () => void): Promise<void> {
  const device = new SyncMethods({ syncFetch: { sync: () => Promise.resolve() }, onRefused });
  device.start();
  // The queue can be empty while the store is not: a refused call leaves the queue but may stay
  // stored for its user to read.
  await vi.waitFor(async () => expect(await queuedCalls()).toEqual([]));
  device.stop();
}

test("the scope fills in what the arguments leave out", async () => {
  // A null counts as given, so `siteId` stays null and only the absent `accountId` comes from the
  // scope.
  expect(await answerTo("echo", { communityId: "mine", siteId: null })).toEqual({
    communityId: "mine",
    siteId: null,
    accountId: "account",
  });
});

test("with a function for errors, the simulation's result comes first and then the server's", async () => {
  const results: unknown[] = [];
  const errors: unknown[] = [];
  const add = (options?: { isConnected: boolean }) =>
    new Promise<void>((resolve, reject) => {
      // `push` answers the new length. The first `add` therefore resolves at its second result,
      // when the length is 2, while the later one starts from 2 and resolves at its first, with 3.
      call(addNote, { text: "a" }, (id) => results.push(id) > 1 && resolve(), reject, options);
    });
  await add();
  expect(results).toEqual([results[0], results[0]]);
  await add({ isConnected: true });
  expect(results).toHaveLength(3);
  await new Promise<void>((resolve) => {
    call(removeNotes, undefined, undefined, (error) => resolve(void errors.push(error)));
  });
  expect(errors).toMatchObject([{ error: "not-allowed" }]);
});

test("what was called offline is done once, and its caller hears the answer when the device has made the call", async () => {
  const before = await texts();
  await site.kill();
  count(false);
  const answer = vi.fn<CallCallback>();
  call(addNote, { text: "offline" }, answer);
  // The simulation has already put the note into the page's own collection, under the id that the
  // server is later expected to answer with.
  const shown = notes.findOne({ text: "offline" })?._id;
  expect(shown).toBeDefined();
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(1));
  call(addNote, { text: "offline" }, answer);
  call("echo", { at: new Date(5) }, answer);
  // Three calls make two entries, because the repeated "offline" shares the entry of the first.
  // Both of its callers are still answered, so `shown` appears twice among the results below.
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(2));
  const calls = Object.entries(await stored());
  await comeBack();
  // Being connected again does not send the stored calls by itself here. They wait for a device,
  // and so do their callers.
  expect(await texts()).toEqual(before);
  expect(answer).not.toHaveBeenCalled();

  await makeStored();
  const echoed = { ...scope, at: new Date(5) };
  expect(answer.mock.calls.map(([, result]) => result)).toEqual([shown, shown, echoed]);
  // The key of an entry is also the key of its call. Sending it once more brings the earlier
  // result, and the texts below show "offline" a single time.
  const repeats = calls.map(([key, { methodName, terms }]) =>
    callServerAsync(methodName, [parse(terms)], { key }),
  );
  expect(await Promise.all(repeats)).toEqual(expect.arrayContaining([shown, echoed]));
  expect(await texts()).toEqual([...(Array.isArray(before) ? before : []), "offline"]);
});

test("what was refused later stays on the device for its user to read, unless its caller tells them", async () => {
  await site.kill();
  count(false);
  const fail = vi.fn();
  call("notes/remove", { reason: "old" }, fail);
  call("notes/remove", { reason: "wrong" }, fail, undefined, { tellsRefusal: true });
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(2));
  await comeBack();
  const onRefused = vi.fn();
  await makeStored(onRefused);
  // Both callers hear of the refusal, but `onRefused` runs once: the call with `tellsRefusal`
  // leaves that to its caller and is not kept either.
  expect([fail.mock.calls.length, onRefused.mock.calls.length]).toEqual([2, 1]);
  const [refused, ...others] = await refusedCalls();
  expect(refused).toMatchObject({ methodName: "notes/remove", refusal: { reason: "Notes are kept" } });
  expect(others).toEqual([]);
  // The refused entry would otherwise remain in the store and upset the counts of later tests.
  await globalThis.methodsStore?.removeItem(refused?.key ?? "");
});

test("only a second click is no call of its own", async () => {
  const before = await texts();
  await site.kill();
  count(false);
  // Inherits everything from `addNote` and differs in `isToggle` alone, so the real method stays
  // unchanged for the other tests.
  const toggle = Object.assign(Object.create(addNote), { isToggle: true });
  const device = openMethodsStore("community");
  // A phone on which thousands of badges wait is slow.
  globalThis.methodsStore = {
    ...device,
    // Writing takes 50 ms while the calls come about 5 ms apart, so a repeated call has to be
    // recognised before the earlier one has been written.
    setItem: async (key, made) => {
      await wait(50);
      await device.setItem(key, made);
    },
  };
  for (const text of ["join", "join", "leave", "join", "like", "like"]) {
    call(text === "like" ? toggle : addNote, { text });
    await wait(5);
  }
  // Of six calls five remain. The second "join" repeats the one directly before it and is dropped,
  // the third follows "leave" and counts. Both "like" calls stay, since repeating a toggle undoes
  // it.
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(5));
  await comeBack();
  await makeStored();
  const done = ["join", "leave", "join", "like", "like"];
  expect(await texts()).toEqual([...(Array.isArray(before) ? before : []), ...done]);
});

test("what is done while the new connection catches up follows what was done without one", async () => {
  const before = await texts();
  await site.kill();
  count(false);
  for (const text of ["begun in a tunnel", "ended in it"]) {
    call(addNote, { text });
    await vi.waitFor(async () => expect(JSON.stringify(await stored())).toContain(text));
  }
  await site.begin();
  defaultConnection().reconnect();
  await vi.waitFor(() => expect(defaultConnection().isCaughtUp()).toBe(true));
  // The connection has caught up, but the page still counts as offline. This call must not slip
  // past the two that are stored.
  call(addNote, { text: "written behind it" });
  // A round trip gives a call sent directly the time to arrive, so that a wrong order would show
  // at the end.
  await texts();
  count(true);
  await makeStored();
  const done = ["begun in a tunnel", "ended in it", "written behind it"];
  expect(await texts()).toEqual([...(Array.isArray(before) ? before : []), ...done]);
});

test("what is done while the device makes its calls follows them, also when the connection is lost again", async () => {
  const before = await texts();
  await site.kill();
  count(false);
  call(addNote, { text: "join again" });
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(1));
  await comeBack();
  // A paused site gives no answer, so the device's first call is still open when the next change
  // is made.
  site.pause();
  const device = new SyncMethods({ syncFetch: { sync: () => Promise.resolve() } });
  device.start();
  call(addNote, { text: "leave again" });
  // "join again" is still stored, because an entry is not removed before its answer has come. The
  // connection is then lost with both entries on the device.
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(2));
  await site.kill();
  device.stop();
  await comeBack();
  await makeStored();
  expect(await texts()).toEqual([...(Array.isArray(before) ? before : []), "join again", "leave again"]);
});

test("a fault of the server costs nothing that was done without a connection", async () => {
  await site.kill();
  count(false);
  call("notes/addToFullDisk", { text: "kept at last" });
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(1));
  await comeBack();
  const onRefused = vi.fn();
  const device = new SyncMethods({ syncFetch: { sync: () => Promise.resolve() }, onRefused });
  device.start();
  // After the fault the entry stays and is marked with `failingSince`. The first device stops
  // there, and a new one has the call done.
  await vi.waitFor(async () => expect(Object.values(await stored())[0]?.failingSince).toBeDefined());
  device.stop();
  await makeStored(onRefused);
  expect(await texts()).toContain("kept at last");
  expect(onRefused).not.toHaveBeenCalled();
});

test("a fault of the server with one call does not have the next one overtake it", async () => {
  await site.kill();
  count(false);
  for (const [method, text] of [
    ["notes/addToFullDisk", "join in vain"],
    ["notes/add", "leave at once"],
  ] as const) {
    call(method, { text });
    await vi.waitFor(async () => expect(JSON.stringify(await stored())).toContain(text));
  }
  await comeBack();
  const device = new SyncMethods({ syncFetch: { sync: () => Promise.resolve() } });
  device.start();
  // Waits for the fault of the first call. The second would succeed by itself, so only the order
  // at the end shows that it was held back.
  await vi.waitFor(async () =>
    expect(Object.values(await stored()).some(({ failingSince }) => failingSince)).toBe(true),
  );
  device.stop();
  await makeStored();
  // `texts` gives an unknown value. `Object` returns the same array and lets the types accept
  // `slice`.
  expect(Object(await texts()).slice(-2)).toEqual(["join in vain", "leave at once"]);
});

test("a call is not given up because its device was off for days after a fault of the server", async () => {
  await site.kill();
  count(false);
  call("notes/addToFullDisk", { text: "written on Friday" });
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(1));
  const [key = "", kept] = Object.entries(await stored())[0] ?? [];
  if (!kept) throw new Error("The device has kept nothing");
  // This is 60 hours ago, or 216,000,000 ms. The entry is rewritten as if it had been failing
  // since then, although no device has worked on it in between.
  const friday = Date.now() - 60 * 60 * 60_000;
  await globalThis.methodsStore?.setItem(key, { ...kept, methodDate: friday, failingSince: friday });
  await comeBack();
  const onRefused = vi.fn();
  const device = new SyncMethods({ syncFetch: { sync: () => Promise.resolve() }, onRefused });
  device.start();
  // `failingFor` appears once a device has dealt with the entry again. The long time since the
  // first fault must not count as time spent trying, or the call would be refused here.
  await vi.waitFor(async () => expect(Object.values(await stored())[0]?.failingFor).toBeDefined());
  device.stop();
  await makeStored(onRefused);
  expect(await texts()).toContain("written on Friday");
  expect(onRefused).not.toHaveBeenCalled();
});

test("a badge beyond a limit waits with what is noted of it, and nothing else waits for them", async () => {
  await site.kill();
  count(false);
  const leads = { staffOrganizationId: "booth" };
  for (const [method, args] of [
    ["scanner#scan", { text: "one badge too many", ...leads }],
    ["leads#note", { text: "wants an offer" }],
    ["notes/add", { text: "see you at nine" }],
  ] as const) {
    call(method, args);
    await vi.waitFor(async () => expect(JSON.stringify(await stored())).toContain(args.text));
  }
  await comeBack();
  const syncFetch = { sync: () => Promise.resolve() };
  const onRefused = vi.fn();
  // The first device is the one for badges, the second makes the other calls. They work on the
  // same store side by side.
  const devices = [true, false].map((forBadges) => new SyncMethods({ syncFetch, onRefused, forBadges }));
  for (const device of devices) device.start();
  // "see you at nine" is done and gone by now. The note fails along with the badge it belongs to,
  // so both stay, marked as turned away and not as refused.
  await vi.waitFor(async () =>
    expect(Object.values(await stored())).toMatchObject([{ isTurnedAway: true }, { isTurnedAway: true }]),
  );
  // The next badge is not kept waiting either.
  await answerTo("leads#note", { text: "another lead" });
  for (const device of devices) device.stop();
  // The device for badges alone is enough to empty the store. Its two calls come last, in the
  // order in which they were made.
  devices[0]?.start();
  await vi.waitFor(async () => expect(await stored()).toEqual({}));
  devices[0]?.stop();
  const done = ["see you at nine", "another lead", "one badge too many", "wants an offer"];
  expect(Object(await texts()).slice(-4)).toEqual(done);
  expect(onRefused).not.toHaveBeenCalled();
});

test("what an earlier page has kept goes before the first change of the next one", async () => {
  await site.kill();
  const earlier = { methodName: "notes/add", terms: '{"text":"leave, and load the page anew"}' };
  // Written straight into the store and dated a second back, as if another page had left it there.
  await openMethodsStore("community").setItem("ofEarlierPage", {
    ...earlier,
    methodDate: Date.now() - 1000,
    userId: null,
  });
  // The page still counts as online here, although the site is gone. The change must nevertheless
  // line up behind the stored one.
  call(addNote, { text: "join again there" });
  await comeBack();
  await makeStored();
  expect(Object(await texts()).slice(-2)).toEqual(["leave, and load the page anew", "join again there"]);
});

test.each([
  ["database", "/methods/"],
  ["whole browser", ""],
])("a %s without room loses nothing, and sends what it has kept before", async (_what, full) => {
  await site.kill();
  count(false);
  call(addNote, { text: `in time ${full}` });
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(1));
  // The tests' database lies in the same storage.
  const room = vi.spyOn(Storage.prototype, "setItem").mockImplementation(function (this: Storage, key, text) {
    // Every key includes the empty text, so the second case refuses all writes, while the first
    // refuses only keys with "/methods/".
    if (key.includes(full)) throw new DOMException("No room", "QuotaExceededError");
    // Setting the property writes to the storage without `setItem`, which is replaced at this
    // point and would call itself.
    this[key] = text;
  });
  const report = vi.spyOn(console, "error").mockReturnValue();
  try {
    const answer = answerTo("notes/add", { text: `too late ${full}` });
    await comeBack();
    await makeStored();
    await answer;
    expect(await texts()).toEqual(expect.arrayContaining([`in time ${full}`, `too late ${full}`]));
  } finally {
    room.mockRestore();
    report.mockRestore();
  }
});

test("what waits on the device is done before its user signs out", async () => {
  await site.kill();
  count(false);
  call(addNote, { text: "before leaving" });
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(1));
  // This settles while the site is still down, so it hands the calls to the connection without
  // waiting for answers. The question for the texts comes after it and must already see the
  // change.
  await sendQueuedCalls();
  const next = texts();
  await comeBack();
  expect(await next).toContain("before leaving");
  await vi.waitFor(async () => expect(await stored()).toEqual({}));
});

test("where nothing can be kept, the call itself waits for the connection", async () => {
  globalThis.methodsStore = undefined;
  count(false);
  await site.kill();
  // With no store the call has nowhere to wait but in the page. No device is needed: the answer
  // comes once the connection is back.
  const answer = answerTo("echo", {});
  await comeBack();
  expect(await answer).toEqual(scope);
});

test("a change in the first moments of a loss is kept too, and done once", async () => {
  const before = await texts();
  await site.kill();
  const kept = async () => Object.values(await stored()).filter(({ terms }) => terms.includes("interrupted"));
  const answer = vi.fn<() => void>();
  call(addNote, { text: "interrupted" }, answer);
  await vi.waitFor(async () => expect(await kept()).toHaveLength(1));
  // A change that has reached the store survives the page, so it no longer counts as unsaved even
  // though the server has not seen it.
  expect(hasUnsavedChanges()).toBe(false);
  await comeBack();
  // No device runs in this test. The connection delivers the call itself, and the stored copy has
  // to go afterwards, or a later device would find it again.
  await vi.waitFor(() => expect(answer).toHaveBeenCalledOnce());
  await vi.waitFor(async () => expect(await kept()).toEqual([]));
  expect(await texts()).toEqual([...(Array.isArray(before) ? before : []), "interrupted"]);
});

test("a page that loses its connection before it has the script of its database keeps changes, and sends them behind earlier ones", async () => {
  await site.kill();
  count(false);
  const ofEarlierPage = { methodName: "notes/add", terms: '{"text":"earlier"}', userId: null };
  await openMethodsStore("community").setItem("earlier", { ...ofEarlierPage, methodDate: Date.now() - 1000 });
  // `doMock` affects only imports made after it. The earlier entry is therefore written with the
  // real library, and the store opened next fails to load it.
  vi.doMock("korvessa-vendor/localforage", () => Promise.reject(new Error("no connection")));
  globalThis.methodsStore = openMethodsStore("community");
  call("notes/add", { text: "at once" });
  // One entry and not two: what the earlier page has kept cannot be seen while the library is
  // missing. It still has to be sent first once the library loads.
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(1));
  await vi.waitFor(() => expect(hasUnsavedChanges()).toBe(false));
  call("notes/add", { text: "and another" });
  await vi.waitFor(async () => expect(Object.values(await stored())).toHaveLength(2));
  vi.doUnmock("korvessa-vendor/localforage");
  await comeBack();
  await makeStored();
  expect(Object(await texts()).slice(-3)).toEqual(["earlier", "at once", "and another"]);
  expect(await stored()).toEqual({});
});

test("a change outlives the page also where the browser has failed to open its database once", async () => {
  const { default: library } = await vi.importActual<{ default: LocalForage }>("korvessa-vendor/localforage");
  const failing = (options: LocalForageOptions) => {
    // An instance made without a named driver gets another name, so whatever is written there is
    // not found by the store opened at the end.
    if (!options.driver) return library.createInstance({ ...options, name: "another place" });
    const database = library.createInstance(options);
    // Only the first `ready` fails, and the next one is the library's own again. Finding "once"
    // later shows that the entry reached the real database all the same.
    vi.spyOn(database, "ready").mockRejectedValueOnce(new Error("no backing store"));
    return database;
  };
  vi.doMock("korvessa-vendor/localforage", () => ({
    default: { LOCALSTORAGE: library.LOCALSTORAGE, createInstance: failing },
  }));
  await openMethodsStore("another community").setItem("once", {
    methodName: "notes/add",
    terms: "{}",
    methodDate: Date.now(),
    userId: null,
  });
  vi.doUnmock("korvessa-vendor/localforage");
  globalThis.methodsStore = openMethodsStore("another community");
  expect(await stored()).toHaveProperty("once");
  await globalThis.methodsStore.removeItem("once");
});

test("a change whose answer does not come is kept before anybody knows that the connection is dead", async () => {
  const kept = async () => Object.values(await stored()).filter(({ terms }) => terms.includes("in a tunnel"));
  // Pausing leaves the connection open, so nothing reports a loss. The change has to be stored
  // merely because its answer is late, and it is removed when the answer comes.
  site.pause();
  const answer = answerTo("notes/add", { text: "in a tunnel" });
  await vi.waitFor(async () => expect(await kept()).toHaveLength(1));
  await vi.waitFor(() => expect(hasUnsavedChanges()).toBe(false));
  site.resume();
  await answer;
  await vi.waitFor(async () => expect(await kept()).toEqual([]));
});

test("the browser asks whoever leaves while a change waits in this page alone", async () => {
  globalThis.methodsStore = undefined;
  // `dispatchEvent` answers false when a listener has prevented the event, which is how a page has
  // the browser ask. True means that one may leave freely.
  const leave = () => dispatchEvent(new Event("beforeunload", { cancelable: true }));
  await site.kill();
  await vi.waitFor(() => expect(defaultConnection().status().connected).toBe(false));
  // A call marked `isUnnoticed` waits as well, but does not hold anybody back.
  call("echo", {}, () => {}, undefined, { isUnnoticed: true });
  expect(leave()).toBe(true);
  const answer = answerTo("notes/add", { text: "waiting" });
  expect(hasUnsavedChanges()).toBe(true);
  expect(leave()).toBe(false);
  await comeBack();
  await answer;
  expect(hasUnsavedChanges()).toBe(false);
  expect(leave()).toBe(true);
});
