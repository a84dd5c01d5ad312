/*
 * Gives a test a running worker for the synchronisation jobs. The first two imports are made for
 * their side effects: the second hooks the scheduling of jobs into reported writes.
 */
import "korvessa-importer/server/webhooks/run-webhook";
import "korvessa-importer/utilities/schedule-webhook";
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import { Worker } from "korvessa-platform/jobs/worker";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { onTestFinished } from "vitest";

const { SYNC_WEBHOOK } = JOB_TYPES;

/** Does the jobs that tell outside systems of changes, while the test runs. */
export function outsideWorker(): void {
  const jobs = getCollection("jobs");
  const handler = jobHandlers.get(SYNC_WEBHOOK);
  // Fails at once when there is no handler, where a test would otherwise wait for jobs that stay
  // undone.
  if (!(jobs instanceof JobCollection) || !handler) throw new Error("Nobody does these jobs");
  // The worker knows one handler only, that for SYNC_WEBHOOK.
  const worker = new Worker(jobs, new Map([[SYNC_WEBHOOK, handler]]));
  worker.start();
  onTestFinished(() => worker.stop());
}
