import { lastImports, type LastImport } from "korvessa-collections/collections/data-import/last-imports";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { MODELS } from "korvessa-importer/server/import/import-record";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES, IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";
import { uniq, uniqBy } from "korvessa-vendor/lodash";

const { IMPORT_JOBS, IMPORT_RUNS } = COLLECTIONS_NAMES;

type Job = ImportJob & Readonly<{ _id: string }>;

/** Dates, times, the numbers of copies and versions, and the folders that scripts make anew ("/tmp/tmp.x8Kq2LmA0z"). */
const CHANGING =
  /\(\d+\)|\d+(?:[-.:_]\d+)+|\d{4,}|(?<![a-z\d])v\d+(?![a-z\d])|\btmp(?:\.\w{6}(?:\w{4})?|(?!_[a-z]+[/\\])\w{8})(?=[/\\])/g;

const withoutEnding = (name: string): string => name.replace(/\.[^./\\]*$/, "");

/** "lists/Workshop 1 2027-04-01 (2).csv" is called "lists workshop 1": many systems call all their files "export". */
const plain = (name: string): string =>
  withoutEnding(name)
    .toLowerCase()
    .replaceAll(CHANGING, " ")
    .replaceAll(/[^\p{L}\d]+/gu, " ")
    .trim();

const pathOf = ({ fileInfo }: ImportJob): string => fileInfo?.fileName ?? "";
const lastOf = (path: string): string => path.split(/[/\\]/).at(-1) ?? path;

/** Whether nothing of a file was written: it is none of the list that it seemed to continue. */
const isRefused = ({ status, lastRunSummary, lastRunId }: ImportJob): boolean =>
  status === IMPORT_JOB_STATUS.ERRORED &&
  !lastRunSummary &&
  getCollection(IMPORT_RUNS).findOne(lastRunId ?? "")?.lastJsonContentIdx === undefined;

const sourceOf = ({ fileInfo }: ImportJob): string => fileInfo?.source ?? "";

/** The files of which something was written into an event as records of one kind, the last one first. */
const filesOf = (communityId: string | null | undefined, kind: string | undefined): readonly ImportJob[] =>
  getCollection(IMPORT_JOBS)
    .find({ communityId, "fileInfo.source": { $exists: true } }, { sort: { createdAt: -1 } })
    .fetch()
    .filter((file) => MODELS[file.dataModelName]?.kind === kind && !isRefused(file));

/** How a list is called: by its last file, with the folder where two lists share the name. */
function nameOf(file: ImportJob, files: readonly ImportJob[]): string {
  const name = withoutEnding(lastOf(pathOf(file)));
  const last = uniqBy(files, sourceOf);
  const isShared = last.some(
    (other) => sourceOf(other) !== sourceOf(file) && plain(lastOf(pathOf(other))) === plain(name),
  );
  return isShared ? withoutEnding(pathOf(file)) : name;
}

/** How somebody calls the list of a note: a feed by its outside system. */
export function listNameOf({
  source,
  communityId,
  kind,
}: Pick<LastImport, "source" | "communityId" | "kind">) {
  const files = filesOf(communityId, kind);
  const file = files.find((each) => sourceOf(each) === source);
  if (file) return nameOf(file, files);
  return getCollection(IMPORT_JOBS).findOne(source)?.feedInfo?.name ?? "another list";
}

export const isOfFile = ({ source }: Pick<LastImport, "source">): boolean =>
  getCollection(IMPORT_JOBS).findOne(source)?.dataSource === IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD;

/** Stands for a list of its own where a file is to take no other one's place. */
export const NEW_LIST = "new";

/** The list that somebody has named for a file. Throws where that is none, or several. */
function findNamed(named: string, files: readonly ImportJob[]): string {
  const isCalledSo = (read: (path: string) => string) => (file: ImportJob) =>
    plain(read(pathOf(file))) === plain(named) || withoutEnding(read(pathOf(file))) === withoutEnding(named);
  const last = uniqBy(files, sourceOf);
  // A list answers to each name that its files have had, and first to that of the last one.
  const ways = [last, files].flatMap((some) =>
    [(path: string) => path, lastOf].map((read) => () => some.filter(isCalledSo(read))),
  );
  const found = uniqBy(ways.map((find) => find()).find(({ length }) => length > 0) ?? [], sourceOf);
  const [list, ...others] = found;
  if (list && others.length === 0) return sourceOf(list);
  const all = uniq((found.length > 0 ? found : last).map((file) => `"${nameOf(file, files)}"`)).join(", ");
  throw new ImporterError(
    "Unknown List",
    found.length > 0
      ? `Several lists are called "${named}": name one of ${all}.`
      : `There is no list "${named}"${all ? `, only ${all}` : ""}.`,
  );
}

/** Ends a list: what it has brought counts as brought by another one. */
function endList(source: string, communityId: string, kind: string, next: string): void {
  const list = { communityId, kind };
  for (const note of lastImports.find({ ...list, source }).fetch()) {
    const { _id, key, recordId, values, lists } = note;
    const other = lastImports.findOne({ ...list, source: next, key });
    if (!other || other.recordId !== recordId) {
      if (other) lastImports.remove(_id);
      else lastImports.update(_id, { $set: { source: next } });
      continue;
    }
    const all = { ...other.lists };
    for (const [name, entries] of Object.entries(lists))
      all[name] = uniqBy([...entries, ...(all[name] ?? [])], ([, id]) => id);
    lastImports.update(other._id, { $set: { values: { ...other.values, ...values }, lists: all } });
    lastImports.remove(_id);
  }
}

/**
 * The list to which the records of a job belong, and the one that ends by it. A feed has its own. A file goes on with the last
 * one of its name and folder, or with the list that somebody has named for it.
 */
export function chooseSource({ _id, dataSource, dataModelName, communityId, fileInfo }: Job) {
  if (dataSource !== IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD) return { source: _id };
  if (fileInfo?.source) return { source: fileInfo.source };
  const files = filesOf(communityId, MODELS[dataModelName]?.kind);
  const name = plain(fileInfo?.fileName ?? "");
  const { list } = fileInfo ?? {};
  const same = files.filter((file) => name && plain(pathOf(file)) === name);
  // Of two lists with one name the second one comes with "new" each night.
  const isNew = list === NEW_LIST;
  const last =
    same.find((file) => (file.fileInfo?.list === NEW_LIST) === isNew) ?? (isNew ? undefined : same[0]);
  const own = last && sourceOf(last);
  if (!list || list === NEW_LIST) return { source: own ?? _id };
  const source = findNamed(list, files);
  return own === undefined || own === source ? { source } : { source, ended: own };
}

/** Notes to which list a job belongs, and answers it. */
export function findSource(job: Job): string {
  const { _id, communityId, dataModelName } = job;
  const { source, ended } = chooseSource(job);
  if (job.dataSource !== IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD) return source;
  return atomic(() => {
    const jobs = getCollection(IMPORT_JOBS).table;
    const $set = { "fileInfo.source": source };
    if (ended) {
      endList(ended, communityId, MODELS[dataModelName]?.kind ?? "", source);
      jobs.update({ communityId, "fileInfo.source": ended }, { $set }, { multi: true });
    }
    jobs.update({ _id }, { $set });
    return source;
  });
}
