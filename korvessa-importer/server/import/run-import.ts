import type Community from "korvessa-collections/models/communities/community";
import { FEED_DATA_SOURCE_NAMES_CONFIG } from "korvessa-importer/constants/feed-data-source";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { ImportContext, type Outcome } from "korvessa-importer/server/import/context";
import { fateOf } from "korvessa-importer/server/import/criteria";
import { importRow, MODELS } from "korvessa-importer/server/import/import-record";
import { keepPictures, notePicture } from "korvessa-importer/server/import/pictures";
import { rawContents } from "korvessa-importer/server/import/raw-contents";
import { readRecords } from "korvessa-importer/server/import/read-records";
import { rowReader } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { inBatches } from "korvessa-platform/store/batches";
import { currentStore } from "korvessa-platform/store/current";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import type { ImportRun } from "korvessa-schema/models/data-import/import-run/import-run";
import { logImporter } from "korvessa-utilities/common/logs/importer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";

const { COMMUNITIES, IMPORT_JOBS, IMPORT_RUN_LOGS, IMPORT_RUNS } = COLLECTIONS_NAMES;

type Stored<Document> = Document & Readonly<{ _id: string }>;
type Job = Stored<ImportJob>;
type Run = Stored<ImportRun>;

/** What can become of a row, and what counts it. */
const COUNTERS = [
  ["added", "addedCount"],
  ["updated", "updatedCount"],
  ["ignored", "ignoredCount"],
  ["removed", "removedCount"],
  ["errored", "errorCount"],
] as const;

/** Further runs of a job are removed, with a log for each of their rows. */
const KEPT_RUNS = 10;

/** The run that was interrupted, or a new one with the settings that the job has now. */
function beginRun(job: Job): Run {
  const runs = getCollection(IMPORT_RUNS);
  const interrupted = job.importRunToUpdateId ? runs.findOne(job.importRunToUpdateId) : undefined;
  const { communityId, personId, feedInfo, fieldMappings, overwriteSettings, importSettings } = job;
  return atomic(() => {
    const id =
      interrupted?._id ??
      runs.insert({
        importJobId: job._id,
        communityId,
        personId,
        ranAt: new Date(),
        runFeedInfo: feedInfo,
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

/** The records of a run. They are kept, so that a run which was interrupted goes on with the same ones. */
async function recordsOf(run: Run, job: Job, community: Community): Promise<Fields[]> {
  if (run.dataFeedJsonContent) {
    const kept: unknown = JSON.parse(run.dataFeedJsonContent);
    return Array.isArray(kept) ? kept.filter(isFields) : [];
  }
  const { jsonArray, rawData } = await readRecords(job, community);
  const dataFeedJsonContent = JSON.stringify(jsonArray);
  const { _id, communityId } = run;
  atomic(() => {
    getCollection(IMPORT_RUNS).update(_id, {
      $set: { dataFeedJsonContent, completedFeedDataAt: new Date() },
    });
    if (rawData !== dataFeedJsonContent) rawContents.insert({ _id, communityId, rawData });
  });
  return [...jsonArray];
}

function logRow(run: Run, record: Fields, outcome: Outcome | Error): void {
  const how = outcome instanceof Error ? "errored" : outcome.how;
  const flags = Object.fromEntries(COUNTERS.map(([flag]) => [flag, flag === how]));
  getCollection(IMPORT_RUN_LOGS).insert({
    importRunId: run._id,
    communityId: run.communityId,
    inputRow: record,
    inputRowRaw: JSON.stringify(record),
    createdAt: new Date(),
    ...flags,
    ...(outcome instanceof Error
      ? {
          messages: [{ type: "error", message: describe(outcome).errorMessage }],
          detailedError: describe(outcome).errorDetails,
        }
      : { linkToEntity: outcome.id, existingRow: outcome.existing, persistRow: outcome.written }),
  });
}

/** Adapters also fail with a plain text. */
function describe(error: unknown): Readonly<{ errorMessage: string; errorDetails: string }> {
  if (error instanceof ImporterError)
    return { errorMessage: error.message, errorDetails: error.detail || error.message };
  const errorMessage = error instanceof Error ? error.message : String(error);
  return { errorMessage, errorDetails: (error instanceof Error && error.stack) || errorMessage };
}

async function importRecords(run: Run, job: Job, community: Community, signal: AbortSignal): Promise<void> {
  const model = MODELS[job.dataModelName];
  if (!model) throw new ImporterError("Unknown Data", `${job.dataModelName} cannot be imported`);
  const { importSettings = {}, fieldMappings, overwriteSettings } = run;
  const { collectionName } = model;
  const source = run.runFeedInfo?.dataSource;
  const read = rowReader({
    communityId: community._id,
    collectionName,
    mappings: fieldMappings?.mappings ?? {},
    dateTimeFormat:
      importSettings.dateTimeFormat ?? (source && FEED_DATA_SOURCE_NAMES_CONFIG[source]?.dateTimeFormat),
    timeZone: importSettings.timeZone ?? community.timeZone,
  });
  const fate = fateOf(importSettings);
  const context = new ImportContext({
    community,
    collectionName,
    overwrite: overwriteSettings?.settings,
    campaignTemplateId: importSettings.campaignTemplateId,
  });
  const records = await recordsOf(run, job, community);
  const importOne = (record: Fields): Outcome | Error => {
    try {
      return atomic(() => importRow(read(record), fate(record), model, context));
    } catch (error) {
      return error instanceof Error ? error : new Error(String(error));
    }
  };
  await inBatches(
    currentStore(),
    records,
    (record) => {
      signal.throwIfAborted();
      const outcome = importOne(record);
      logRow(run, record, outcome);
      if (!(outcome instanceof Error)) notePicture(run, outcome);
    },
    { mark: `import ${run._id}` },
  );
}

async function countRows({ _id: importRunId, communityId }: Run): Promise<Record<string, number>> {
  const counts: Record<string, number> = {};
  for (const [flag, counter] of COUNTERS)
    counts[counter] = await currentStore().reader.count(IMPORT_RUN_LOGS, {
      selector: { importRunId, communityId, [flag]: true },
    });
  return counts;
}

function removeOldRuns(importJobId: string): void {
  const runs = getCollection(IMPORT_RUNS);
  const old = runs.find({ importJobId }, { sort: { ranAt: -1 }, fields: { _id: 1 } }).map(({ _id }) => _id);
  for (const id of old.slice(KEPT_RUNS)) {
    runs.remove(id);
    rawContents.remove(id);
  }
}

/**
 * Imports what a job names: each record is a row, which a log tells the fate of. A row that fails holds up none of the
 * others. What ends the whole import stands on the job. After a stop of the server it goes on where it was.
 */
export async function runImport(importJobId: string, signal: AbortSignal): Promise<void> {
  const jobs = getCollection(IMPORT_JOBS);
  const job = jobs.findOne(importJobId);
  const community = getCollection(COMMUNITIES).findOne(job?.communityId);
  if (!job || !community) return;
  const run = beginRun(job);
  const end = (fields: Fields): void => {
    const ended = { $set: fields, $unset: { importRunToUpdateId: "" } };
    jobs.update(importJobId, ended);
  };
  try {
    await importRecords(run, job, community, signal);
    const imagesCount = await keepPictures(run, signal);
    const counts = await countRows(run);
    const runSummary = { ...counts, imagesCount };
    logImporter(`Imported ${job.dataModelName}`, { importJobId, ...runSummary });
    const completedAt = new Date();
    getCollection(IMPORT_RUNS).update(run._id, {
      $set: { completedAt, runSummary, singleExecutionSummary: runSummary },
    });
    end({
      status: IMPORT_JOB_STATUS.COMPLETED,
      lastRunSummary: runSummary,
      // What changes while a feed is read comes with the next import, and so does what has failed now.
      ...(job.feedInfo && counts["errorCount"] === 0 && { "feedInfo.lastImportedAt": run.ranAt }),
    });
    removeOldRuns(importJobId);
  } catch (error) {
    if (signal.aborted) throw error;
    end({ status: IMPORT_JOB_STATUS.ERRORED, ...describe(error) });
  }
}
