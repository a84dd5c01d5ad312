import { runImport } from "korvessa-importer/server/import/run-import";
import { getCollection } from "korvessa-platform/collection/registry";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import { Worker } from "korvessa-platform/jobs/worker";
import { onStop } from "korvessa-platform/web/stopping";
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

/**
 * Does an import in this process, as the servers would: they see that somebody has it in hand, and go on with it when
 * this process ends before it is done.
 */
export async function runHere(importJobId: string): Promise<void> {
  const jobs = getCollection("jobs");
  if (!(jobs instanceof JobCollection)) throw new Error('The collection "jobs" keeps no jobs');
  const type = JOB_TYPES.IMPORT_FILE;
  const task = { onProgress: showProgress(), length: AT_A_STRETCH };
  const worker = new Worker(
    jobs,
    new Map([[type, ({ signal }) => runImport(importJobId, { signal, ...task })]]),
  );
  onStop("the import", () => worker.stop());
  const { document } = jobs.newJobInstance(type, { importJobId });
  const running = { ...document, status: "running", lease: worker.newLease() } as const;
  jobs.insert(running);
  await worker.adopt(running);
}
