/*
 * Checks what reaches the Logger from the monitoring setup and the time debugger, with the
 * Logger's methods replaced by spies. Settings are put in place before a fresh import, and timers
 * are faked so that elapsed times are exact.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";

async function load(settings: object) {
  globalThis.korvessaSettings = { public: {}, ...settings };
  vi.resetModules();
  // Imported after the reset, so the spies sit on the same Logger that the two modules below get.
  const { Logger } = await import("korvessa-logs/index");
  const setScope = vi.spyOn(Logger, "setScope").mockReturnValue();
  const setOnScope = vi.spyOn(Logger, "setOnScope").mockReturnValue();
  const info = vi.spyOn(Logger, "info").mockReturnValue();
  const { monitoringClientSetup } = await import("korvessa-utilities/common/monitoring");
  const { createTimeDebugger } = await import("korvessa-utilities/common/time-debugger");
  return { setScope, setOnScope, info, monitoringClientSetup, createTimeDebugger };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("the scope tells who somebody is; flags that are off leave it as it was", async () => {
  const { setScope, setOnScope, monitoringClientSetup } = await load({ public: { isApp: true } });
  const profile = { _id: "profile", firstName: "First", lastName: "Last" };
  monitoringClientSetup({ personId: "person", profile, isAdmin: false, isKorvessaAdmin: true });
  expect(setScope).toHaveBeenCalledExactlyOnceWith({
    id: "person",
    username: "First Last",
    firstName: "First",
    lastName: "Last",
    profileId: "profile",
  });
  // isAdmin is false and so missing here, and profileId went into setScope alone, because it came
  // within the profile and not as a field of its own.
  expect(setOnScope.mock.calls).toEqual([
    ["personId", "person"],
    ["isKorvessaAdmin", true],
    ["appVersion", "development"],
  ]);
});

test("a failure while setting the scope is written and goes no further", async () => {
  const { setOnScope, monitoringClientSetup } = await load({});
  const written = vi.spyOn(console, "error").mockReturnValue();
  const error = new Error("broken");
  setOnScope.mockImplementation(() => {
    throw error;
  });
  // No person is given, so setScope is passed over and the failing setOnScope is the first call
  // reached.
  monitoringClientSetup({ communityId: "c" });
  expect(written).toHaveBeenCalledExactlyOnceWith("Error configuring Logger scope", error);
  written.mockRestore();
});

test("only laps above the threshold are logged, each measured from the one before", async () => {
  const { info, createTimeDebugger } = await load({
    hooksTimerDebugger: { isEnabled: true, threshold: 100 },
  });
  // The first lap takes 40 ms, under the threshold of 100. The second counts from there, so it is
  // 110 and not 150.
  const lap = createTimeDebugger({ communityId: "c", docId: "d", collectionName: "people" });
  vi.advanceTimersByTime(40);
  lap("first");
  vi.advanceTimersByTime(110);
  lap("second");
  expect(info).toHaveBeenCalledExactlyOnceWith(
    "[time-debugger] spent 110ms on second",
    expect.objectContaining({ timeSpent: 110, hookName: "second", docId: "d", collectionName: "people" }),
  );
});
