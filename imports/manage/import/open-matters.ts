import { type Hint, hintAtStrangers, tellNews } from "imports/manage/import/hints";
import { describeRow, reasonOf, shorten } from "imports/manage/import/report";
import type Community from "korvessa-collections/models/communities/community";
import { cellReader } from "korvessa-importer/server/import/cells";
import { OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import { CALLED_OFF_ABOVE, EMPTY, MODELS } from "korvessa-importer/server/import/import-record";
import { findMissing } from "korvessa-importer/server/import/missing";
import { findPresentRuns } from "korvessa-importer/server/import/whole-runs";
import { getCollection } from "korvessa-platform/collection/registry";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import type { ImportRunLog } from "korvessa-schema/models/data-import/import-run-log/import-run-log";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { groupBy, uniqBy } from "korvessa-vendor/lodash";

/*
 * Nobody reads what a nightly import says. So what somebody should know of a feed is told until it is settled, and not once.
 */

/** So many reasons for failures are named, and so many rows of each note; an import by hand names more. */
const SHOWN = 3;
const SHOWN_MISSING = 20;

type Job = ImportJob & Readonly<{ _id: string }>;

/** Whom the sessions and booths of a feed name and the event does not know. */
export function hintAtStrangersOf(source: string, event: Community): readonly Hint[] {
  const job = getCollection(COLLECTIONS_NAMES.IMPORT_JOBS).findOne(source);
  const model = MODELS[job?.dataModelName ?? ""];
  const [last] = job ? findPresentRuns(job) : [];
  const mappings = last?.fieldMappings?.mappings;
  if (!model || !last || !mappings) return [];
  const { _id: importRunId, communityId } = last;
  const rows = getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS)
    .find({ importRunId, communityId, removed: false }, { fields: { inputRow: 1 } })
    .map(({ inputRow }) => inputRow);
  return hintAtStrangers(rows, mappings, event, { ...model, source });
}

/** The rows of a feed as they were read last. */
function findPresentRows(job: Job): readonly ImportRunLog[] {
  const collectionName = MODELS[job.dataModelName]?.collectionName;
  if (!collectionName) return [];
  const logs = getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS);
  const rows = findPresentRuns(job).flatMap(({ _id: importRunId, communityId, fieldMappings }) => {
    const readId = cellReader(fieldMappings?.mappings ?? {}, OUTSIDE_ID[collectionName]);
    const all = logs.find({ importRunId, communityId }).fetch();
    return all.map((row) => ({ row, id: readId(row.inputRow) || row.inputRowRaw }));
  });
  return uniqBy(rows, "id").map(({ row }) => row);
}

/** Why rows have failed, each reason with the first of its rows. */
function describeFailures(failed: readonly ImportRunLog[]): readonly string[] {
  const reasons = Object.entries(groupBy(failed, reasonOf));
  const lines = reasons
    .slice(0, SHOWN)
    .flatMap(([reason, rows]) => [
      `    ${rows.length} × ${reason}`,
      ...rows.slice(0, 1).map((row) => `  ${describeRow(row)}`),
    ]);
  const others = reasons.length - SHOWN;
  return [...lines, ...(others > 0 ? [`    and ${others} more reasons`] : [])];
}

/** What is to be known of rows that have not failed. */
function describeNotes(rows: readonly ImportRunLog[]): readonly string[] {
  const notes = rows.flatMap((row) =>
    (row.messages ?? [])
      .filter(({ type, message }) => (type === "info" && message !== EMPTY) || message === CALLED_OFF_ABOVE)
      .map(({ message }) => ({ message, row })),
  );
  return Object.entries(groupBy(notes, "message")).flatMap(([message, noted]) => [
    `    ${message}:`,
    ...shorten(
      noted.slice(0, SHOWN).map(({ row }) => describeRow(row)),
      noted.length - SHOWN,
    ).map((line) => `  ${line}`),
  ]);
}

/** What is open of a feed, and how many of its rows have failed. */
export function findOpenMatters(
  job: Job,
  event: Community,
): Readonly<{ failures: number; lines: readonly string[] }> {
  const rows = findPresentRows(job);
  const failed = rows.filter(({ errored }) => errored);
  const missing = findMissing(job);
  const others = missing.length - SHOWN_MISSING;
  const lines = [
    ...describeFailures(failed),
    ...describeNotes(rows.filter(({ errored }) => !errored)),
    ...tellNews(hintAtStrangersOf(job._id, event), []).map((hint) => `    ${hint}`),
    ...(missing.length > 0
      ? [
          `    Not in the list any more, and still here: ${missing.slice(0, SHOWN_MISSING).join(", ")}${others > 0 ? ` and ${others} more` : ""}`,
        ]
      : []),
  ];
  return { failures: failed.length, lines };
}
