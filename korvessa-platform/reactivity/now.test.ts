/*
 * Drives the reactive minute with fake timers and collects what a computation reads on each run.
 * Advancing the time fires the minute timer, and flush then reruns the computation it has
 * invalidated.
 */
import { afterEach, expect, test, vi } from "vitest";
import { autorun, flush } from "korvessa-platform/reactivity/computation";
import { currentTime, followClock, now } from "korvessa-platform/reactivity/now";

afterEach(() => {
  vi.useRealTimers();
});

test("a computation that reads the time runs again with each minute", () => {
  vi.useFakeTimers({ now: new Date("2026-05-01T10:00:40.500Z") });
  const read: string[] = [];
  const computation = autorun(() => read.push(now().toISOString().slice(11, 23)));
  for (let second = 0; second < 130; second++) {
    vi.advanceTimersByTime(1000);
    flush();
  }
  computation.stop();
  // A timer still pending fires once more, but without dependents nothing reads the time and arms
  // another.
  vi.advanceTimersByTime(300_000);
  expect(read).toEqual(["10:00:00.000", "10:01:00.000", "10:02:00.000"]);
});

test("whose clock is an hour ahead reads the server's time", () => {
  vi.useFakeTimers({ now: new Date("2026-05-01T11:00:10Z") });
  const read: string[] = [];
  const computation = autorun(() => read.push(now().toISOString().slice(11, 16)));
  followClock(Date.parse("2026-05-01T10:00:05Z"));
  flush();
  vi.advanceTimersByTime(60_000);
  flush();
  expect(new Date(currentTime()).toISOString()).toBe("2026-05-01T10:01:05.000Z");
  // The clock was set right meanwhile. What a message takes on its way is no difference.
  vi.setSystemTime(new Date("2026-05-01T10:01:20Z"));
  followClock(Date.parse("2026-05-01T10:01:15Z"));
  flush();
  expect(currentTime()).toBe(Date.now());
  computation.stop();
  // The second 10:01 comes from the correction falling from 1:00:05 to zero, which wakes readers
  // even within the same minute.
  expect(read).toEqual(["11:00", "10:00", "10:01", "10:01"]);
});
