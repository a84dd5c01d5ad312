/*
 * Checks the analytics module in a simulated page: which scripts it adds, what the inline one does
 * when run, and when events reach the tag or end in a warning. The module reads its settings while
 * it loads, so they are set before a fresh copy is imported.
 */
import { runInNewContext } from "node:vm";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

const GoogleAnalytics = { trackingId: "UA-1", fallbackTrackingId: "UA-0", fallbackEnabled: true };

beforeEach(() => {
  globalThis.korvessaSettings = { public: { analyticsSettings: { GoogleAnalytics } } };
  vi.resetModules();
});
// isLoaded looks for the library among the document's scripts, so one left in the head would stop
// the next test's load.
afterEach(() => {
  document.head.innerHTML = "";
  globalThis.gtag = undefined;
});

const load = () => import("korvessa-utilities/common/google-analytics");

test("loads the fallback's library once, and configures every property", async () => {
  const { loadGoogleAnalytics } = await load();
  // An id that would close the script element if written as it is; it has to come back whole from
  // the script that is run below.
  const community = { gaWebPropertyId: "UA-2</script>", gaPrimaryDomain: "example.org" };
  expect([loadGoogleAnalytics(community), loadGoogleAnalytics(community)]).toEqual([true, false]);

  const [library, setUp, ...others] = document.querySelectorAll("script");
  expect(others).toEqual([]);
  expect(library?.src).toMatch(/\/gtag\/js\?id=UA-0$/);

  const calls: unknown[][] = [];
  const push = (call: ArrayLike<unknown>) => calls.push(Array.from(call));
  // The bare dataLayer in the script is this stub, while its window.dataLayer lands on the empty
  // window object.
  runInNewContext(setUp?.textContent ?? "", { window: {}, dataLayer: { push } });
  const options = { transport_type: "beacon", send_page_view: false };
  // The first call, left out here, is gtag("js", ...), whose date changes with each run.
  expect(calls.slice(1)).toEqual([
    ["config", "UA-0", options],
    ["config", "UA-1", options],
    ["config", "UA-2</script>", options],
    ["set", "linker", { domains: ["example.org"] }],
  ]);
});

test("hands events to the page's tag, and only warns where a browser blocks it", async () => {
  const { sendEventToAnalytics, setUserToAnalytics } = await load();
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  sendEventToAnalytics("page_view", { page_path: "/" });
  expect(warn).toHaveBeenCalledWith("googleAnalytics is not available");

  const sent: unknown[] = [];
  globalThis.gtag = (...call) => void sent.push(call);
  sendEventToAnalytics("page_view", { page_path: "/" });
  setUserToAnalytics("u1");
  expect(sent).toEqual([
    ["event", "page_view", { page_path: "/" }],
    ["set", { user_id: "u1" }],
    ["set", "userId", "u1"],
  ]);
});

test("a site that measures no visits misses nothing", async () => {
  globalThis.korvessaSettings = { public: {} };
  const { loadGoogleAnalytics, sendEventToAnalytics } = await load();
  const warn = vi.spyOn(console, "warn").mockReset();
  const hasLoaded = loadGoogleAnalytics({ gaWebPropertyId: null });
  sendEventToAnalytics("page_view", { page_path: "/" });
  expect([hasLoaded, warn.mock.calls]).toEqual([false, []]);
});
