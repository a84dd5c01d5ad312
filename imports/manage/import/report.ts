import { getCollection } from "korvessa-platform/collection/registry";
import type { ImportRunLog } from "korvessa-schema/models/data-import/import-run-log/import-run-log";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";

const { IMPORT_JOBS, IMPORT_RUN_LOGS } = COLLECTIONS_NAMES;

/** By so many of its values a row is known again. */
const SHOWN_VALUES = 4;

function describeRow({ inputRow, messages = [], detailedError }: ImportRunLog): string {
  const values = Object.values(inputRow).filter((value) => value !== "" && value !== null);
  const [reason] = (detailedError ?? messages[0]?.message ?? "").split("\n");
  return `  ${values.slice(0, SHOWN_VALUES).join(", ") || "(an empty row)"}\n    ${reason}`;
}

/** What became of an import: the counts, and each row that has failed with its reason. Throws when all of it did. */
export function reportImport(importJobId: string): Readonly<{ text: string; hasFailures: boolean }> {
  const job = getCollection(IMPORT_JOBS).findOne(importJobId);
  if (job?.status === IMPORT_JOB_STATUS.ERRORED)
    throw new Error(`Nothing was imported: ${job.errorDetails?.split("\n")[0] ?? job.errorMessage}`);
  if (job?.status !== IMPORT_JOB_STATUS.COMPLETED)
    throw new Error("The import was stopped. A running server goes on with it.");
  const {
    addedCount = 0,
    updatedCount = 0,
    ignoredCount = 0,
    removedCount = 0,
    errorCount = 0,
  } = job.lastRunSummary ?? {};
  const counts = `${addedCount} added, ${updatedCount} updated, ${ignoredCount} unchanged, ${removedCount} removed`;
  if (errorCount === 0) return { text: counts, hasFailures: false };
  const { lastRunId: importRunId, communityId } = job;
  const failed = getCollection(IMPORT_RUN_LOGS).find({ importRunId, communityId, errored: true }).fetch();
  const text = `${counts}, ${errorCount} failed:\n${failed.map(describeRow).join("\n")}`;
  return { text, hasFailures: true };
}
