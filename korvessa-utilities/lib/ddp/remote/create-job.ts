import type { CallCallback } from "korvessa-platform/client/calls";
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import type { JobData } from "korvessa-platform/jobs/job-document";
import type { JobOptions } from "korvessa-platform/jobs/job-options";
import { outbox } from "korvessa-platform/jobs/outbox";
import { randomId } from "korvessa-platform/random";
import { callService, jobsService } from "korvessa-utilities/lib/ddp/remote/remote-call";

export type NewJob = Readonly<{ type: string; params?: JobData; options?: JobOptions }>;

const HAND_OVER = "HAND_OVER_JOB";

/** Who waits for the id of a job that another server has yet to take. */
const waiting = new Map<unknown, CallCallback>();

/** With which the jobs service refuses a job for good. */
const REFUSALS: readonly unknown[] = ["permission-denied", "invalid-job"];

outbox.define(HAND_OVER, {
  async run({ job, request }, { _id, signal }) {
    // A server that stops may be its own jobs service, which answers no more.
    const id = await callService("jobs.create", Object(job), jobsService, { key: _id, signal });
    waiting.get(request)?.(undefined, id);
    waiting.delete(request);
  },
  undo({ request }, error) {
    waiting.get(request)?.(error);
    waiting.delete(request);
  },
  // Who has not answered may have taken the job, and takes it no second time.
  isOpenAfter: (error) => error instanceof MethodError && !REFUSALS.includes(error.error),
  // Four days: no job is lost because the jobs service was away for a weekend.
  retry: { retries: 16, wait: 5000, backoff: "exponential" },
});

/**
 * Hands work to the jobs service: a row, stored with what the running transaction writes. Without the public
 * setting `jobsAppUrl` this installation is its own jobs service, and the job's id is there at once. In the
 * browser nothing happens. The running call waits for the service only with a callback: what it has written is stored,
 * and must not seem to fail because another server is away.
 */
export default function createJob(job: NewJob, callback?: CallCallback): string | undefined {
  if (!isServer) return undefined;
  if (jobsService.url) {
    const request = randomId();
    if (callback) waiting.set(request, callback);
    outbox.add(HAND_OVER, { job, request }, { isAwaited: callback !== undefined });
    return undefined;
  }
  const jobs = getCollection("jobs");
  if (!(jobs instanceof JobCollection)) throw new Error('The collection "jobs" keeps no jobs');
  const id = jobs.create(job.type, job.params, job.options);
  callback?.(undefined, id);
  return id;
}
