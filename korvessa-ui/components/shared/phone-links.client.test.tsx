import store from "imports/ui/store";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { cordovaOpenHandler } from "korvessa-ui/components/shared/app-link-helpers";
import type { OpenOptions } from "korvessa-ui/components/shared/app-link-helpers";
import { openPage } from "korvessa-ui/testing";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

type Listener = (event: Readonly<{ url?: string }>) => void;

/** The phone's shell is there before the application begins. */
const shell = vi.hoisted(() => {
  // Holds the latest listener for each event name, so that a test can call it as the browser
  // would.
  const listeners = new Map<string, Listener>();
  const closed = vi.fn();
  const open = vi.fn((_address: string, _target: string, _options?: string) => ({
    addEventListener: (name: string, listener: Listener) => void listeners.set(name, listener),
    close: closed,
  }));
  // Hoisted code runs before the imports, so modules that look at these globals while loading find
  // them set.
  globalThis.cordova = { InAppBrowser: { open } };
  globalThis.korvessaSettings = {
    public: {
      appHost: "https://app.example",
      forceSSL: true,
      addresses: { documentViewer: "https://viewer.example/embed" },
    },
  };
  return { listeners, closed, open };
});

// Forgets the recorded calls but leaves open its implementation, since the handler needs the
// browser it returns. The spies on the user agent, the console and fetch are undone after each
// test.
beforeEach(() => vi.clearAllMocks());
afterEach(() => vi.restoreAllMocks());

const openedAt = () => shell.open.mock.calls.map(([address, target]) => [address, target]);

/**
 * The document's address travels as a parameter of the viewer's, and is therefore percent-encoded.
 */
const viewed = "https://viewer.example/embed?embedded=true&url=https%3A%2F%2Fa.example%2Fb.pdf";

// Only the address ending in ".pdf" on Android goes through the viewer; with "?c" behind it, or on
// an iPhone, it is opened directly. Addresses such as "zoomus:" and "tel:" go to the system, even
// where "_blank" was asked for.
test.each<[system: string, options: OpenOptions, opened: readonly [string, string]]>([
  ["Android 14", { to: "https://a.example/b.pdf" }, [viewed, "_blank"]],
  ["Android 14", { to: "https://a.example/b.pdf?c" }, ["https://a.example/b.pdf?c", "_blank"]],
  ["iPhone; CPU iPhone OS 17_1", { to: "https://a.example/b.pdf" }, ["https://a.example/b.pdf", "_blank"]],
  ["Android 14", { to: "https://a.example", cordovaTarget: "_system" }, ["https://a.example", "_system"]],
  ["Android 14", { to: "zoomus://join", cordovaTarget: "_blank" }, ["zoomus://join", "_system"]],
  ["Android 14", { to: "tel:+1555" }, ["tel:+1555", "_system"]],
])("on %s %o opens %o", (system, options, expected) => {
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue(`Mozilla/5.0 (${system})`);
  cordovaOpenHandler(options)();
  expect(openedAt()).toEqual([expected]);
});

test("a script in the place of an address is not opened", () => {
  vi.spyOn(console, "warn").mockReturnValue();
  // The leading space belongs to the case: the address must be recognized in spite of it.
  cordovaOpenHandler({ to: " javascript:alert(1)" })();
  expect(openedAt()).toEqual([]);
});

test.each([
  ["the service's link", { url: "https://video.example/s/1?fresh" }, "https://video.example/s/1?fresh"],
  ["the entrance, which says why", { message: "Not yet" }, "https://fair.example/zoom/join?id=seat&s=1"],
])("who starts a live meeting gets %s, and only the server learns who it is", async (_, answer, expected) => {
  const ask = vi.spyOn(globalThis, "fetch").mockResolvedValue(Response.json(answer));
  cordovaOpenHandler({ to: "https://fair.example/zoom/join?id=seat&s=1" })();
  await vi.waitFor(() => expect(openedAt()).toEqual([[expected, "_blank"]]));
  // The question goes to the application's host with the same path and query, not to the host in
  // the link.
  expect(ask.mock.calls[0]?.[0]).toBe("https://app.example/zoom/join?id=seat&s=1");
});

test("an outside sign-in page hands its token to the application", () => {
  const redirect = (globalThis.cordovaRedirect = vi.fn());
  const { dispatch } = store;
  cordovaOpenHandler({ to: "https://sso.example", dispatch, community: { domain: "fair.example" } })();
  const load = (url: string) => shell.listeners.get("loadstart")?.({ url });
  // The first address has the right host but an empty token, the second a token but another host.
  // Neither may close the browser; only the third has both.
  load("https://fair.example/step?jwt=");
  load("https://sso.example/people?jwt=abc");
  expect(shell.closed).not.toHaveBeenCalled();
  const targetUrl = "https://fair.example/people?jwt=abc";
  load(targetUrl);
  expect(shell.closed).toHaveBeenCalledOnce();
  expect(redirect).toHaveBeenCalledExactlyOnceWith({
    domains: ["https://fair.example"],
    targetUrl,
    dispatch,
  });
  // An address with a scheme of its own, met inside the browser, is handed to the system.
  shell.listeners.get("customscheme")?.({ url: "other://x" });
  expect(openedAt().at(-1)).toEqual(["other://x", "_system"]);
});

test("a link that leaves the site opens beside the application, any other within it", () => {
  const { page, draw, close } = openPage(store);
  draw(
    <>
      <AppLink to="https://other.example" cordovaTarget="_system" />
      <AppLink to="/people" />
      <AppLink to="/agenda" openInNewTab />
    </>,
  );
  // Each link is clicked and the path read before the next. The first path is left out below, as
  // that link opens outside; "/agenda" stays within the application despite openInNewTab.
  const pages = [...page.querySelectorAll("a")].map((link) => {
    link.click();
    return location.pathname;
  });
  expect(openedAt()).toEqual([["https://other.example", "_system"]]);
  expect(pages.slice(1)).toEqual(["/people", "/agenda"]);
  close();
});
