import { afterDateOf } from "korvessa-importer/server/import/read-records";
import { getCollection } from "korvessa-platform/collection/registry";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import type { ImportRun } from "korvessa-schema/models/data-import/import-run/import-run";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";

export type Run = ImportRun & Readonly<{ _id: string }>;

/**
 * Whether a run is told of everybody and everything that its list has. Of people a feed mostly tells only who has changed, and a
 * preview, which is no run, reads a few.
 */
export function isWhole(
  { runFeedInfo }: Pick<ImportRun, "runFeedInfo">,
  { dataSource, dataModelName, feedInfo }: Pick<ImportJob, "dataSource" | "dataModelName" | "feedInfo">,
): boolean {
  if (dataSource === IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD) return true;
  if (!runFeedInfo || !feedInfo) return false;
  const { lastImportedAt } = runFeedInfo;
  return !afterDateOf({ dataModelName, feedInfo: { ...feedInfo, lastImportedAt } });
}

/** The runs of a feed from the last one that was told of everybody, the latest first: together they say how things stand. */
export function findPresentRuns(job: ImportJob & Readonly<{ _id: string }>): readonly Run[] {
  const done = { importJobId: job._id, completedAt: { $exists: true } };
  const runs = getCollection(COLLECTIONS_NAMES.IMPORT_RUNS)
    .find(done, { sort: { ranAt: -1 } })
    .fetch();
  return runs.slice(0, runs.findIndex((run) => isWhole(run, job)) + 1 || runs.length);
}
