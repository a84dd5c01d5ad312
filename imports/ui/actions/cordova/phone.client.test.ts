/*
 * Drives the phone's start-up code against a simulated shell, from a link, notification or sign-in
 * to the page, scope or colour that comes of it. The set-up runs once and in order: the site is
 * visited, the shell started and ready, the login listener registered, and only then are
 * notifications and links subscribed. The tests share one window, store and device scope, so those
 * that change the scope put it back at the end.
 */
import { getScopeByDomain } from "korvessa-api/api/native/methods/get-scope-by-domain";
import { cordovaRedirect } from "imports/ui/actions/cordova/helpers";
import { oneSignalInit, oneSignalTag } from "imports/ui/actions/cordova/one-signal";
import { registerPlayerOnLogin } from "imports/ui/actions/cordova/player-id";
import { setThemeColor } from "imports/ui/actions/cordova/set-theme-color";
import { universalLinksInit } from "imports/ui/actions/cordova/universal-links";
import store from "imports/ui/store";
import { defaultConnection } from "korvessa-platform/client/default";
import { visitSite } from "korvessa-ui/hooks/testing/event-site";
import { shellReady } from "korvessa-utilities/lib/cordova/plugins";
import { startShell } from "korvessa-utilities/lib/cordova/testing/shell";
import { isOnline, setOnline } from "korvessa-utilities/lib/offline/offline";
import { getCookieScopeOrNull, setCookieScope } from "korvessa-utilities/lib/scope/client-scope";
import { afterAll, beforeEach, expect, test, vi } from "vitest";

const site = await visitSite();
afterAll(site.leave);
const { dispatch } = store;
const { address, accountId, communityId, siteId, people } = site;
const log = vi.spyOn(console, "debug").mockReturnValue();
const told = vi.spyOn(console, "log").mockReturnValue();
vi.spyOn(console, "error").mockReturnValue();

/**
 * The setting is split at its comma into two domains, the visited site's address and
 * `fair.example`. `player 1` is the id that the first test expects in the log.
 */
const phone = startShell(
  { onesignalappid: "push app", universallink: `${address},fair.example` },
  "player 1",
);
await shellReady();
/**
 * This has to be in place before the first test signs in, because the player id is sent from the
 * login callback.
 */
const stop = registerPlayerOnLogin();
afterAll(stop);
await oneSignalInit(dispatch);
await universalLinksInit(dispatch);

const userId = () => defaultConnection().userId();
const isAt = (path: string) =>
  vi.waitFor(() => expect(window.location.pathname + window.location.search).toBe(path));
beforeEach(() => void log.mockClear());

test("a link to one of the app's sites opens its page, signed in, and no log holds its token", async () => {
  const token = await site.token("member");
  // The stranger's link names the site only in its query. It comes first, so the page reached
  // below has to come from the second link.
  phone.followLink(`https://stranger.example/?next=${address}/people&authToken=${token}`);
  phone.followLink(`${address}/people?sort=name&authToken=${token}`);
  await isAt("/people?sort=name");
  expect(userId()).toBe(people.member.userId);
  expect(log.mock.calls.filter((logged) => JSON.stringify(logged).includes(token))).toEqual([]);
  await vi.waitFor(() =>
    expect(told).toHaveBeenCalledWith("Result from setting playerId player 1", undefined),
  );
});

test("an app that names no domain follows no stranger's link", async () => {
  const onEnd = vi.fn();
  // The second form names no scheme, but a browser still reads it as an address on another host.
  for (const targetUrl of ["https://stranger.example/inbox", "//stranger.example/inbox"])
    cordovaRedirect({ domains: [""], targetUrl, dispatch, onEnd });
  cordovaRedirect({ domains: [""], targetUrl: "/meetings", dispatch });
  await isAt("/meetings");
  expect(onEnd).not.toHaveBeenCalled();
});

test("a notification opens its page in the event from which it comes", async () => {
  phone.openMessage({});
  phone.openMessage({ route: "https://fair.example/inbox", scope: { accountId, communityId, siteId } });
  await isAt("/inbox");
  const assign = vi.fn();
  // Only `location` is replaced, so that `assign` can be watched without leaving the page.
  // `Reflect.get` without a receiver reads the rest from the real window, whose getters may refuse
  // a proxy as `this`.
  vi.stubGlobal(
    "window",
    new Proxy(window, {
      get: (of, name) => (name === "location" ? { origin: address, assign } : Reflect.get(of, name)),
    }),
  );
  const other = { accountId, communityId: "otherEvent2345678", siteId: "otherSite23456789" };
  // `made-later.example` is not among the shell's domains. As the scope has all three ids,
  // `follow` takes the route's own host as known, and the app goes to `/people` under the new
  // scope.
  phone.openMessage({ route: "https://made-later.example/people", scope: other });
  await vi.waitFor(() => expect(assign).toHaveBeenCalledWith("/people"));
  expect(getCookieScopeOrNull()).toEqual(other);
  phone.openMessage({ route: "https://sponsor.example/offer" });
  expect(assign).toHaveBeenLastCalledWith("https://sponsor.example/offer");
  vi.unstubAllGlobals();
  setCookieScope({ accountId, communityId, siteId });
});

test("a link to another event of the app's domain leads to that one, also while the phone still counts as offline", async () => {
  const other = { accountId, communityId: "otherEvent2345678", siteId: "otherSite23456789" };
  setOnline(false);
  isOnline({ reactive: true });
  // The answer comes in a later task, so the request can be checked as soon as `followLink`
  // returns, while the scope has to be waited for.
  const ask = vi.spyOn(getScopeByDomain, "call").mockImplementation((_terms, answer) => {
    setTimeout(() => answer?.(undefined, other));
    return {};
  });
  phone.followLink("https://second.fair.example/people");
  expect(ask.mock.calls[0]?.[0]).toMatchObject({ domain: "second.fair.example" });
  await vi.waitFor(() => expect(getCookieScopeOrNull()).toEqual(other));
  ask.mockRestore();
  setOnline(true);
  isOnline({ reactive: true });
  setCookieScope({ accountId, communityId, siteId });
});

test("phones are tagged, and the status bar takes the event's colour if it has one", async () => {
  oneSignalTag({ communityId, accountId });
  expect(phone.tags).toEqual({ communityId, accountId });
  const answer = vi.fn<typeof fetch>();
  vi.stubGlobal("fetch", answer);
  // The first body is no JSON, so parsing throws and no colour is set. The second one yields
  // `#123456`.
  answer
    .mockResolvedValueOnce(new Response("<html>"))
    .mockResolvedValueOnce(Response.json({ theme_color: "#123456" }));
  await setThemeColor("https://fair.example");
  expect(phone.colors).toEqual([]);
  await setThemeColor("https://fair.example");
  expect(phone.colors).toEqual(["#123456"]);
  expect(answer).toHaveBeenCalledWith("https://fair.example/pwa.json");
  vi.unstubAllGlobals();
});
