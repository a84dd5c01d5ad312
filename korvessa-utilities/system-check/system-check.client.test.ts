/*
 * Runs the cookie and sound checks with simulated timers, a configured test page and stubbed
 * browser objects. Each test imports the module it needs only after the settings are in place,
 * since the test page's address is worked out while the module loads.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";

const PAGE = "https://cookies.example.com/test.html";

beforeEach(() => {
  vi.useFakeTimers();
  // Drops loaded modules, so that the next import computes `COOKIE_TEST_PAGE` anew from the
  // settings.
  vi.resetModules();
  globalThis.korvessaSettings = { public: { addresses: { cookieTest: PAGE } } };
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
  document.body.innerHTML = "";
});

const answer = (data: string, origin = "https://cookies.example.com"): boolean =>
  window.dispatchEvent(new MessageEvent("message", { data, origin }));

test("believes only the test page's own answer", async () => {
  const { thirdPartyCookiesCheck } = await import("korvessa-utilities/system-check/3rd-party-cookies-check");
  const check = thirdPartyCookiesCheck();
  expect(document.querySelector("iframe")?.getAttribute("src")).toBe(PAGE);
  // This has a valid text from a wrong origin, the next a wrong text from the right one. Had this
  // one counted, `supported` would be true.
  answer("3pc.supported", "https://evil.example.com");
  answer("something else");
  answer("3pc.unsupported");
  expect(await check).toEqual({ supported: false, timedOut: false });
  expect(document.querySelector("iframe")).toBeNull();
});

test("no answer in time counts as a no, and every check says what to do", async () => {
  const { checkSystemRequirements } = await import("korvessa-utilities/system-check/system-check");
  const checking = checkSystemRequirements();
  // Reaches the cookie check's limit of 2000 ms; the sound check's wait of 1000 ms ends on the
  // way.
  await vi.advanceTimersByTimeAsync(2000);
  const checks = await checking;
  expect(checks.map(({ type, result }) => [type, result])).toContainEqual(["cookies", "WARNING"]);
  expect(new Set(checks.map(({ type }) => type)).size).toBe(4);
  // Collects the checks that break the rule: help is empty exactly on success.
  expect(checks.filter(({ result, helpText }) => (result === "SUCCESS") !== (helpText === ""))).toEqual([]);
});

test.each([
  ["Firefox says what it allows", "allowed", "suspended", "SUCCESS"],
  ["Firefox says what it holds back", "disallowed", "suspended", "WARNING"],
  ["others begin a moment later", undefined, "running", "SUCCESS"],
  ["others never begin", undefined, "suspended", "WARNING"],
])("sound: %s", async (_name, policy, later, expected) => {
  class Context {
    state = "suspended";
    close = async () => undefined;
    /**
     * Stays pending in the suspended case, so the timer in the sound check has to win the race.
     */
    resume = () =>
      later === "running"
        ? Promise.resolve().then(() => void (this.state = later))
        : new Promise<void>(() => undefined);
  }
  vi.stubGlobal("AudioContext", Context);
  vi.stubGlobal("navigator", { userAgent: "", ...(policy && { getAutoplayPolicy: () => policy }) });
  const { checkSystemRequirements } = await import("korvessa-utilities/system-check/system-check");
  const checking = checkSystemRequirements();
  await vi.advanceTimersByTimeAsync(2000);
  expect((await checking).find(({ type }) => type === "audio")?.result).toBe(expected);
});
