import { hasEnded } from "korvessa-importer/server/import/feed-facts";
import { runImport } from "korvessa-importer/server/import/run-import";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { startup } from "korvessa-platform/startup";
import { Id, schema } from "korvessa-platform/schema/schema";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES, IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";
import { JOB_STATUS } from "korvessa-utilities/constants/jobs/status";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const MINUTE = 60_000;

/** Once a minute it is asked what is due, and an import begins a moment later than that. */
const MARGIN = MINUTE / 2;

/** In minutes. */
const USUAL_FREQUENCY = 60;

const { IMPORT_DATA_FEED, IMPORT_DATA_FEEDS, IMPORT_FILE, VERIFY_STUCK_DATA_FEED } = JOB_TYPES;
const { COMPLETED, ERRORED, IMPORTING, QUEUED } = IMPORT_JOB_STATUS;
const { PAUSE, READY, RUNNING, WAITING } = JOB_STATUS;
const OPEN = { $in: [WAITING, READY, RUNNING, PAUSE].map(({ value }) => value) };

const importArgument = schema({ importJobId: Id });

const runNamedImport = (job: Job): Promise<void> =>
  runImport(importArgument.parse(job.data).importJobId, job);

/** Whether it is this job's turn: it was queued, or it is a feed that runs again and again. */
function isDue({
  status,
  dataSource,
  feedInfo,
  importSettings,
  frequencyInMin = USUAL_FREQUENCY,
  lastRanAt,
}: ImportJob): boolean {
  if (hasEnded({ importSettings })) return false;
  if (dataSource === IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD) return status === QUEUED;
  if (!feedInfo?.active) return false;
  // One that has run in the future did so while the clock was ahead.
  const pause = lastRanAt ? Math.abs(Date.now() - lastRanAt.getTime()) : Infinity;
  return status === QUEUED || pause >= frequencyInMin * MINUTE - MARGIN;
}

/** The imports that somebody is to do, or does. */
const underWay = (): ReadonlySet<unknown> =>
  new Set(
    getCollection("jobs")
      .find({ type: { $in: [IMPORT_FILE, IMPORT_DATA_FEED] }, status: OPEN })
      .map(({ data }) => Object(data).importJobId),
  );

/** Hands over the imports that are due. */
export function queueImports(): void {
  atomic(() => {
    const waiting = underWay();
    const candidates = { status: { $in: [QUEUED, COMPLETED, ERRORED] } };
    for (const job of getCollection(COLLECTIONS_NAMES.IMPORT_JOBS).find(candidates).fetch()) {
      if (waiting.has(job._id) || !isDue(job)) continue;
      const type = job.dataSource === IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD ? IMPORT_FILE : IMPORT_DATA_FEED;
      getCollection("jobs").create(type, { importJobId: job._id });
    }
  });
}

/** An import that nobody does any more is queued again, and goes on where it was. */
export function queueStuckImports(): void {
  atomic(() => {
    const waiting = underWay();
    const jobs = getCollection(COLLECTIONS_NAMES.IMPORT_JOBS);
    for (const { _id } of jobs.find({ status: IMPORTING }).fetch())
      if (!waiting.has(_id)) jobs.update(_id, { $set: { status: QUEUED } });
  });
}

handleJobs(IMPORT_FILE, runNamedImport);
handleJobs(IMPORT_DATA_FEED, runNamedImport);
handleJobs(IMPORT_DATA_FEEDS, queueImports);
handleJobs(VERIFY_STUCK_DATA_FEED, queueStuckImports);

startup(() => {
  const jobs = getCollection("jobs");
  jobs.keepRepeating(IMPORT_DATA_FEEDS, MINUTE);
  jobs.keepRepeating(VERIFY_STUCK_DATA_FEED, 10 * MINUTE);
});
