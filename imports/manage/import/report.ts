import { EMPTY, IN_PLACE_OF, NEW_STAFF } from "korvessa-importer/server/import/import-record";
import { cellOf } from "korvessa-importer/server/import/row";
import { CAME, WENT } from "korvessa-importer/server/import/row-logs";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import type { ImportRunLog } from "korvessa-schema/models/data-import/import-run-log/import-run-log";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";
import { groupBy, memoize, sortBy, sumBy, truncate, uniq } from "korvessa-vendor/lodash";

const { COMMUNITIES, IMPORT_JOBS, IMPORT_RUN_LOGS, IMPORT_RUNS } = COLLECTIONS_NAMES;

/** By so many of its values a row is known again. */
const SHOWN_VALUES = 4;
const SHOWN_LENGTH = 80;

/** One wrong column can make thousands of rows fail. */
const SHOWN = 10;
const SHOWN_NOTED = 3;
const SHOWN_CHANGES = 20;

/** What helps when every row has failed, by the titles of failures. */
const HINTS: Readonly<Record<string, string>> = {
  "Invalid Date": 'Say how days and times are written, as in --dates "DD.MM.YYYY H:mm".',
  "Nobody Named": 'Say which column has the addresses, as in --map "Address=E-mail".',
};

/** Agendas number their posters, and exhibitor lists name the licences for "Lead retrieval". */
const NO_FLAG = "must be of the type Boolean";
const FLAG_HINT =
  'Such a column says yes or no. One that is about something else is left out by its name, as in --map "Poster=".';

const titleOf = ({ messages = [] }: ImportRunLog): string => messages[0]?.message ?? "";

export const reasonOf = (row: ImportRunLog): string =>
  (row.detailedError ?? titleOf(row)).split("\n")[0] ?? "";

/** People are known again by their name, address and id, sessions by their title and start. */
const TELLING = [
  "firstName",
  "lastName",
  "name",
  "email",
  "startsAt",
  "membership.externalId",
  "externalId",
] as const;

/** Which columns have filled what in a run. */
const mappingsOf = memoize((importRunId: string): Readonly<Fields> => {
  const run = getCollection(IMPORT_RUNS).findOne(importRunId, { fields: { fieldMappings: 1 } });
  return run?.fieldMappings?.mappings ?? {};
});

type Told = Pick<ImportRunLog, "inputRow"> & Partial<Pick<ImportRunLog, "importRunId">>;

/** A row by its first cells, those before the others by which somebody or something is known. */
export const describeRow = (
  { inputRow, importRunId }: Told,
  mappings: Readonly<Fields> = importRunId ? mappingsOf(importRunId) : {},
): string => {
  const telling = TELLING.flatMap((field) =>
    Object.keys(mappings).filter((column) => [mappings[column]].flat().includes(field)),
  );
  const values = uniq([...telling, ...Object.keys(inputRow)])
    .map((column) => cellOf(inputRow, column))
    .filter((value) => value !== "" && value !== null && value !== undefined)
    // A session's can name hundreds.
    .map((value) => truncate(String(value), { length: SHOWN_LENGTH }));
  return `    ${values.slice(0, SHOWN_VALUES).join(", ") || "(an empty row)"}`;
};

/** The first lines, and how many rows are not among them. */
export const shorten = (lines: readonly string[], others: number): readonly string[] =>
  others > 0 ? [...lines, `    and ${others} more`] : lines;

/** The reasons, each with the rows that have failed for it. */
function describeFailures(failed: readonly ImportRunLog[], areAll: boolean): string {
  const reasons = Object.entries(groupBy(failed, reasonOf));
  const shown = reasons.slice(0, SHOWN);
  const lines = shown.flatMap(([reason, rows]) => [
    `  ${reason}`,
    ...shorten(
      rows.slice(0, SHOWN).map((row) => describeRow(row)),
      rows.length - SHOWN,
    ),
  ]);
  const others = failed.length - sumBy(shown, ([, rows]) => rows.length);
  const hints = areAll ? uniq(failed.map(titleOf)).flatMap((title) => HINTS[title] ?? []) : [];
  const isNoFlag = reasons.some(([reason]) => reason.includes(NO_FLAG));
  return [...shorten(lines, others), ...hints, ...(isNoFlag ? [FLAG_HINT] : [])].join("\n");
}

/** A note of a row: it is the same one as long as it is about the same record. */
const noteOf = ({ linkToEntity, inputRowRaw }: ImportRunLog, message: string): string =>
  `${linkToEntity ?? inputRowRaw} ${message}`;

/** What whoever imports should know of rows that have not failed, each with the first of these rows, and once. */
function describeNotes(rows: readonly ImportRunLog[], before: ReadonlySet<string>): readonly string[] {
  const notes = rows.flatMap((row) =>
    (row.messages ?? [])
      .filter(
        ({ type, message }) => type === "info" && message !== EMPTY && !before.has(noteOf(row, message)),
      )
      .map(({ message }) => ({ message, row })),
  );
  return Object.entries(groupBy(notes, "message")).flatMap(([message, noted]) => {
    // Who has got a right is to be seen by name.
    const shown = message === NEW_STAFF ? SHOWN_CHANGES : SHOWN_NOTED;
    const lines = noted.slice(0, shown).map(({ row }) => describeRow(row));
    return [`${message}:`, ...shorten(lines, noted.length - shown)];
  });
}

/** What the rows have taken away, or brought to what was there already. */
function describeChanges(title: string, start: string, rows: readonly ImportRunLog[]): readonly string[] {
  const lines = rows.flatMap((row) => {
    const told = (row.messages ?? []).flatMap(({ message }) =>
      message.startsWith(start) ? message.slice(start.length) : [],
    );
    if (told.length === 0 && !(row.removed && start === WENT) && !(row.added && start === CAME)) return [];
    return `${describeRow(row)}${told.length > 0 ? ` (${told.join("; ")})` : ""}`;
  });
  // Hundreds may have lost a label, and one ticket has gone to the wrong person.
  const shown = sortBy(lines, (line) => !line.includes(`${IN_PLACE_OF}: `)).slice(0, SHOWN_CHANGES);
  return lines.length === 0 ? [] : [title, ...shorten(shown, lines.length - SHOWN_CHANGES)];
}

/** The run of the same list before the last one of a job. */
function findRunBefore({ _id, fileInfo, communityId, lastRunId }: ImportJob & Readonly<{ _id: string }>) {
  const jobs = getCollection(IMPORT_JOBS);
  const files = fileInfo?.source
    ? jobs.find({ communityId, "fileInfo.source": fileInfo.source }, { fields: { _id: 1 } }).fetch()
    : [{ _id }];
  const importJobId = { $in: files.map((file) => file._id) };
  const earlier = { importJobId, _id: { $ne: lastRunId }, completedAt: { $exists: true } };
  return getCollection(IMPORT_RUNS).findOne(earlier, { sort: { ranAt: -1 }, fields: { _id: 1 } });
}

/** Whom and what a list has no row for any more. */
function describeMissing(importRunId: string | null | undefined): readonly string[] {
  const { missing = [], missingCount = 0 } = getCollection(IMPORT_RUNS).findOne(importRunId) ?? {};
  const others = missingCount - missing.length;
  return missing.length === 0
    ? []
    : [
        `Not in the list any more, and still here: ${missing.join(", ")}${others > 0 ? ` and ${others} more` : ""}`,
      ];
}

/** Why an import has ended before its last row, and what is there of it. */
function describeEnd({ lastRunId: importRunId, communityId, ...job }: ImportJob): string {
  const reason = job.errorDetails?.split("\n")[0] ?? job.errorMessage;
  const done = getCollection(IMPORT_RUN_LOGS).find({ importRunId, communityId, errored: false }).count();
  return done === 0
    ? `Nothing was imported: ${reason}`
    : `Only ${done} rows were imported: ${reason}\nImport the file again for the others.`;
}

/** What became of an import: the counts, and why rows have failed. Throws when all of it did. */
export function reportImport(importJobId: string): Readonly<{ text: string; hasFailures: boolean }> {
  const job = getCollection(IMPORT_JOBS).findOne(importJobId);
  if (!getCollection(COMMUNITIES).findOne(job?.communityId))
    throw new Error("The event was removed meanwhile. What was imported into it goes with it.");
  if (job?.status === IMPORT_JOB_STATUS.ERRORED) throw new Error(describeEnd(job));
  if (job?.status !== IMPORT_JOB_STATUS.COMPLETED)
    throw new Error("The import was stopped. A running server goes on with it.");
  const {
    addedCount = 0,
    updatedCount = 0,
    ignoredCount = 0,
    removedCount = 0,
    errorCount = 0,
  } = job.lastRunSummary ?? {};
  const { lastRunId: importRunId, communityId } = job;
  const logs = getCollection(IMPORT_RUN_LOGS);
  const found = { importRunId, communityId, errored: false };
  const noted = logs.find({ ...found, "messages.type": "info" }).fetch();
  const last = findRunBefore(job);
  // Of the first file of a list all is new.
  const isChange = [{ removed: true }, { "messages.type": "trace" }, ...(last ? [{ added: true }] : [])];
  const changed = logs.find({ ...found, $or: isChange }).fetch();
  const before = new Set(
    last
      ? logs
          .find({ importRunId: last._id, communityId, "messages.type": "info" })
          .fetch()
          .flatMap((row) => (row.messages ?? []).map(({ message }) => noteOf(row, message)))
      : [],
  );
  const emptyCount = noted.filter(({ messages = [] }) =>
    messages.some(({ message }) => message === EMPTY),
  ).length;
  const counts = [
    `${addedCount} added, ${updatedCount} updated, ${ignoredCount - emptyCount} unchanged, ${removedCount} removed`,
    ...(emptyCount > 0 ? [`${emptyCount} empty`] : []),
  ].join(", ");
  const notes = [
    ...describeChanges("What went:", WENT, changed),
    ...describeChanges("What came, or is new:", CAME, changed),
    ...describeNotes(noted, before),
    ...describeMissing(importRunId),
  ];
  if (errorCount === 0) return { text: [counts, ...notes].join("\n"), hasFailures: false };
  const failed = logs.find({ importRunId, communityId, errored: true }).fetch();
  const areAll = addedCount + updatedCount + ignoredCount + removedCount === 0;
  const text = [`${counts}, ${errorCount} failed:`, describeFailures(failed, areAll), ...notes].join("\n");
  return { text, hasFailures: true };
}
