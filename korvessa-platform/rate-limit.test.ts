/*
 * Tests the rate limit against a faked Date, so that each take happens at a chosen clock time with
 * a limit of two.
 */
import { RateLimit } from "korvessa-platform/rate-limit";
import { testStore } from "korvessa-platform/store/testing";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

beforeAll(() => void vi.useFakeTimers({ toFake: ["Date"] }));
afterAll(() => void vi.useRealTimers());

test("a quarter of an hour begins when something is first done, whatever the clock says", () => {
  testStore();
  const letters = new RateLimit("letter", 2);
  const takenAt = (time: string): boolean => {
    vi.setSystemTime(`2026-05-04T${time}Z`);
    return letters.take("maya");
  };
  // The first take at 10:14:59 sets the end to 10:29:59, so passing 10:15 frees nothing.
  expect(["10:14:59", "10:15:01", "10:29:58"].map(takenAt)).toEqual([true, true, false]);
  expect(letters.take("tomas")).toBe(true);
  expect(["10:30:00", "10:44:00", "10:44:59"].map(takenAt)).toEqual([true, true, false]);
});
