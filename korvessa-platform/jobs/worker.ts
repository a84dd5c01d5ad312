import { StoreAwayError } from "korvessa-platform/collection/table";
import { commonTime, noteSurely } from "korvessa-platform/collection/tables";
import { Job } from "korvessa-platform/jobs/job";
import type { JobCollection } from "korvessa-platform/jobs/job-collection";
import type { JobDocument } from "korvessa-platform/jobs/job-document";
import { randomId } from "korvessa-platform/random";
import { runInTurn } from "korvessa-platform/turns";

/**
 * Does a job's work. What it answers becomes the job's result, what it throws its failure, unless it has
 * ended the job itself with `done` or `fail`.
 */
export type JobHandler = (job: Job) => unknown;

export type WorkerOptions = Readonly<{
  /** How many jobs run here at the same time. */
  slots?: number;
  /** Milliseconds after which the others take over the jobs of a server that is gone. */
  lease?: number;
}>;

/** Looks for work at least this often, whatever was heard of changes. */
const LOOK_EVERY = 15_000;
/** A store that could not be read may be back soon. */
const LOOK_AFTER_FAILURE = 1000;
const FORGET_EVERY = 60 * 60 * 1000;

/** Runs the jobs of a collection, beside the workers of other processes on the same store. */
export class Worker {
  readonly #by = randomId();
  readonly #running = new Map<
    string,
    Readonly<{ job: JobDocument; abort: AbortController; end: Promise<void>; waits: Set<unknown> }>
  >();
  readonly #slots: number;
  readonly #lease: number;
  #timer: NodeJS.Timeout | undefined;
  #heartbeat: NodeJS.Timeout | undefined;
  #forgetting: NodeJS.Timeout | undefined;
  #unwatch: (() => void) | undefined;
  #isStarted = false;
  #isStopping = false;
  /** Whether the store could be read when work was last looked for. */
  #hasLooked = true;
  #awayAt = -Infinity;
  /** Types of jobs that a newer version has made: its servers do them. */
  readonly #unknown = new Set<string>();

  constructor(
    readonly jobs: JobCollection,
    readonly handlers: ReadonlyMap<string, JobHandler>,
    { slots = 8, lease = 20_000 }: WorkerOptions = {},
  ) {
    this.#slots = slots;
    this.#lease = lease;
  }

  start(): void {
    this.#isStarted = true;
    this.#look();
    this.#forgetting ??= setInterval(() => this.#forgetEnded(), FORGET_EVERY).unref();
    this.#forgetEnded();
  }

  /** Keeps nobody waiting, however many jobs have ended. */
  #forgetEnded(): void {
    runInTurn(() => !this.#isStopping && this.jobs.forgetEnded());
  }

  /**
   * Takes no further jobs and asks the running ones to end. Those that do so by throwing are run again by
   * whoever comes next; the others are waited for.
   */
  async stop(): Promise<void> {
    this.#isStopping = true;
    this.#stopLooking();
    clearInterval(this.#forgetting);
    for (const { abort } of this.#running.values()) abort.abort(new Error("The server stops"));
    await Promise.all([...this.#running.values()].map(({ end }) => end));
    clearInterval(this.#heartbeat);
  }

  #stopLooking(): void {
    clearTimeout(this.#timer);
    this.#unwatch?.();
    this.#unwatch = undefined;
  }

  /** Fills the free slots, then waits for a change or for the time of the next job. */
  #look(): void {
    this.#stopLooking();
    if (!this.#isStarted || this.#isStopping) return;
    try {
      this.#lookForWork();
      if (!this.#hasLooked) console.log("Jobs are looked for again");
      this.#hasLooked = true;
    } catch (error) {
      // It stays away for longer than a second: the log says it once.
      if (this.#hasLooked) console.error("Jobs could not be looked for:", error);
      this.#hasLooked = false;
      this.#awayAt = performance.now();
      this.#timer = setTimeout(() => this.#look(), LOOK_AFTER_FAILURE).unref();
    }
  }

  #lookForWork(): void {
    // Whoever could not renew a lease while the store was away does so first.
    const takesOver = performance.now() > this.#awayAt + this.#lease;
    const among = this.#unknown.size > 0 ? { type: { $nin: [...this.#unknown] } } : {};
    while (this.#atWork() < this.#slots) {
      const job = this.jobs.claim(this.#by, this.#lease, { takesOver, among });
      if (!job) break;
      void this.#run(job);
    }
    if (this.#atWork() >= this.#slots) return;
    const next = this.jobs.nextTime(among)?.getTime() ?? Infinity;
    const pause = Math.min(LOOK_EVERY, Math.max(takesOver ? 1 : LOOK_AFTER_FAILURE, next - Date.now()));
    this.#timer = setTimeout(() => this.#look(), pause).unref();
    this.#unwatch = this.jobs.watchNext(() => setImmediate(() => this.#look()), among);
  }

  /** How many jobs do something: those that wait for an outside system take no place. */
  #atWork(): number {
    return [...this.#running.values()].filter(({ waits }) => waits.size === 0).length;
  }

  /** Marks a job as this worker's for the next while. */
  newLease(): NonNullable<JobDocument["lease"]> {
    return { by: this.#by, until: new Date(commonTime() + this.#lease) };
  }

  /** Runs a job that bears this worker's lease already, and ends with it. */
  adopt(job: JobDocument): Promise<void> {
    return this.#run(job);
  }

  #run(job: JobDocument): Promise<void> {
    this.#heartbeat ??= setInterval(() => this.#renewLeases(), this.#lease / 4).unref();
    const abort = new AbortController();
    const waits = new Set<unknown>();
    const aside = <Result>(awaited: Promise<Result>): Promise<Result> => {
      waits.add(awaited);
      this.#look();
      return awaited.finally(() => waits.delete(awaited));
    };
    const end = this.#carryOut(new Job(this.jobs, job, abort.signal, aside)).finally(() => {
      this.#running.delete(job._id);
      this.#look();
    });
    this.#running.set(job._id, { job, abort, end, waits });
    return end;
  }

  async #carryOut(job: Job): Promise<void> {
    const { document, signal } = job;
    // The handler begins when the claim's caller is done, so its first synchronous part holds nobody up.
    await new Promise((resolve) => setImmediate(resolve));
    try {
      const handler = this.handlers.get(document.type);
      if (!handler) {
        console.warn(`Jobs of type ${document.type} wait for a server of the version that knows them`);
        this.#unknown.add(document.type);
        await noteSurely(() => this.jobs.release(document), signal);
        return;
      }
      const result = await handler(job);
      await noteSurely(() => job.done(result), signal);
    } catch (error) {
      if (this.#isStopping && signal.aborted) this.jobs.release(document);
      else {
        console.error(`Job ${document._id} of type ${document.type} failed:`, error);
        // That the store was away is mostly no fault of the job's: it goes on when that is back.
        const isAway = error instanceof StoreAwayError;
        await noteSurely(() => (isAway && this.jobs.interrupt(document)) || job.fail(error), signal);
      }
    }
  }

  /** Says that this process still runs its jobs, and stops those that have been cancelled. */
  #renewLeases(): void {
    try {
      const lease = this.newLease();
      for (const { job, abort } of this.#running.values())
        if (!abort.signal.aborted && !this.jobs.note(job, { lease }))
          abort.abort(new Error("The job was cancelled"));
    } catch (error) {
      // Nobody else can take them over either.
      if (!(error instanceof StoreAwayError)) throw error;
    }
  }
}
