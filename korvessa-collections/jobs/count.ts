/*
 * Recounts whatever the registered collections report as needing it, one id at a time, and asks at
 * startup for this job to be repeated. Collections take part by having countNeedsToBeCounted;
 * nothing here names them.
 */
import type { Collection } from "korvessa-platform/collection/collection";
import { getCollection, registeredCollections } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { startup } from "korvessa-platform/startup";
import { inBatches } from "korvessa-platform/store/batches";
import { currentStore } from "korvessa-platform/store/current";
import type { CountInvalidatable } from "korvessa-collections/collections/mixins/count-invalidatable";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const MINUTE = 60_000;

const hasCounts = (collection: Collection): collection is Collection & CountInvalidatable =>
  "countNeedsToBeCounted" in collection;

/** Brings the figures up to date that writes have marked since the last time. */
async function countMarked(job: Job): Promise<void> {
  for (const collection of registeredCollections().filter(hasCounts)) {
    await inBatches(currentStore(), collection.idsToBeCounted(), (id) => {
      // Checked before each id, so a stopped job ends between two recounts and not within one.
      job.signal.throwIfAborted();
      collection.countAnew(id);
    });
  }
}

handleJobs(JOB_TYPES.COUNT, countMarked);

// The jobs collection is looked up inside the callback, at startup and not while modules are still
// loading.
startup(() => getCollection("jobs").keepRepeating(JOB_TYPES.COUNT, MINUTE));
