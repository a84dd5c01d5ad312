import { afterEach, expect, test, vi } from "vitest";
import { autorun, flush } from "korvessa-platform/reactivity/computation";
import { now } from "korvessa-platform/reactivity/now";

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
  vi.advanceTimersByTime(300_000);
  expect(read).toEqual(["10:00:00.000", "10:01:00.000", "10:02:00.000"]);
});
