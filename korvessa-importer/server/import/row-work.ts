import { atWork } from "korvessa-importer/server/import/at-work";
import type Community from "korvessa-collections/models/communities/community";
import { FEED_DATA_SOURCE_NAMES_CONFIG } from "korvessa-importer/constants/feed-data-source";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { ImportContext, type Outcome } from "korvessa-importer/server/import/context";
import { fateOf } from "korvessa-importer/server/import/criteria";
import { importRow, MODELS } from "korvessa-importer/server/import/import-record";
import { notePicture } from "korvessa-importer/server/import/pictures";
import { afterDateOf } from "korvessa-importer/server/import/read-records";
import { rowReader } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { BeginAnewError } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import { currentStore } from "korvessa-platform/store/current";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError, ValidationError } from "korvessa-platform/errors";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import type { ImportRun } from "korvessa-schema/models/data-import/import-run/import-run";
import { describeFieldError } from "korvessa-utilities/common/describe-field-error";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { attempt } from "korvessa-vendor/lodash";

export type Run = ImportRun & Readonly<{ _id: string }>;

/** What can become of a row, and what counts it. */
export const COUNTERS = [
  ["added", "addedCount"],
  ["updated", "updatedCount"],
  ["ignored", "ignoredCount"],
  ["removed", "removedCount"],
  ["errored", "errorCount"],
] as const;

function logRow(run: Run, record: Fields, outcome: Outcome | Error): void {
  const how = outcome instanceof Error ? "errored" : outcome.how;
  const flags = Object.fromEntries(COUNTERS.map(([flag]) => [flag, flag === how]));
  getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS).insert({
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

/** What stands on a job or in a log. Adapters also fail with a plain text. */
export function describe(error: unknown): Readonly<{ errorMessage: string; errorDetails: string }> {
  if (error instanceof ImporterError)
    return { errorMessage: error.message, errorDetails: error.detail || error.message };
  if (error instanceof ValidationError && error.errors.length > 0) {
    const refused = error.errors.map(describeFieldError).join(", ");
    return { errorMessage: refused, errorDetails: refused };
  }
  // What a rule refuses has a reason, and needs no trace.
  if (error instanceof MethodError && error.reason)
    return { errorMessage: error.reason, errorDetails: error.reason };
  const errorMessage = error instanceof Error ? error.message : String(error);
  return { errorMessage, errorDetails: (error instanceof Error && error.stack) || errorMessage };
}

const toError = (error: unknown): Error => (error instanceof Error ? error : new Error(String(error)));

/** While rows bring something new, every so many is compared all the same. */
const TRIED_ANEW = 10;

/** What a run does with each of its records, by its settings. */
export function workOf(
  run: Run,
  { dataModelName, feedInfo }: Pick<ImportJob, "dataModelName" | "feedInfo">,
  community: Community,
) {
  const model = MODELS[dataModelName];
  if (!model) throw new ImporterError("Unknown Data", `${dataModelName} cannot be imported`);
  const { importSettings = {}, fieldMappings, overwriteSettings, runFeedInfo } = run;
  const { collectionName, complete } = model;
  const source = runFeedInfo && FEED_DATA_SOURCE_NAMES_CONFIG[runFeedInfo.dataSource];
  const read = rowReader({
    communityId: community._id,
    collectionName,
    mappings: fieldMappings?.mappings ?? {},
    dateTimeFormat: importSettings.dateTimeFormat ?? source?.dateTimeFormat,
    timeZone: importSettings.timeZone ?? community.timeZone,
  });
  const fate = fateOf(importSettings);
  const context = new ImportContext({
    community,
    collectionName,
    overwrite: overwriteSettings?.settings,
    campaignTemplateId: importSettings.campaignTemplateId,
    // The run itself does not know the feed's settings, which may ask for everything.
    isPartial: Boolean(afterDateOf(feedInfo)),
  });
  const work = (record: Fields): Outcome => importRow(read(record), fate(record), model, context);
  /** What has become of rows for which nothing was to be written. */
  const settled = new Map<Fields, Outcome | Error>();
  let isNews = false;
  const write = (record: Fields): Outcome => {
    const outcome = atWork(() => atomic(() => work(record)));
    // A later row may be about the same record, and have been compared with what it was.
    if (outcome.how !== "ignored") settled.clear();
    return outcome;
  };
  return {
    /** Compares a row with what is stored, which keeps nobody else from writing. */
    compareOne: (record: Fields, index: number): void => {
      // Rows that bring something new mostly follow each other, and have to be read again when they are written.
      if (isNews && index % TRIED_ANEW !== 0) return;
      try {
        const outcome = currentStore().ifUnwritten(() => work(record))?.result;
        isNews = outcome === undefined;
        if (outcome) settled.set(record, outcome);
      } catch (error) {
        settled.set(record, toError(error));
      }
    },
    importOne: (record: Fields): void => {
      try {
        const outcome = settled.get(record) ?? write(record);
        settled.delete(record);
        logRow(run, record, outcome);
        if (!(outcome instanceof Error)) notePicture(run, outcome);
      } catch (error) {
        if (error instanceof BeginAnewError) throw error;
        logRow(run, record, toError(error));
      }
    },
    completeOne:
      complete &&
      (async (record: Fields): Promise<void> => {
        // A row that cannot be read has its log already.
        const row = attempt(read, record);
        if (row instanceof Error || fate(record) !== "import") return;
        try {
          await complete(row, context);
        } catch (error) {
          logRow(run, record, toError(error));
        }
      }),
  };
}
