import type Community from "korvessa-collections/models/communities/community";
import { describe } from "korvessa-importer/server/import/failures";
import { feedFactsOf } from "korvessa-importer/server/import/feed-facts";
import { findTargets } from "korvessa-importer/server/import/fields";
import { MODELS } from "korvessa-importer/server/import/import-record";
import { feedMappings } from "korvessa-importer/server/import/mappings";
import { noteAllMissing } from "korvessa-importer/server/import/missing";
import { keepPictures } from "korvessa-importer/server/import/pictures";
import { rawContents } from "korvessa-importer/server/import/raw-contents";
import { OutdatedError, readForRun } from "korvessa-importer/server/import/read-for-run";
import { COUNTERS } from "korvessa-importer/server/import/row-logs";
import { readList } from "korvessa-importer/server/import/read-list";
import { importList } from "korvessa-importer/server/import/import-list";
import { findSource } from "korvessa-importer/server/import/sources";
import { findPresentRuns, isWhole, type Run } from "korvessa-importer/server/import/whole-runs";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { type Fields, isFields } from "korvessa-platform/ejson";
import type { Job as BackgroundJob } from "korvessa-platform/jobs/job";
import { eachInBatches } from "korvessa-platform/store/batches";
import { currentStore } from "korvessa-platform/store/current";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { logImporter } from "korvessa-utilities/common/logs/importer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES, IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";

const { COMMUNITIES, IMPORT_JOBS, IMPORT_RUN_LOGS, IMPORT_RUNS } = COLLECTIONS_NAMES;

type Job = ImportJob & Readonly<{ _id: string }>;

/** So many are named of whom and of what a list has no row any more. */
const MOST_NAMES = 20;

/** Further runs of a feed or a list are removed, with a log for each of their rows. */
const KEPT_RUNS = 10;

const isFeed = ({ dataSource }: Job): boolean => dataSource === IMPORT_JOB_DATA_SOURCES.DATA_FEED;

/** The run that was interrupted, or a new one with the settings that the job has now. */
function beginRun(job: Job): Run {
  const runs = getCollection(IMPORT_RUNS);
  const interrupted = job.importRunToUpdateId ? runs.findOne(job.importRunToUpdateId) : undefined;
  const { communityId, personId, fieldMappings, overwriteSettings, importSettings } = job;
  return atomic(() => {
    const id =
      interrupted?._id ??
      runs.insert({
        importJobId: job._id,
        communityId,
        personId,
        ranAt: new Date(),
        runFeedInfo: feedFactsOf(job),
        fieldMappings,
        overwriteSettings,
        importSettings,
        performanceMetrics: [],
      });
    getCollection(IMPORT_JOBS).update(job._id, {
      $set: {
        status: IMPORT_JOB_STATUS.IMPORTING,
        lastRanAt: new Date(),
        lastRunId: id,
        importRunToUpdateId: id,
      },
      $unset: { errorMessage: "", errorDetails: "" },
    });
    const run = runs.findOne(id);
    if (!run) throw new Error(`The import run ${id} is gone`);
    return run;
  });
}

/** Hears how many of the rows have been worked through; those of sessions are twice. */
export type Progress = (done: number, total: number) => void;

export type Task = Readonly<{
  signal: AbortSignal;
  /** Has others work while an outside system is busy, as that of a job. */
  aside?: BackgroundJob["aside"];
  onProgress?: Progress;
  /** For how many milliseconds rows may be written at a stretch; see `inBatches`. */
  length?: number;
}>;

/** The records of a run. They are kept, so that a run which was interrupted goes on with the same ones. */
async function recordsOf(run: Run, { signal, aside }: Task): Promise<Fields[]> {
  if (run.dataFeedJsonContent) {
    const kept: unknown = JSON.parse(run.dataFeedJsonContent);
    return Array.isArray(kept) ? kept.filter(isFields) : [];
  }
  const { _id, communityId, importJobId, runFeedInfo } = run;
  const lastImportedAt = runFeedInfo?.lastImportedAt;
  const { jsonArray, rawData } = await readForRun({ importJobId, runId: _id, lastImportedAt, signal, aside });
  const dataFeedJsonContent = JSON.stringify(jsonArray);
  atomic(() => {
    getCollection(IMPORT_RUNS).update(_id, {
      $set: { dataFeedJsonContent, completedFeedDataAt: new Date() },
    });
    rawContents.insert({ _id, communityId, rawData });
  });
  return [...jsonArray];
}

/** A feed's columns are matched anew at each run: what nobody has answered yet, and what is new here, comes later. */
function matched(run: Run, job: Job, records: readonly Fields[]): Run {
  const collectionName = MODELS[job.dataModelName]?.collectionName;
  if (!isFeed(job) || !collectionName) return run;
  const aim = { targets: findTargets(run.communityId, collectionName), collectionName };
  const fieldMappings = { mappings: feedMappings(records, run.fieldMappings?.mappings ?? {}, aim) };
  getCollection(IMPORT_RUNS).update(run._id, { $set: { fieldMappings } });
  return { ...run, fieldMappings };
}

function tellMissing({ _id }: Run, names: readonly string[]): void {
  const $set = { missing: names.slice(0, MOST_NAMES), missingCount: names.length };
  if (names.length > 0) getCollection(IMPORT_RUNS).update(_id, { $set });
}

async function importRecords(run: Run, job: Job, community: Community, task: Task): Promise<void> {
  const records = await recordsOf(run, task);
  if (records.length > 0) {
    const source = findSource(job);
    const list = await readList({ run: matched(run, job, records), job, source, community, records });
    tellMissing(run, await importList(list, job, task));
  } else if (isFeed(job) && isWhole(run, job)) tellMissing(run, await noteAllMissing(job, community));
}

async function countRows({ _id: importRunId, communityId }: Run): Promise<Record<string, number>> {
  const counts: Record<string, number> = {};
  for (const [flag, counter] of COUNTERS)
    counts[counter] = await currentStore().reader.count(IMPORT_RUN_LOGS, {
      selector: { importRunId, communityId, [flag]: true },
    });
  return counts;
}

/**
 * From when on a feed is asked for changes the next time. What changes while it is read comes then, and so does what has
 * failed now; what fails in the same way when everything is read comes with the next day's first import.
 */
function importedSince(
  { ranAt, runFeedInfo }: Run,
  { feedInfo, lastRunSummary }: Job,
  errors: number,
): Fields {
  if (!feedInfo) return {};
  const hash = { "feedInfo.lastImportedHash": runFeedInfo?.lastImportedHash };
  const hasFailedBefore = !runFeedInfo?.lastImportedAt && lastRunSummary?.errorCount === errors;
  if (errors === 0 || hasFailedBefore) return { ...hash, "feedInfo.lastImportedAt": ranAt };
  return feedInfo.lastImportedAt ? hash : {};
}

const hasRows = ({ runSummary }: Run): boolean => COUNTERS.some(([, counter]) => runSummary?.[counter]);

async function removeOldRuns(importJobId: string): Promise<void> {
  const runs = getCollection(IMPORT_RUNS);
  const jobs = getCollection(IMPORT_JOBS);
  const job = jobs.findOne(importJobId);
  const { communityId, fileInfo } = job ?? {};
  // Those of a feed from the last that was told of everybody still say how things stand, unless they have brought no row.
  const present = new Set(
    (job && isFeed(job) ? findPresentRuns(job) : []).filter(hasRows).map(({ _id }) => _id),
  );
  // Each file of a list is a job of its own.
  const files = fileInfo?.source
    ? jobs.find({ communityId, "fileInfo.source": fileInfo.source }, { fields: { _id: 1 } }).fetch()
    : [];
  const old = runs
    .find({ importJobId: { $in: [importJobId, ...files.map(({ _id }) => _id)] } }, { sort: { ranAt: -1 } })
    .fetch()
    .slice(KEPT_RUNS)
    .filter((run) => !present.has(run._id));
  const logs = getCollection(IMPORT_RUN_LOGS);
  for (const { _id, communityId } of old) {
    const ofRun = { importRunId: _id, communityId };
    await eachInBatches(currentStore(), IMPORT_RUN_LOGS, ofRun, (log) => void logs.remove(log._id));
    rawContents.remove(_id);
    runs.remove(_id);
  }
}

/**
 * Imports what a job names: each record is a row, which a log tells the fate of. A row that fails holds up none of the
 * others. What ends the whole import stands on the job. After a stop of the server it goes on where it was.
 */
export async function runImport(importJobId: string, task: Task): Promise<void> {
  const jobs = getCollection(IMPORT_JOBS);
  const job = jobs.findOne(importJobId);
  const community = getCollection(COMMUNITIES).findOne(job?.communityId);
  if (!job || !community) return;
  const run = beginRun(job);
  const end = (fields: Fields): void => {
    // Losses are accepted once: the next list may be broken again.
    const ended = {
      $set: fields,
      $unset: { importRunToUpdateId: "", busyUntil: "", "importSettings.acceptsLosses": "" },
    };
    jobs.update(importJobId, ended);
  };
  try {
    await importRecords(run, job, community, task);
    const imagesCount = await keepPictures(run, task.signal);
    const counts = await countRows(run);
    const runSummary = { ...counts, imagesCount };
    logImporter(`Imported ${job.dataModelName}`, { importJobId, ...runSummary });
    const completedAt = new Date();
    getCollection(IMPORT_RUNS).update(run._id, {
      $set: { completedAt, runSummary, singleExecutionSummary: runSummary },
      // Each row stands in its log now.
      $unset: { dataFeedJsonContent: "" },
    });
    end({
      status: IMPORT_JOB_STATUS.COMPLETED,
      lastRunSummary: runSummary,
      ...importedSince(run, job, counts["errorCount"] ?? 0),
    });
  } catch (error) {
    if (task.signal.aborted) throw error;
    if (error instanceof OutdatedError) {
      if (jobs.findOne(importJobId)?.lastRunId !== run._id) return;
      jobs.update(importJobId, { $unset: { importRunToUpdateId: "", busyUntil: "" } });
      return runImport(importJobId, task);
    }
    end({ status: IMPORT_JOB_STATUS.ERRORED, ...describe(error) });
  }
  await removeOldRuns(importJobId);
}
