import { afterEach, expect, test, vi } from "vitest";
import { LOOKS_FOR, Notices } from "korvessa-platform/store/postgres/notices";

afterEach(() => void vi.useRealTimers());

test("whoever may have stopped looking is notified, and nobody else", async () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  let notified = -Infinity;
  let isAway = false;
  const give = vi.fn(async () => {
    if (!isAway) notified = performance.now();
    return Promise.resolve(!isAway);
  });
  const notices = new Notices(give);
  for (let change = 0; change < 500; change++) {
    isAway = change % 7 === 3;
    notices.answered(true);
    await new Promise(setImmediate);
    // What a transaction has kept back comes with the next answer.
    isAway = false;
    notices.answered(false);
    await new Promise(setImmediate);
    expect(performance.now() - notified).toBeLessThan(LOOKS_FOR);
    vi.advanceTimersByTime(change % 50 === 0 ? 10_000 : 3);
  }
  expect(give.mock.calls.length).toBeLessThan(50);
});
