import { MODELS } from "korvessa-importer/server/import/import-record";
import { countCalledOff, rowsByKey, statementsOf } from "korvessa-importer/server/import/last-import";
import { namesIn } from "korvessa-importer/server/import/losses";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { readerOf, type Run } from "korvessa-importer/server/import/row-work";
import type { Row } from "korvessa-importer/server/import/row";
import type Community from "korvessa-collections/models/communities/community";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES, IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";
import { isEqual, uniqBy } from "korvessa-vendor/lodash";

const { IMPORT_JOBS, IMPORT_RUNS } = COLLECTIONS_NAMES;

type Job = ImportJob & Readonly<{ _id: string }>;

/** Dates, times, the numbers of copies, and the folders that scripts make anew each time ("/tmp/tmp.x8Kq2LmA0z"). */
const CHANGING =
  /\(\d+\)|\d+(?:[-.:_]\d+)+|\d{4,}|\btmp(?:\.\w{6}(?:\w{4})?|(?!_[a-z]+[/\\])\w{8})(?=[/\\])/g;

/** "lists/Workshop 1 2027-04-01 (2).csv" is called "lists workshop 1": many systems call all their files "export". */
const nameOf = ({ fileInfo }: ImportJob): string =>
  (fileInfo?.fileName ?? "")
    .replace(/\.[^.]*$/, "")
    .toLowerCase()
    .replaceAll(CHANGING, " ")
    .replaceAll(/[^\p{L}\d]+/gu, " ")
    .trim();

/** And its words are "lists workshop": the number can be that of a list, or of an export. */
const wordsOf = (job: ImportJob): string =>
  nameOf(job)
    .replaceAll(/\P{L}+/gu, " ")
    .trim();

const columnsOf = ({ fieldMappings }: ImportJob): string[] =>
  Object.keys(fieldMappings?.mappings ?? {}).toSorted();

/** Whether nothing of a file was written: it is none of the list that it seemed to continue. */
const isRefused = ({ status, lastRunSummary, lastRunId }: ImportJob): boolean =>
  status === IMPORT_JOB_STATUS.ERRORED &&
  !lastRunSummary &&
  getCollection(IMPORT_RUNS).findOne(lastRunId ?? "")?.lastJsonContentIdx === undefined;

/**
 * The list that a file continues for certain, since its last file had the same name and columns, or else those that it may
 * continue.
 */
function findEarlier(job: Job): Readonly<{ same?: string; similar: readonly string[]; isNamed?: boolean }> {
  const { communityId, dataModelName } = job;
  const kind = MODELS[dataModelName]?.kind;
  const files = getCollection(IMPORT_JOBS)
    .find({ communityId, "fileInfo.source": { $exists: true } }, { sort: { createdAt: -1 } })
    .fetch()
    .filter((other) => MODELS[other.dataModelName]?.kind === kind && !isRefused(other));
  const sourceOf = ({ fileInfo }: ImportJob): string => fileInfo?.source ?? "";
  const isCalledBy =
    (read: (of: ImportJob) => string) =>
    (other: ImportJob): boolean =>
      read(job) !== "" && read(other) === read(job);
  const hasColumns = (other: ImportJob): boolean => isEqual(columnsOf(other), columnsOf(job));
  const last = uniqBy(files, sourceOf);
  const hasName = isCalledBy(nameOf);
  const isSame = (other: ImportJob): boolean => hasName(other) && hasColumns(other);
  /** Somebody may have imported a corrected file of another name in between. */
  const isUsual = (other: ImportJob): boolean => {
    const ofList = files.filter((file) => sourceOf(file) === sourceOf(other));
    return ofList.some(isSame) && ofList.filter(hasName).length >= ofList.length / 2;
  };
  const same = last.find(isSame) ?? last.find(isUsual);
  if (same) return { same: sourceOf(same), similar: [] };
  // Names that take turns belong to two lists.
  const isNamed = files.some(hasName);
  const hasWords = isCalledBy(wordsOf);
  const isSimilar = isNamed ? hasName : files.some(hasWords) ? hasWords : hasColumns;
  return { similar: last.filter(isSimilar).map(sourceOf), isNamed };
}

/**
 * Whether a file has most of the records of which a list has told, and few others. One of its name may have grown; one of
 * another name also names nearly all of those whom the list has named there, or it is a list of its own.
 */
async function hasSameRecords(
  source: string,
  rows: ReadonlyMap<string, Row>,
  isNamed: boolean,
  context: Parameters<typeof statementsOf>[1],
): Promise<boolean> {
  const count = new Set(rows.values()).size;
  const list = { ...context, source };
  // Half of a list may have cancelled.
  const calledOff = countCalledOff(list, rows);
  let same = calledOff;
  let told = calledOff;
  let named = 0;
  let gone = 0;
  for await (const some of statementsOf(source, context)) {
    told += some.length;
    for (const { key, lists } of some) {
      const row = rows.get(key);
      if (!row) continue;
      same++;
      for (const [list, entries] of Object.entries(lists)) {
        const now = namesIn(row, list);
        if (!now) continue;
        named += entries.length;
        gone += entries.filter(([name]) => !now.includes(name)).length;
      }
    }
  }
  // A file of nothing but cancellations is compared with all of the list's.
  if (same === calledOff) told += countCalledOff(list) - calledOff;
  if (!isNamed && gone > named / 4) return false;
  return same > (isNamed ? Math.min(told, count) : Math.max(told, count)) / 2;
}

function noteSource({ _id }: Job, source: string): string {
  getCollection(IMPORT_JOBS).table.update({ _id }, { $set: { "fileInfo.source": source } });
  return source;
}

/** Throws where a file ends within a row, and the last one of its list did not: its last cell names some people of many. */
function requireEnd({ communityId, fileInfo }: Job, source: string): void {
  const last = getCollection(IMPORT_JOBS)
    .find({ communityId, "fileInfo.source": source }, { sort: { createdAt: -1 } })
    .fetch()
    .find((other) => !isRefused(other));
  if (fileInfo?.isEnded === false && last?.fileInfo?.isEnded)
    throw new ImporterError(
      "Unreadable Table",
      "It has no line end after its last row, unlike the last file of this list, and so it may be broken off there. If it is complete, import it with --accept-losses.",
    );
}

/** The list of a job whose records are gone, by its name and its columns alone. */
export function guessSource(job: Job): string {
  if (job.dataSource !== IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD) return job._id;
  const { same, similar } = findEarlier(job);
  return job.fileInfo?.source ?? noteSource(job, same ?? similar[0] ?? job._id);
}

/**
 * The list to which the records of a job belong. A feed has its own. A file continues an earlier one that has its name and
 * its columns; where one of the two is another, they have mostly the same records.
 */
export async function findSource(
  job: Job,
  run: Run,
  community: Community,
  records: readonly Fields[],
): Promise<string> {
  if (job.dataSource !== IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD) return job._id;
  if (job.fileInfo?.source) return job.fileInfo.source;
  const { same, similar, isNamed = false } = findEarlier(job);
  const model = MODELS[job.dataModelName];
  let source = same;
  if (similar.length > 0 && model) {
    const rows = await rowsByKey(records, readerOf(run, community, model.collectionName), model);
    for (const other of similar)
      if (
        source === undefined &&
        (await hasSameRecords(other, rows, isNamed, { community, kind: model.kind }))
      )
        source = other;
  }
  if (source !== undefined && !run.importSettings?.acceptsLosses) requireEnd(job, source);
  return noteSource(job, source ?? job._id);
}
