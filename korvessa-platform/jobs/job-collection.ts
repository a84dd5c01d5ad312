import { DocumentCollection } from "korvessa-platform/collection/collection";
import type { CollectionOptions, WriteCallback } from "korvessa-platform/collection/collection";
import { StoreAwayError } from "korvessa-platform/collection/table";
import { atomic, currentTables } from "korvessa-platform/collection/tables";
import type { Selector } from "korvessa-platform/documents/types";
import { Job } from "korvessa-platform/jobs/job";
import { toJobDocument } from "korvessa-platform/jobs/job-document";
import type { JobData, JobDocument, JobStatus } from "korvessa-platform/jobs/job-document";
import { NO_RETRY, nextRetry } from "korvessa-platform/jobs/job-options";
import type { JobOptions } from "korvessa-platform/jobs/job-options";
import { randomId } from "korvessa-platform/random";

const NOT_BEGUN: readonly JobStatus[] = ["waiting", "ready", "paused"];
/** The states in which a job waits to be claimed. */
const AWAITED = ["ready", "waiting"] as const;
const UNFINISHED: readonly JobStatus[] = [...NOT_BEGUN, "running"];
const ENDED = ["completed", "failed", "cancelled"] as const;

/** Milliseconds for which an ended job can be looked up: a week. */
const KEPT_FOR = 7 * 24 * 60 * 60 * 1000;
const FORGOTTEN_AT_ONCE = 50;

/** After so many ends of a server in the middle of one job, the job is taken to be the cause. */
const MOST_INTERRUPTIONS = 5;

/** A final failure is not followed by another try. */
export type Outcome = Readonly<{ result: unknown } | { failure: unknown; isFinal?: boolean }>;

/** What is kept of a failure: an error's text, or the value that the job gave. */
const toFailure = (failure: unknown): unknown =>
  failure instanceof Error ? { name: failure.name, message: failure.message } : failure;

type Claim = Readonly<{
  takesOver?: boolean;
  /** Which jobs the server can do. */
  among?: Selector;
}>;

/** By which the next job is found. */
const FOR_THE_QUEUE = [
  ["status", "priority", "after"],
  ["status", "after"],
  ["type", "status"],
  ["status", "updatedAt"],
];

/** Work that outlives the call and the process that asked for it. A job is a row, so its id is there at once. */
export class JobCollection extends DocumentCollection<JobDocument> {
  constructor(name = "jobs", { indexes, ...options }: CollectionOptions = {}) {
    const value = [...FOR_THE_QUEUE, ...(indexes?.value ?? [])];
    super(name, { transform: toJobDocument, indexes: { ...indexes, value }, ...options });
  }

  /** An unsaved job, for the caller to set up and save. */
  newJobInstance(type: string, data: JobData = {}, _id = randomId()): Job {
    const now = new Date();
    return new Job(this, {
      _id,
      type,
      data,
      status: "waiting",
      priority: 0,
      after: now,
      retry: NO_RETRY,
      retried: 0,
      interrupted: 0,
      createdAt: now,
      updatedAt: now,
    });
  }

  /** Saves a job. Answers its id. */
  create(type: string, data: JobData = {}, options: JobOptions = {}, _id?: string): string {
    const job = this.newJobInstance(type, data, _id);
    const { priority, retry, repeat, delay, after } = options;
    if (priority !== undefined) job.priority(priority);
    if (retry !== undefined) job.retry(retry);
    if (repeat !== undefined) job.repeat(repeat);
    if (delay !== undefined) job.delay(delay);
    if (after !== undefined) job.after(after);
    return job.save();
  }

  /** Sees to it that one job of this type, for all servers, follows itself after so many milliseconds. */
  keepRepeating(type: string, wait: number): void {
    const retry = { retries: 5, wait: 10_000, backoff: "exponential" } as const;
    // Two servers may start at the same time.
    atomic(
      () => {
        const present = this.findOne(within({ type }, UNFINISHED));
        if (!present) this.create(type, {}, { repeat: { wait }, retry });
        // The clock was ahead when its time was set.
        else if (present.after.getTime() > Date.now() + wait)
          this.update(present._id, { $set: { after: new Date() } });
      },
      { mayRepeat: true },
    );
  }

  /** Cancels the first unfinished job that matches. Without one nothing happens, and nothing is called back. */
  cancel(selector: Selector | string, callback?: WriteCallback): void {
    const job = this.findOne(within(selector, UNFINISHED), { sort: { createdAt: 1 } });
    if (!job) return;
    const cancelled = { $set: { status: "cancelled", updatedAt: new Date() }, $unset: { lease: true } };
    this.update({ _id: job._id, status: { $in: UNFINISHED } }, cancelled, {}, callback);
  }

  /** Holds back all matching jobs that have not begun. Answers how many. */
  pause(selector: Selector | string): number {
    const paused = { $set: { status: "paused", updatedAt: new Date() } };
    return this.update(within(selector, AWAITED), paused, { multi: true });
  }

  resume(selector: Selector | string): number {
    const resumed = { $set: { status: "waiting", updatedAt: new Date() } };
    return this.update(within(selector, ["paused"]), resumed, { multi: true });
  }

  /**
   * The job that runs next is from now on the server's that asks; no other gets it before the lease is over. Then it may
   * be taken over.
   */
  claim(
    by: string,
    milliseconds: number,
    { takesOver = true, among = {} }: Claim = {},
  ): JobDocument | undefined {
    if (currentTables().clockAhead) throw new StoreAwayError("This machine's clock is wrong");
    const now = new Date();
    if (!this.#next(now, takesOver, among)) return undefined;
    const take = (): JobDocument | undefined => {
      const job = this.#next(now, takesOver, among);
      if (!job) return undefined;
      const isLeftOver = job.status === "running";
      const interrupted = job.interrupted + (isLeftOver ? 1 : 0);
      if (interrupted > MOST_INTERRUPTIONS) {
        this.#end(job, "failed", { failure: { message: "The server ended each time while this job ran" } });
        return undefined;
      }
      const lease = { by, until: new Date(now.getTime() + milliseconds) };
      this.update(job._id, { $set: { status: "running", lease, interrupted, updatedAt: now } });
      return { ...job, status: "running", lease, interrupted };
    };
    return atomic(take, { mayRepeat: true });
  }

  /**
   * What a server left behind in the middle goes first, then what is due, by priority and time. Each state is
   * asked for alone: only then does an index hold its jobs in this order.
   */
  #next(now: Date, takesOver: boolean, among: Selector): JobDocument | undefined {
    const leftOver = takesOver && this.findOne({ status: "running", "lease.until": { $lte: now }, ...among });
    if (leftOver) return leftOver;
    const [ready, waiting] = AWAITED.map((status) => this.#firstDue({ status, ...among }, now));
    return ready && waiting && waiting.priority < ready.priority ? waiting : (ready ?? waiting);
  }

  #firstDue(selector: Selector, now: Date): JobDocument | undefined {
    const order = { sort: { priority: 1, after: 1 } } as const;
    // Mostly the first of all is due, and an index finds it at once; else all that are due have to be compared.
    const first = this.findOne(selector, order);
    return !first || first.after <= now ? first : this.findOne({ ...selector, after: { $lte: now } }, order);
  }

  /** When there will next be something to claim, as far as is known now. */
  nextTime(among: Selector = {}): Date | undefined {
    const times = [
      ...AWAITED.map((status) => this.findOne({ status, ...among }, { sort: { after: 1 } })?.after),
      this.findOne({ status: "running", ...among }, { sort: { "lease.until": 1 } })?.lease?.until,
    ];
    return times.reduce((first, time) => (first && time ? (time < first ? time : first) : (first ?? time)));
  }

  /** Calls back once when another job has become the first that waits. Answers the function that ends that. */
  watchNext(changed: () => void, among: Selector = {}): () => void {
    const ends = AWAITED.map((status) =>
      this.table.watch({ selector: { status, ...among }, sort: { after: 1 }, limit: 1 }, changed),
    );
    return () => ends.forEach((end) => end());
  }

  /** Removes some of the jobs that ended long ago. Answers whether there may be more. */
  forgetEnded(): boolean {
    const before = new Date(Date.now() - KEPT_FOR);
    return atomic(
      () =>
        ENDED.map((status) => {
          const selector = { status, updatedAt: { $lt: before } };
          const options = { sort: { updatedAt: 1 }, limit: FORGOTTEN_AT_ONCE, fields: { _id: 1 } } as const;
          const ids = this.table.find({ selector, ...options }).map(({ _id }) => _id);
          if (ids.length > 0) this.forget(ids);
          return ids.length === FORGOTTEN_AT_ONCE;
        }).includes(true),
      { mayRepeat: true },
    );
  }

  /** Removes these jobs with all that they have left. */
  protected forget(ids: readonly string[]): void {
    this.remove({ _id: { $in: ids } });
  }

  /** Writes to a running job while its lease is the given one's. Answers whether it is. */
  note({ _id, lease }: JobDocument, fields: Readonly<Record<string, unknown>>): boolean {
    const mine = { _id, status: "running", "lease.by": lease?.by ?? "" };
    return this.update(mine, { $set: { ...fields, updatedAt: new Date() } }) > 0;
  }

  /** Gives a running job back as if it had not begun. */
  release(job: JobDocument): void {
    this.note(job, { status: "ready" });
  }

  /** Gives a job back that could not go on. Answers false when that has happened so often that it may be the cause. */
  interrupt(job: JobDocument): boolean {
    const interrupted = job.interrupted + 1;
    return interrupted <= MOST_INTERRUPTIONS && this.note(job, { status: "ready", interrupted });
  }

  /** Ends a run and says what follows: another try, the next repetition, or nothing. */
  finish(job: JobDocument, outcome: Outcome): boolean {
    const end = (): boolean => {
      const { _id, lease, retry, retried } = job;
      if (!this.findOne({ _id, status: "running", "lease.by": lease?.by ?? "" })) return false;
      if ("result" in outcome) return this.#end(job, "completed", { result: outcome.result });
      const failure = toFailure(outcome.failure);
      const next = outcome.isFinal ? undefined : nextRetry(retry, retried);
      if (!next) return this.#end(job, "failed", { failure });
      return this.note(job, { status: "waiting", after: next, retried: retried + 1, failure });
    };
    return atomic(end, { mayRepeat: true });
  }

  #end(job: JobDocument, status: JobStatus, fields: Readonly<Record<string, unknown>>): true {
    this.update(job._id, { $set: { ...fields, status, updatedAt: new Date() }, $unset: { lease: true } });
    const { repeat, type, data, priority, retry } = job;
    const after = new Date(Date.now() + (repeat?.wait ?? 0));
    if (!repeat || repeat.repeats < 1 || (repeat.until && after > repeat.until)) return true;
    const again = { ...repeat, repeats: repeat.repeats - 1 };
    this.newJobInstance(type, data).priority(priority).retry(retry).repeat(again).after(after).save();
    return true;
  }
}

const within = (selector: Selector | string, states: readonly JobStatus[]): Selector => ({
  $and: [typeof selector === "string" ? { _id: selector } : selector, { status: { $in: states } }],
});
