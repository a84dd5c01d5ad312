import { atWork } from "korvessa-importer/server/import/at-work";
import type Community from "korvessa-collections/models/communities/community";
import { FEED_DATA_SOURCE_NAMES_CONFIG } from "korvessa-importer/constants/feed-data-source";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { ImportContext, type Imported, type Outcome } from "korvessa-importer/server/import/context";
import { fateOf } from "korvessa-importer/server/import/criteria";
import { importRow, MODELS } from "korvessa-importer/server/import/import-record";
import { notePicture } from "korvessa-importer/server/import/pictures";
import { afterDateOf } from "korvessa-importer/server/import/read-records";
import { findRepeatedRows } from "korvessa-importer/server/import/repeated-rows";
import { type Row, rowReader } from "korvessa-importer/server/import/row";
import { storedNameOf } from "korvessa-importer/server/import/fields";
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
import { IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";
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

/** Who imports knows a field, or a part of it, by the column that fills it. */
function columnFor(name: string, { fieldMappings }: Run): string {
  const mappings = fieldMappings?.mappings ?? {};
  const fills = (field: unknown): boolean =>
    typeof field === "string" && `${name}.`.startsWith(`${storedNameOf(field)}.`);
  return Object.keys(mappings).find((column) => [mappings[column]].flat().some(fills)) ?? name;
}

const byColumns = (error: Error, run: Run): Error =>
  error instanceof ValidationError
    ? new ValidationError(error.errors.map((each) => ({ ...each, name: columnFor(each.name, run) })))
    : error;

const notesOf = ({ kept = [], notes = [] }: Outcome, run: Run): readonly string[] => [
  ...notes,
  ...kept.map((field) => `"${columnFor(field, run)}" was changed here since the last import, and stays so`),
];

function logRow(run: Run, record: Fields, given: Outcome | Error): void {
  const outcome = given instanceof Error ? byColumns(given, run) : given;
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
      : {
          linkToEntity: outcome.id,
          existingRow: outcome.existing,
          persistRow: outcome.written,
          messages: notesOf(outcome, run).map((message) => ({ type: "info", message })),
        }),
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

/** Reads records as the settings of a run say. */
export function readerOf(run: Run, community: Community, collectionName: Imported): (record: Fields) => Row {
  const { importSettings = {}, fieldMappings, runFeedInfo } = run;
  const source = runFeedInfo && FEED_DATA_SOURCE_NAMES_CONFIG[runFeedInfo.dataSource];
  return rowReader({
    communityId: community._id,
    collectionName,
    mappings: fieldMappings?.mappings ?? {},
    dateTimeFormat: importSettings.dateTimeFormat ?? source?.dateTimeFormat,
    timeZone: importSettings.timeZone ?? community.timeZone,
  });
}

/** What a run does with each of its records, by its settings. */
export function workOf(
  run: Run,
  { dataModelName, dataSource, feedInfo }: Pick<ImportJob, "dataModelName" | "dataSource" | "feedInfo">,
  community: Community,
  records: readonly Fields[],
) {
  const model = MODELS[dataModelName];
  if (!model) throw new ImporterError("Unknown Data", `${dataModelName} cannot be imported`);
  const { importSettings = {}, fieldMappings, overwriteSettings } = run;
  const { collectionName, complete } = model;
  const read = readerOf(run, community, collectionName);
  const fate = fateOf(importSettings);
  const context = new ImportContext({
    community,
    collectionName,
    overwrite: overwriteSettings?.settings,
    campaignTemplateId: importSettings.campaignTemplateId,
    // The run itself does not know the feed's settings, which may ask for everything.
    isPartial: Boolean(afterDateOf({ dataModelName, feedInfo })),
  });
  // A list of changes may name a record once for each of them.
  const repeated =
    dataSource === IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD
      ? findRepeatedRows(
          records.filter((record) => fate(record) === "import"),
          fieldMappings?.mappings ?? {},
          collectionName,
        )
      : undefined;
  const work = (record: Fields): Outcome => {
    const outcome = importRow(read(record), fate(record), model, context);
    const refusal = repeated?.get(record);
    if (refusal && outcome.how !== "ignored") throw refusal;
    return outcome;
  };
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
        if (row instanceof Error || fate(record) !== "import" || repeated?.has(record)) return;
        try {
          await complete(row, context);
        } catch (error) {
          logRow(run, record, toError(error));
        }
      }),
  };
}
