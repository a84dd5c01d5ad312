import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Worker } from "korvessa-platform/jobs/worker";
import { afterwards } from "korvessa-platform/testing/afterwards";

/** Carries out jobs as a server does, until the test ends. */
export function startJobs(): void {
  const worker = new Worker(getCollection("jobs"), jobHandlers);
  worker.start();
  afterwards(() => worker.stop());
}
