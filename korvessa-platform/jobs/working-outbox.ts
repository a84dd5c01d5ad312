import type { AsyncLocalStorage } from "node:async_hooks";
import { noteSurely } from "korvessa-platform/collection/tables";
import type { Job } from "korvessa-platform/jobs/job";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import type { JobData } from "korvessa-platform/jobs/job-document";
import { nextRetry } from "korvessa-platform/jobs/job-options";
import type { RetryOption } from "korvessa-platform/jobs/job-options";
import { Worker } from "korvessa-platform/jobs/worker";
import type { JobHandler } from "korvessa-platform/jobs/worker";

/** How a kind of outside work is done. */
export type OutsideWork = Readonly<{
  /**
   * Happens a second time when the server ended in the middle of it: a service that knows repeated requests
   * by a key gets `job._id`.
   */
  run: (data: JobData, job: Job) => unknown;
  /** Takes back in our own documents what cannot hold, now that the work has failed for good. */
  undo?: (data: JobData, error: unknown) => unknown;
  /**
   * Whether the work can still succeed after this error, or may even have succeeded. Then the call that waits for it ends
   * without an error, and the work is tried again.
   */
  isOpenAfter?: (error: unknown) => boolean;
  /** How often it is tried when nobody waits for it any more; else for about three hours. */
  retry?: RetryOption;
}>;

const BACKGROUND = { retries: 11, wait: 5000, backoff: "exponential" } as const;

/** The rows that one call has written: their ends, and what went wrong with them. */
type Call = Readonly<{ ends: Promise<void>[]; failures: unknown[] }>;

const calls: AsyncLocalStorage<Call> | undefined =
  KORVESSA_SIDE === "server" ? new (await import("node:async_hooks")).AsyncLocalStorage() : undefined;

const handlers = new Map<string, JobHandler>();
const retries = new Map<string, RetryOption>();
const rows = new JobCollection("outbox");
const worker = new Worker(rows, handlers);

/** The call that waits for a row, as long as it does. */
const waiting = new Map<string, Call>();

function toHandler({ run, undo, isOpenAfter }: OutsideWork): JobHandler {
  return async (job) => {
    const call = waiting.get(job._id);
    try {
      await run(job.data, job);
    } catch (error) {
      const isRepeated =
        (!call || isOpenAfter?.(error)) && nextRetry(job.document.retry, job.document.retried);
      if (job.signal.aborted || isRepeated) throw error;
      await undo?.(job.data, error);
      if (!call) throw error;
      call.failures.push(error);
    }
    await noteSurely(() => rows.remove(job._id), job.signal);
  };
}

async function workOff(id: string, call: Call): Promise<void> {
  // By now the transaction that wrote the row has ended; when it was taken back, there is nothing to do.
  await Promise.resolve();
  const row = rows.findOne(id);
  if (!row) return;
  waiting.set(id, call);
  await worker.adopt(row);
  waiting.delete(id);
}

/** Waits for the outside work of the running call so far, and throws the first error of it. */
async function settled(call = calls?.getStore()): Promise<void> {
  if (!call) return;
  while (call.ends.length > 0) await Promise.all(call.ends.splice(0));
  const [first, ...others] = call.failures.splice(0);
  for (const error of others) console.error("Further outside work of the same call failed:", error);
  if (first !== undefined) throw first;
}

/**
 * What follows from a write outside this process: mail, files, video meetings, other servers. It is a row,
 * stored with the write and holding all that the work needs, so it is neither forgotten when the server ends
 * nor done for a write that was taken back. The call that wrote it waits for it; a restart finishes the rest.
 */
export const workingOutbox = {
  /** Says how a kind of work is done. */
  define(type: string, work: OutsideWork): void {
    if (handlers.has(type)) throw new Error(`The outside work ${type} is defined already`);
    handlers.set(type, toHandler(work));
    retries.set(type, work.retry ?? BACKGROUND);
  },

  /**
   * Stores a piece of work with what the running transaction writes. Work that is not awaited is tried
   * again when it fails, and the call does not hear of it.
   */
  add(type: string, data: JobData, { isAwaited = true }: Readonly<{ isAwaited?: boolean }> = {}): void {
    if (!handlers.has(type)) throw new Error(`Nobody does the outside work ${type}`);
    const call = isAwaited ? calls?.getStore() : undefined;
    const row = rows.newJobInstance(type, data).retry(retries.get(type) ?? BACKGROUND);
    if (!call) {
      row.save();
      return;
    }
    // The row belongs to this process from the start, so that no other one does the call's work.
    const id = rows.insert({ ...row.document, status: "running", lease: worker.newLease() });
    call.ends.push(workOff(id, call));
  },

  settled: (): Promise<void> => settled(),

  /** Runs a call and ends when its outside work has ended too. A call without any stays synchronous. */
  during(work: () => unknown): unknown {
    if (!calls) return work();
    const call: Call = { ends: [], failures: [] };
    const result = calls.run(call, work);
    if (!(result instanceof Promise) && call.ends.length === 0) return result;
    return Promise.resolve(result).then(async (value) => {
      await settled(call);
      return value;
    });
  },

  /** Begins with what earlier processes have left. */
  start: (): void => worker.start(),
  stop: (): Promise<void> => worker.stop(),
};
