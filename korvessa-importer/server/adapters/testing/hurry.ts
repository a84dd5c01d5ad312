import { setTimeout as later } from "node:timers";
import { Logger } from "korvessa-logs/logger";
import { onTestFinished, vi } from "vitest";

/** Lets the pauses of requests pass at once in the running test. Answers how long they were to be, in seconds. */
export function hurry(): number[] {
  const pauses: number[] = [];
  const spies = [
    vi.spyOn(globalThis, "setTimeout").mockImplementation((run, milliseconds = 0, ...given: unknown[]) => {
      // The platform's own timers are given something.
      const isPause = milliseconds >= 1000 && milliseconds < 300_000 && given.length === 0;
      if (isPause) pauses.push(milliseconds / 1000);
      return later(() => void Reflect.apply(run, undefined, given), isPause ? 0 : milliseconds);
    }),
    vi.spyOn(Logger, "warn").mockReturnValue(undefined),
  ];
  onTestFinished(() => {
    for (const spy of spies) spy.mockRestore();
  });
  return pauses;
}
