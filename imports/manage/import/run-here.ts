import { setTimeout as wait } from "node:timers/promises";
import { runImport } from "korvessa-importer/server/import/run-import";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Job } from "korvessa-platform/jobs/job";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import type { JobDocument } from "korvessa-platform/jobs/job-document";
import { Worker } from "korvessa-platform/jobs/worker";
import { onStop } from "korvessa-platform/web/stopping";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const TOLD_EVERY = 1000;

/** In milliseconds: a member whose click writes something waits no longer for the import. */
const AT_A_STRETCH = 8;

/** One line that counts on, where somebody watches; in a file it would be thousands. */
function showProgress(): (done: number, total: number) => void {
  let last = 0;
  return (done, total) => {
    if (!process.stderr.isTTY || (done < total && performance.now() - last < TOLD_EVERY)) return;
    last = performance.now();
    process.stderr.write(`\r${done} of ${total}${done === total ? "\n" : ""}`);
  };
}

const type = JOB_TYPES.IMPORT_FILE;

/** How often it is asked whether another process has finished its import, in milliseconds. */
const ASK_EVERY = 500;

const importOf = ({ data }: Pick<JobDocument, "data">): string => String(data["importJobId"]);

/** The oldest unfinished import of a file into the same event that brings the same kind of records. */
function findEarlier(jobs: JobCollection, importJobId: string): JobDocument | undefined {
  const imports = getCollection(COLLECTIONS_NAMES.IMPORT_JOBS);
  const { communityId, dataModelName } = imports.findOne(importJobId) ?? {};
  const open = { type, status: { $in: ["running", "ready", "waiting"] } };
  return jobs
    .find(open, { sort: { createdAt: 1 } })
    .fetch()
    .find((job) => imports.findOne({ _id: importOf(job), communityId, dataModelName }));
}

/** Makes a job this worker's, unless another process has it in hand. */
function takeOver(jobs: JobCollection, { _id }: JobDocument, worker: Worker): JobDocument | undefined {
  return atomic(() => {
    const isOver = { status: "running", "lease.until": { $lte: new Date() } };
    const job = jobs.findOne({ _id, $or: [{ status: { $in: ["ready", "waiting"] } }, isOver] });
    const taken = { status: "running", lease: worker.newLease() } as const;
    if (job) jobs.update(_id, { $set: taken });
    return job && { ...job, ...taken };
  });
}

/** What was broken off goes on later: after this import, its older rows would take the place of newer ones. */
async function finishEarlier(jobs: JobCollection, importJobId: string, worker: Worker): Promise<void> {
  let isTold = false;
  let isStopping = false;
  onStop("the waiting for an earlier import", () => void (isStopping = true));
  for (;;) {
    const earlier = findEarlier(jobs, importJobId);
    if (isStopping) throw new Error("Nothing of this file was imported yet: import it again.");
    if (!earlier) return;
    if (!isTold) console.warn("An earlier import into this event is not done yet. It is finished first.");
    isTold = true;
    const taken = takeOver(jobs, earlier, worker);
    await (taken ? worker.adopt(taken) : wait(ASK_EVERY));
  }
}

/** Whoever stops an import by hand does not want the servers to go on with it. */
function giveUp(jobs: JobCollection, importJobId: string): void {
  atomic(() => {
    jobs.cancel({ type, "data.importJobId": importJobId });
    getCollection(COLLECTIONS_NAMES.IMPORT_JOBS).update(importJobId, {
      $set: { status: IMPORT_JOB_STATUS.ERRORED, errorMessage: "It was stopped by hand." },
      // The next import of a feed was not meant.
      $unset: { importRunToUpdateId: "", errorDetails: "", "importSettings.acceptsLosses": "" },
    });
  });
}

/**
 * Does an import in this process, as the servers would: they see that somebody has it in hand, and go on with it when
 * this process is ended before it is done.
 */
export async function runHere(importJobId: string, acceptsLosses: boolean): Promise<void> {
  const jobs = getCollection("jobs");
  if (!(jobs instanceof JobCollection)) throw new Error('The collection "jobs" keeps no jobs');
  const task = { onProgress: showProgress(), length: AT_A_STRETCH };
  const handler = (job: Job) =>
    runImport(String(job.data["importJobId"]), { signal: job.signal, aside: job.aside, ...task });
  const worker = new Worker(jobs, new Map([[type, handler]]));
  onStop("the import", () => worker.stop());
  await finishEarlier(jobs, importJobId, worker);
  const { document } = jobs.newJobInstance(type, { importJobId });
  const running = { ...document, status: "running", lease: worker.newLease() } as const;
  atomic(() => {
    jobs.insert(running);
    // Whoever has ended the waiting for an earlier import has accepted nothing.
    if (acceptsLosses)
      getCollection(COLLECTIONS_NAMES.IMPORT_JOBS).update(importJobId, {
        $set: { "importSettings.acceptsLosses": true },
      });
  });
  const stop = () => giveUp(jobs, importJobId);
  process.prependOnceListener("SIGINT", stop);
  await worker.adopt(running).finally(() => process.off("SIGINT", stop));
}
