/*
 * Runs the job queue against a store in memory: jobs are created in one collection, real workers
 * claim and run them by the handlers of a shared map, and the tests wait until the stored
 * documents or the recorded runs are as expected. Several workers on the same collection play the
 * part of several servers. Collection, handlers and list of workers are shared by the tests, so
 * whatever a test leaves there is cleared away before the next one.
 */
import { setTimeout as wait } from "node:timers/promises";
import { afterAll, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { StoreAwayError } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import type { Job } from "korvessa-platform/jobs/job";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import type { JobOptions } from "korvessa-platform/jobs/job-options";
import "korvessa-platform/jobs/remote-jobs";
import { Worker } from "korvessa-platform/jobs/worker";
import type { JobHandler } from "korvessa-platform/jobs/worker";
import { findMethod } from "korvessa-platform/methods/registry";
import { Invocation } from "korvessa-platform/methods/invocation";
import { IN_MEMORY } from "korvessa-platform/store/engine";
import { testStore } from "korvessa-platform/store/testing";

// Hoisted above the imports, because a module that reads the settings while it loads must already
// find them.
vi.hoisted(() => {
  globalThis.korvessaSettings = { jobsSecretKey: "the secret", public: {} };
});

testStore({ folder: IN_MEMORY });
const jobs = new JobCollection();
const handlers = new Map<string, JobHandler>();
const workers: Worker[] = [];

// The workers stop first: one that still ran could claim or write jobs while handlers and rows are
// being removed. `splice(0)` empties the list as it hands the workers over, so none is stopped a
// second time later.
beforeEach(async () => {
  await Promise.all(workers.splice(0).map((worker) => worker.stop()));
  handlers.clear();
  jobs.remove({});
  vi.spyOn(console, "error").mockImplementation(() => {});
});

afterAll(async () => {
  await Promise.all(workers.map((worker) => worker.stop()));
});

/**
 * Starts one more server on the shared queue and enters it in the list, so that the hooks stop it
 * even when its test fails halfway.
 */
function work(options?: ConstructorParameters<typeof Worker>[2]): Worker {
  const worker = new Worker(jobs, handlers, options);
  workers.push(worker);
  worker.start();
  return worker;
}

/**
 * Polls the stored status every 5 ms and rejects when it has not come within the usual second of
 * `vi.waitFor`. A status that passes between two polls is missed, so wait only for one that lasts.
 */
const becomes = (id: string, status: string): Promise<void> =>
  vi.waitFor(() => expect(jobs.findOne(id)?.status).toBe(status), { interval: 5 });

test("jobs that ended long ago are forgotten, whatever became of them", async () => {
  const old = new Date(Date.now() - 8 * 24 * 60 * 60 * 1000);
  // Inserts straight into the table, because a job made in the usual way could not carry an old
  // `updatedAt` or begin with a final status.
  const store = (status: string, updatedAt: Date) =>
    jobs.table.insert({ ...jobs.newJobInstance("OLD").document, status, updatedAt });
  for (const status of ["completed", "failed", "cancelled", "paused"]) store(status, old);
  // With the three ended jobs above, 203 old ones have to go. The paused one is as old but has not
  // ended, and the completed one below is new, so these two stay.
  for (let number = 0; number < 200; number++) store("completed", old);
  store("completed", new Date());
  work();
  const left = () =>
    jobs
      .find({ type: "OLD" })
      .fetch()
      .map(({ status }) => status);
  await vi.waitFor(() => expect(left()).toEqual(["paused", "completed"]));
});

test("the log says once that the store is away, however long, and once that it is back", () => {
  // Only `setTimeout` is faked. Pauses between claims then pass when the test moves the time,
  // while `Date` keeps the real clock.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const log = vi.spyOn(console, "log").mockImplementation(() => {});
  const claim = vi.spyOn(jobs, "claim").mockImplementation(() => {
    throw new Error("The store is away");
  });
  work();
  vi.advanceTimersByTime(5000);
  expect(claim.mock.calls.length).toBeGreaterThan(2);
  expect([console.error, log].map((each) => vi.mocked(each).mock.calls.length)).toEqual([1, 0]);
  claim.mockRestore();
  vi.advanceTimersByTime(60_000);
  // Comes before the last check, so that its failure does not leave the fake timers to later
  // tests.
  vi.useRealTimers();
  expect([console.error, log].map((each) => vi.mocked(each).mock.calls.length)).toEqual([1, 1]);
});

test("a job waits with exactly its data, runs, tells how far it is and leaves its result", async () => {
  const id = jobs.create("COUNT", { meetingId: "m", at: new Date(5) });
  jobs.create("COUNT", { meetingId: "m" }, { delay: 60_000 });
  // Both jobs have this `meetingId`, but a whole object in a selector matches only equal data. The
  // first job also has `at`, so the delayed one alone is counted.
  expect(jobs.find({ type: "COUNT", status: "waiting", data: { meetingId: "m" } }).count()).toBe(1);
  handlers.set("COUNT", (job) => {
    job.progress(1, 2);
    return { seen: job.data["at"] };
  });
  work();
  await becomes(id, "completed");
  expect(jobs.findOne(id)).toMatchObject({
    result: { seen: new Date(5) },
    progress: { completed: 1, total: 2 },
  });
  expect(jobs.find({ status: "waiting" }).count()).toBe(1);
});

// The number is that of all runs, the first included: 3 retries make 4. In the last case nine
// retries are left, but the next run would be a second from now and thus after `until`, so
// `nextRetry` answers nothing and the job fails at once.
test.each<[string, JobOptions, number, string]>([
  ["no retry", {}, 1, "failed"],
  ["a count", { retry: { retries: 3, wait: 1 } }, 4, "failed"],
  ["growing pauses", { retry: { retries: 2, wait: 1, backoff: "exponential" } }, 3, "failed"],
  ["a retry that would come too late", { retry: { retries: 9, wait: 1000, until: new Date() } }, 1, "failed"],
])("with %s a failing job runs as often as it may", async (_title, options, runs, end) => {
  const run = vi.fn(() => Promise.reject(new Error("no luck")));
  handlers.set("COUNT", run);
  work();
  const id = jobs.create("COUNT", {}, options);
  await becomes(id, end);
  expect(run).toHaveBeenCalledTimes(runs);
  // An error is stored as a plain object with its name and message.
  expect(jobs.findOne(id)?.failure).toEqual({ name: "Error", message: "no luck" });
});

test("high priority goes first, and a job may end itself", async () => {
  const order: unknown[] = [];
  handlers.set("COUNT", (job) => {
    order.push(job.data["name"]);
    if (job.data["name"] === "high") job.fail({ resultId: "r" });
    else job.done({ resultId: "s" });
    // The handler has ended the job by itself, so this value must not replace the result or
    // failure stored before.
    return "unheard";
  });
  const normal = jobs.create("COUNT", { name: "normal" }, { priority: "normal" });
  const high = jobs.create("COUNT", { name: "high" }, { priority: "high" });
  // Started only when both jobs are stored, and with a single place: otherwise the normal job,
  // created first, could run before or beside the high one.
  work({ slots: 1 });
  await becomes(normal, "completed");
  expect(order).toEqual(["high", "normal"]);
  expect(jobs.findOne(high)).toMatchObject({ status: "failed", failure: { resultId: "r" } });
  expect(jobs.findOne(normal)?.result).toEqual({ resultId: "s" });
});

test("a job that only a newer version knows is left to its server, and others are done meanwhile", async () => {
  const warned = vi.spyOn(console, "warn").mockReturnValue();
  handlers.set("COUNT", () => null);
  work({ slots: 1 });
  // Two jobs of an unknown type for one place, both older than the known ones: if either held the
  // place, the jobs below would never complete. The warning comes once for the type, not once for
  // each job.
  const news = ["NEW", "NEW"].map((type) => jobs.create(type));
  await becomes(jobs.create("COUNT"), "completed");
  await becomes(jobs.create("COUNT"), "completed");
  expect(warned).toHaveBeenCalledTimes(1);
  const newer = new Worker(jobs, new Map([["NEW", () => null]]));
  workers.push(newer);
  newer.start();
  for (const id of news) await becomes(id, "completed");
  warned.mockRestore();
});

test("a repeated job is created anew when it has ended", async () => {
  handlers.set("COUNT", () => null);
  work();
  jobs.create("COUNT", { a: 1 }, { repeat: { repeats: 2, wait: 1 } });
  // The first job and its 2 repeats make 3 documents, since each repeat is a new job with the same
  // data.
  await vi.waitFor(() => expect(jobs.find({ status: "completed", data: { a: 1 } }).count()).toBe(3));
});

test("a job that always repeats does not wait for a time that was set while the clock was ahead", () => {
  jobs.keepRepeating("COUNT", 1000);
  // Puts the start almost three hours ahead. The second `keepRepeating` has to bring it back to
  // now, and to do so in the existing job instead of adding another.
  jobs.update({}, { $set: { after: new Date(Date.now() + 10_000_000) } });
  jobs.keepRepeating("COUNT", 1000);
  expect(jobs.find({}).fetch()).toMatchObject([{ type: "COUNT", status: "waiting" }]);
  expect(jobs.findOne({})?.after.getTime()).toBeLessThanOrEqual(Date.now());
});

test("several servers share the queue and do nothing twice", async () => {
  const seen: string[] = [];
  handlers.set("COUNT", async (job) => {
    seen.push(job._id);
    await new Promise((resolve) => setTimeout(resolve, 1));
  });
  for (let index = 0; index < 3; index++) work();
  const ids = Array.from({ length: 100 }, () => jobs.create("COUNT"));
  await vi.waitFor(() => expect(jobs.find({ status: "completed" }).count()).toBe(100));
  // Comparing the sorted ids finds both faults: a job left out and a job run twice.
  expect(seen.toSorted()).toEqual(ids.toSorted());
});

test("a job that waits for an outside system leaves its place to others, and goes on when that serves", async () => {
  let serve = (): void => {};
  const served = new Promise<void>((resolve) => (serve = resolve));
  handlers.set("READ", async (job) => {
    await job.aside(served);
    return "read";
  });
  handlers.set("COUNT", () => null);
  work({ slots: 2 });
  const reads = Array.from({ length: 5 }, () => jobs.create("READ"));
  const mail = jobs.create("COUNT");
  await becomes(mail, "completed");
  // Five run although there are two places, because a job that is aside keeps its status but takes
  // up no place.
  expect(jobs.find({ status: "running" }).count()).toBe(5);
  serve();
  for (const id of reads) await becomes(id, "completed");
});

test("what was done while the store was away is noted when that is back, and nobody does it again", async () => {
  let isAway = false;
  for (const name of ["claim", "finish", "note"] as const) {
    // Bound before the spy takes its name; looked up later, it would be the spy itself and call
    // itself without end.
    const carryOut = jobs[name].bind(jobs) as (...parameters: unknown[]) => never;
    vi.spyOn(jobs, name).mockImplementation((...parameters: unknown[]) => {
      if (isAway) throw new StoreAwayError("no way there");
      return carryOut(...parameters);
    });
  }
  onTestFinished(() => void vi.restoreAllMocks());
  const seen: string[] = [];
  handlers.set("MAIL", async (job) => {
    // The store goes away only once the job is claimed, so the run can finish its work but cannot
    // note it.
    isAway = true;
    await wait(100);
    seen.push(job._id);
  });
  const id = jobs.create("MAIL");
  for (let index = 0; index < 2; index++) work({ lease: 300 });
  // Longer than the handler's 100 ms and a lease of 300 ms together, so the work is long done when
  // the store returns.
  await wait(800);
  isAway = false;
  await becomes(id, "completed");
  // Leaves the second server time for another run, which would show up in `seen`.
  await wait(1200);
  expect(seen).toEqual([id]);
});

test("a job that loses the store each time fails in the end", async () => {
  const run = vi.fn(() => {
    throw new StoreAwayError("it has ended");
  });
  handlers.set("HEAVY", run);
  const said = vi.spyOn(console, "error").mockReturnValue();
  onTestFinished(() => said.mockRestore());
  work();
  await becomes(jobs.create("HEAVY"), "failed");
  // The job asks for no retry and still runs six times: losing the store is not treated as an
  // ordinary failure, yet it has a limit.
  expect(run).toHaveBeenCalledTimes(6);
});

test("cancelling ends a waiting job and stops a running one; pausing holds back", async () => {
  let running: Job | undefined;
  handlers.set("LONG", async (job) => {
    running = job;
    await vi.waitFor(() => expect(job.signal.aborted).toBe(true), { interval: 5 });
    return "too late";
  });
  const paused = jobs.create("COUNT");
  jobs.pause(paused);
  work({ lease: 400 });
  const id = jobs.create("LONG");
  await becomes(id, "running");
  const called = vi.fn();
  // The callback is called only if a job was cancelled, so a selector that matches nothing must
  // leave it alone.
  jobs.cancel({ type: "NOBODY" }, called);
  expect(called).not.toHaveBeenCalled();
  jobs.cancel({ type: "LONG" }, called);
  expect(called).toHaveBeenCalledOnce();
  await vi.waitFor(() => expect(running?.signal.aborted).toBe(true));
  expect(jobs.findOne(id)).toMatchObject({ status: "cancelled" });
  expect(jobs.findOne(paused)?.status).toBe("paused");
});

test("a job that is interrupted by an orderly stop goes on elsewhere, without using up a retry", async () => {
  const first = vi.fn(
    (job: Job) =>
      new Promise((_resolve, reject) =>
        job.signal.addEventListener("abort", () => reject(job.signal.reason)),
      ),
  );
  handlers.set("LONG", first);
  const worker = work();
  const id = jobs.create("LONG");
  await vi.waitFor(() => expect(first).toHaveBeenCalled());
  await worker.stop();
  // The job has no retries, so an interruption counted as a failure would have ended it as
  // "failed". The status is already right when `stop` resolves.
  expect(jobs.findOne(id)?.status).toBe("ready");
  handlers.set("LONG", () => "done");
  work();
  await becomes(id, "completed");
});

test("a job that is saved in a failing transaction does not exist", () => {
  expect(() =>
    atomic(() => {
      jobs.create("COUNT");
      throw new Error("refused");
    }),
  ).toThrow("refused");
  expect(jobs.find({}).count()).toBe(0);
});

test("other servers create jobs with the secret only", () => {
  const create = findMethod("jobs.create");
  const invocation = new Invocation({
    userId: "somebody",
    connection: null,
    isSimulation: false,
    setUserId() {},
    unblock() {},
  });
  const job = { type: "COUNT", params: { a: 1 }, options: { priority: "high", retry: 2 } };
  // Missing, empty, one letter short, and an object that a selector would read as a condition:
  // only the equal string is accepted.
  for (const secretKey of [undefined, "", "the secre", { $ne: 1 }])
    expect(() => create?.call(invocation, { ...job, secretKey })).toThrow("permission-denied");
  const secretKey = "the secret";
  // The secret is right here, so the refusal comes from the options.
  expect(() => create?.call(invocation, { ...job, secretKey, options: { retry: "x" } })).toThrow(
    "invalid-job",
  );
  const id = create?.call(invocation, { ...job, secretKey });
  // "high" is stored as its number, -10. The option `retry: 2` sets how many retries are allowed
  // and leaves `retried`, the count of those used, at 0.
  expect(jobs.findOne(String(id))).toMatchObject({
    type: "COUNT",
    data: { a: 1 },
    priority: -10,
    retried: 0,
  });
});
