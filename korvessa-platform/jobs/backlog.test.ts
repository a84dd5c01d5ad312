/*
 * Runs backlogs against a test store and checks when work is done at once, gathered, tried again,
 * taken over or put off. The loop of a backlog runs on real timers, so the tests wait for its
 * results. Rows written straight into its table stand for what other processes have left, and
 * runStartup sets off the takeover of all of them.
 */
import { afterEach, expect, test, vi } from "vitest";
import { StoreAwayError } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import { Backlog } from "korvessa-platform/jobs/backlog";
import { runStartup } from "korvessa-platform/startup";
import { testStore } from "korvessa-platform/store/testing";
import * as turns from "korvessa-platform/turns";

afterEach(() => void vi.useRealTimers());

const OPTIONS = { atOnce: 2, after: 5, together: 10, share: 1 };

test("what many ask for is done together, once, and after a stop by the next process", async () => {
  // All within one second, however long it takes.
  vi.useFakeTimers({ toFake: ["performance"] });
  const store = testStore();
  const done: string[] = [];
  const work = vi.fn((about: string, ids: readonly string[]) => {
    // The throw also undoes the removal of the batch's rows, as both happen in one transaction.
    // The loop then tries single documents until "bad" fails alone and is dropped, which logs the
    // one expected error.
    if (ids.includes("bad")) throw new Error("This one never succeeds");
    // It is stored with the note that it is done.
    store.open("done").insert({ _id: `${about} ${ids.join()}` });
  });
  const told = vi.spyOn(console, "error").mockReturnValue(undefined);
  const backlog = new Backlog("trial", work, OPTIONS);
  const add = (...ids: readonly string[]) => atomic(() => ids.forEach((id) => backlog.add(id, "a")));

  add("1", "2");
  expect(work.mock.calls).toEqual([
    ["a", ["1"]],
    ["a", ["2"]],
  ]);
  // These are the third and fourth within a second whose clock stands still, so they exceed atOnce
  // and are only noted.
  add("3", "4");
  expect(() =>
    atomic(() => {
      backlog.add("taken back", "a");
      throw new Error("refused");
    }),
  ).toThrow("refused");
  backlog.settle("a");
  expect(work).toHaveBeenLastCalledWith("a", ["3", "4"]);
  add("5", "bad", "6");
  const stored = () =>
    store
      .open("done")
      .find({ selector: {} })
      .map(({ _id }) => _id);
  await vi.waitFor(() => expect(stored()).toEqual(["a 1", "a 2", "a 3,4", "a 5", "a 6"]));
  expect(told).toHaveBeenCalledTimes(1);

  // Others are at work too, and one has ended in the middle of it.
  const others = store.open("backlog.trial");
  // Before startup has run, only rows more than a minute old are taken over: the time of 8 lies
  // far ahead, that of 9 in 1970.
  others.insert({ _id: "8", about: "b", by: "another", at: new Date(8e15) });
  others.insert({ _id: "9", about: "c", by: "gone", at: new Date(0) });
  add("7");
  await vi.waitFor(() => expect(stored().slice(-2)).toEqual(["a 7", "c 9"]));
  expect(others.find({ selector: {} })).toMatchObject([{ _id: "8" }]);

  // A process that ended before has left this.
  store.open("backlog.left").insert({ _id: "7", about: "b" });
  new Backlog("left", (about, ids) => void done.push(about, ...ids), OPTIONS);
  runStartup();
  await vi.waitFor(() => expect(done).toEqual(["b", "7"]));
  told.mockRestore();
});

test("what was left is taken over also when the store is away in the middle of that", async () => {
  const store = testStore();
  const done: string[] = [];
  const backlog = new Backlog("half", (_about, some) => void done.push(...some), OPTIONS);
  backlog.settle("nothing yet");
  const left = store.open("backlog.half");
  const ids = Array.from({ length: 25 }, (_none, index) => String(index));
  for (const _id of ids) left.insert({ _id, about: "b", by: "gone", at: new Date() });
  const update = left.update.bind(left);
  // The 25 rows are taken over in groups of 10, 10 and 5; the first update goes through, the
  // second fails. The rows are too fresh to count as left behind, so the other 15 are found only
  // because the backlog stays new until a takeover has run to its end.
  const away = vi.spyOn(left, "update").mockImplementationOnce(update);
  away.mockImplementationOnce(() => {
    throw new StoreAwayError("no way there");
  });
  runStartup();
  await vi.waitFor(() => expect(done).toHaveLength(ids.length), { timeout: 5000 });
});

test("what can wait lets calls go first, for a while", async () => {
  testStore();
  const done = vi.fn();
  const options = { atOnce: 0, after: 1, together: 10, share: 1 };
  let postponed = 0;
  // The number rises at each look, so a backlog with patience keeps resting for up to an hour,
  // while one without rests a single round.
  const calls = vi.spyOn(turns, "postponedCalls").mockImplementation(() => postponed++);
  const backlog = new Backlog("patient", done, { ...options, patience: 3_600_000 });
  new Backlog("hasty", done, options).add("1", "hasty");
  backlog.add("2", "patient");
  await vi.waitFor(() => expect(done).toHaveBeenCalled());
  expect(done.mock.calls).toEqual([["hasty", ["1"]]]);
  calls.mockReturnValue(0);
  await vi.waitFor(() => expect(done).toHaveBeenLastCalledWith("patient", ["2"]));
  calls.mockRestore();
});
