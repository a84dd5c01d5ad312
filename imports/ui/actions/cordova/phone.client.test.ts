import { cordovaRedirect } from "imports/ui/actions/cordova/helpers";
import { oneSignalInit, oneSignalTag } from "imports/ui/actions/cordova/one-signal";
import { registerPlayerOnLogin } from "imports/ui/actions/cordova/player-id";
import { setThemeColor } from "imports/ui/actions/cordova/set-theme-color";
import { universalLinksInit } from "imports/ui/actions/cordova/universal-links";
import store from "imports/ui/store";
import { defaultConnection } from "korvessa-platform/client/default";
import { visitSite } from "korvessa-ui/hooks/testing/event-site";
import { getCookieScopeOrNull, setCookieScope } from "korvessa-utilities/lib/scope/client-scope";
import { afterAll, beforeEach, expect, test, vi } from "vitest";

const site = await visitSite();
afterAll(site.leave);
const { dispatch } = store;
const { address, accountId, communityId, siteId, people } = site;
const log = vi.spyOn(console, "debug").mockReturnValue();
const told = vi.spyOn(console, "log").mockReturnValue();
vi.spyOn(console, "error").mockReturnValue();

/** The phone shell's plug-ins, as far as the app uses them. */
const heard: { link?: (event: { url: string }) => void; notification?: (opened: unknown) => void } = {};
const plugins = { sendTag: vi.fn(), backgroundColorByHexString: vi.fn() };
globalThis.AppSettings = {
  get: (_names, success) => success({ onesignalappid: "push app", universallink: `${address},fair.example` }),
};
globalThis.universalLinks = { subscribe: (_name, handler) => void (heard.link = handler) };
globalThis.StatusBar = { ...plugins, overlaysWebView() {} };
globalThis.OneSignal = {
  ...plugins,
  setLogLevel() {},
  startInit: () => ({
    handleNotificationOpened: (handler) => (heard.notification = handler),
    endInit() {},
  }),
  getIds: (callback) => callback({ userId: "player 1" }),
};
const stop = registerPlayerOnLogin();
afterAll(stop);
await oneSignalInit(dispatch);
await universalLinksInit(dispatch);

const userId = () => defaultConnection().userId();
const isAt = (path: string) =>
  vi.waitFor(() => expect(window.location.pathname + window.location.search).toBe(path), 5000);
beforeEach(() => void log.mockClear());

test("a link to one of the app's sites opens its page, signed in, and no log holds its token", async () => {
  const token = await site.token("member");
  heard.link?.({ url: `https://stranger.example/?next=${address}/people&authToken=${token}` });
  heard.link?.({ url: `${address}/people?sort=name&authToken=${token}` });
  await isAt("/people?sort=name");
  expect(userId()).toBe(people.member.userId);
  expect(log.mock.calls.filter((logged) => JSON.stringify(logged).includes(token))).toEqual([]);
  await vi.waitFor(() =>
    expect(told).toHaveBeenCalledWith("Result from setting playerId player 1", undefined),
  );
});

test("an app that names no domain follows no stranger's link", async () => {
  const onEnd = vi.fn();
  for (const targetUrl of ["https://stranger.example/inbox", "//stranger.example/inbox"])
    cordovaRedirect({ domains: [""], targetUrl, dispatch, onEnd });
  cordovaRedirect({ domains: [""], targetUrl: "/meetings", dispatch });
  await isAt("/meetings");
  expect(onEnd).not.toHaveBeenCalled();
});

test("a notification opens its page in the event from which it comes", async () => {
  const open = (additionalData: object) =>
    heard.notification?.({ notification: { payload: { additionalData } } });
  open({});
  open({ route: "https://fair.example/inbox", scope: { accountId, communityId, siteId } });
  await isAt("/inbox");
  const assign = vi.fn();
  vi.stubGlobal(
    "window",
    new Proxy(window, {
      get: (of, name) => (name === "location" ? { origin: address, assign } : Reflect.get(of, name)),
    }),
  );
  const other = { accountId, communityId: "otherEvent2345678", siteId: "otherSite23456789" };
  open({ route: "https://fair.example/people", scope: other });
  await vi.waitFor(() => expect(assign).toHaveBeenCalledWith("/people"), 5000);
  expect(getCookieScopeOrNull()).toEqual(other);
  vi.unstubAllGlobals();
  setCookieScope({ accountId, communityId, siteId });
});

test("phones are tagged, and the status bar takes the event's colour if it has one", async () => {
  oneSignalTag({ communityId, accountId });
  expect(plugins.sendTag.mock.calls).toEqual([
    ["communityId", communityId],
    ["accountId", accountId],
  ]);
  const answer = vi.fn<typeof fetch>();
  vi.stubGlobal("fetch", answer);
  answer
    .mockResolvedValueOnce(new Response("<html>"))
    .mockResolvedValueOnce(Response.json({ theme_color: "#123456" }));
  await setThemeColor("https://fair.example");
  expect(plugins.backgroundColorByHexString).not.toHaveBeenCalled();
  await setThemeColor("https://fair.example");
  expect(plugins.backgroundColorByHexString).toHaveBeenCalledWith("#123456");
  expect(answer).toHaveBeenCalledWith("https://fair.example/pwa.json");
  vi.unstubAllGlobals();
});
