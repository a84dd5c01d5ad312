import { atWork } from "korvessa-importer/server/import/at-work";
import type Community from "korvessa-collections/models/communities/community";
import { FEED_DATA_SOURCE_NAMES_CONFIG } from "korvessa-importer/constants/feed-data-source";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { ImportContext, type Imported, type Outcome } from "korvessa-importer/server/import/context";
import { fateOf } from "korvessa-importer/server/import/criteria";
import {
  findFormer,
  findGoing,
  importRow,
  MODELS,
  takeOut,
} from "korvessa-importer/server/import/import-record";
import {
  forgetUnnamed,
  isOffElsewhere,
  isOldNews,
  ownNameOf,
  PARENT,
} from "korvessa-importer/server/import/last-import";
import { namedIn } from "korvessa-importer/server/import/named";
import { refuseLosses } from "korvessa-importer/server/import/losses";
import type { Completion } from "korvessa-importer/server/import/meetings";
import { notePicture } from "korvessa-importer/server/import/pictures";
import { cellReader, findRemovals } from "korvessa-importer/server/import/removals";
import { findRepeatedRows } from "korvessa-importer/server/import/repeated-rows";
import { NO_ROW, type Row, rowReader } from "korvessa-importer/server/import/row";
import { OUTSIDE_ID, storedNameOf } from "korvessa-importer/server/import/fields";
import { getCollection } from "korvessa-platform/collection/registry";
import { BeginAnewError } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import { refuseOtherNumbers, withOwnId } from "korvessa-importer/server/import/other-numbers";
import { othersTurn } from "korvessa-platform/turns";
import { currentStore } from "korvessa-platform/store/current";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError, ValidationError } from "korvessa-platform/errors";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import type { ImportRun } from "korvessa-schema/models/data-import/import-run/import-run";
import { describeFieldError } from "korvessa-utilities/common/describe-field-error";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";
import { attempt, partition, pick, sortBy } from "korvessa-vendor/lodash";

export type Run = ImportRun & Readonly<{ _id: string }>;

/** What can become of a row, and what counts it. */
export const COUNTERS = [
  ["added", "addedCount"],
  ["updated", "updatedCount"],
  ["ignored", "ignoredCount"],
  ["removed", "removedCount"],
  ["errored", "errorCount"],
] as const;

/** A log is no list of an audience of thousands. */
const SHOWN_NAMES = 20;

/** Who imports knows a field, or a part of it, by the column that fills it. */
function columnFor(name: string, { fieldMappings }: Run): string {
  const mappings = fieldMappings?.mappings ?? {};
  const fills = (field: unknown): boolean =>
    typeof field === "string" && (field === name || `${name}.`.startsWith(`${storedNameOf(field)}.`));
  return Object.keys(mappings).find((column) => [mappings[column]].flat().some(fills)) ?? name;
}

const byColumns = (error: Error, run: Run): Error =>
  error instanceof ValidationError
    ? new ValidationError(error.errors.map((each) => ({ ...each, name: columnFor(each.name, run) })))
    : error;

const joined = (names: readonly string[]): string =>
  names.length > SHOWN_NAMES
    ? `${names.slice(0, SHOWN_NAMES).join(", ")} and ${names.length - SHOWN_NAMES} more`
    : names.join(", ");

type Message = Readonly<{ type: "info" | "trace"; message: string }>;
const info = (message: string): Message => ({ type: "info", message });

const TAKEN_OUT = "It was taken out here, and stays so until it changes there";
const OFF_ELSEWHERE =
  "Another list has called it off, and this one says nothing new of it; a file of another name with such rows alone brings it back";

/** How the logs begin to tell of what a row has brought, and of what it has taken away. */
export const CAME = "Came: ";
export const WENT = "Went: ";

/** Which columns have brought something or lost it, and whom or what, where they hold lists. */
function describeChanges(
  { written = {}, moves = [] }: Pick<Outcome, "written" | "moves">,
  run: Run,
): Message[] {
  const mappings = run.fieldMappings?.mappings ?? {};
  const columnsOf = (isEmptied: boolean): string[] =>
    Object.keys(written)
      .filter((name) => (written[name] === null) === isEmptied)
      .map((name) => columnFor(name, run))
      .filter((column) => Object.hasOwn(mappings, column));
  const tell = (start: string, names: "came" | "went"): Message | [] => {
    const lists = moves.filter((move) => move[names].length > 0);
    const told = [
      ...lists.map((move) => `${columnFor(move.list, run)}: ${joined(move[names])}`),
      ...columnsOf(names === "went"),
    ];
    return told.length > 0 ? { type: "trace", message: start + told.join("; ") } : [];
  };
  return [tell(CAME, "came"), tell(WENT, "went")].flat();
}

const noteKept = (field: string, run: Run): Message =>
  info(`"${columnFor(field, run)}" was changed here since the last import, and stays so`);

const messagesOf = (outcome: Outcome, run: Run): readonly Message[] => [
  ...(outcome.notes ?? []).map(info),
  ...(outcome.kept ?? []).map((field) => noteKept(field, run)),
  // Of a new record all is new: there it is told only whose place somebody takes.
  ...describeChanges(outcome.how === "added" ? pick(outcome, "moves") : outcome, run),
];

/** Logs what became of a row, and answers the log's id. */
function logRow(run: Run, record: Fields, given: Outcome | Error): string {
  const outcome = given instanceof Error ? byColumns(given, run) : given;
  const how = outcome instanceof Error ? "errored" : outcome.how;
  const hasTakenOut = !(outcome instanceof Error) && outcome.hasTakenOut === true;
  const flags = Object.fromEntries(
    COUNTERS.map(([flag]) => [flag, flag === how || (flag === "removed" && hasTakenOut)]),
  );
  return getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS).insert({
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
          messages: messagesOf(outcome, run),
        }),
  });
}

/** Adds to a row's log what has followed when all rows were there. */
function logCompletion(run: Run, { id, isUpdated, moves, takenOff, parent }: Completion): void {
  const { _id: importRunId, communityId } = run;
  const logs = getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS);
  const log =
    isUpdated || takenOff.length > 0
      ? logs.findOne({ importRunId, communityId, linkToEntity: id })
      : undefined;
  if (!log) return;
  const messages = [
    ...(log.messages ?? []),
    ...takenOff.map((list) => noteKept(list, run)),
    ...(log.added ? [] : describeChanges({ moves, written: parent }, run)),
  ];
  const $set = { messages, ...(isUpdated && !log.added && { updated: true, ignored: false }) };
  logs.update(log._id, { $set });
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

/** So many records are looked up at a stretch. */
const AT_ONCE = 50;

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

/** So often refused rows are tried again in all: of thousands that wait for each other some come with the next import. */
const MOST_TRIES = 10_000;

/** What a run does with each of its records, by its settings. */
export function workOf(
  run: Run,
  { dataModelName, dataSource }: Pick<ImportJob, "dataModelName" | "dataSource">,
  source: string,
  community: Community,
  records: readonly Fields[],
) {
  const model = MODELS[dataModelName];
  if (!model) throw new ImporterError("Unknown Data", `${dataModelName} cannot be imported`);
  const { importSettings = {}, fieldMappings, overwriteSettings } = run;
  const mappings = fieldMappings?.mappings ?? {};
  const { collectionName, kind, find, complete } = model;
  const read = readerOf(run, community, collectionName);
  const fate = fateOf(importSettings);
  const idOf = cellReader(mappings, OUTSIDE_ID[collectionName]);
  const nameOf = (record: Fields): string => {
    const row = attempt(read, record);
    return row instanceof Error ? "" : ownNameOf(row, model);
  };
  const [removed, staying] = partition(records, (record) => fate(record) === "remove");
  const valid = staying.filter((record) => fate(record) === "import");
  const isFeed = dataSource === IMPORT_JOB_DATA_SOURCES.DATA_FEED;
  const idColumns = Object.keys(mappings).filter((column) =>
    [mappings[column]].flat().includes(OUTSIDE_ID[collectionName]),
  );
  const hasSeveralIds = idColumns.length > 1;
  const context = new ImportContext({
    community,
    kind,
    source,
    collectionName,
    overwrite: overwriteSettings?.settings,
    campaignTemplateId: importSettings.campaignTemplateId,
    removals: { ...findRemovals(records, fate, idOf, nameOf), hasSeveralIds },
    named: namedIn(valid, {
      read,
      idOf,
      addressOf: cellReader(mappings, "email"),
      nameOf: cellReader(mappings, "name"),
      isOfChanges: isFeed,
      isWhole: isFeed && run.runFeedInfo?.lastImportedAt === undefined,
    }),
    callsOffAgain: importSettings.acceptsLosses,
  });
  /** A row by what its record is to be found. */
  const readOwn = (record: Fields): Row =>
    kind === "people" && hasSeveralIds ? withOwnId(read(record), context) : read(record);
  const parentOf = cellReader(mappings, PARENT);
  // Talks are called off by their own rows, before the session to which they belong.
  const going = sortBy(removed, (record) => parentOf(record) === "");
  // A list of changes may name a record once for each of them.
  const repeated =
    dataSource === IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD
      ? findRepeatedRows(valid, mappings, collectionName)
      : undefined;
  /** Why a row does not bring again what was taken out; nothing when it is to do so. */
  const whyOut = (row: Row): string | undefined => {
    if (isOffElsewhere(row, context)) return find(row, context) ? undefined : OFF_ELSEWHERE;
    // A file is imported by somebody who wants what it names; a feed comes by itself.
    return isFeed && !find(row, context) && isOldNews(row, context) ? TAKEN_OUT : undefined;
  };
  const work = (record: Fields): Outcome => {
    const row = readOwn(record);
    const reason = fate(record) === "import" ? whyOut(row) : undefined;
    if (reason) return { how: "ignored", notes: [reason] };
    const outcome = importRow(row, fate(record), model, context);
    // Whose id was somebody else's is not the one of the earlier row.
    const refusal = (row.ids.at(-1) ?? "") === idOf(record) ? repeated?.get(record) : undefined;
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
  const log = (record: Fields, done: () => Outcome | Error): void => {
    try {
      const outcome = done();
      logRow(run, record, outcome);
      if (!(outcome instanceof Error)) notePicture(run, outcome);
    } catch (error) {
      if (error instanceof BeginAnewError) throw error;
      logRow(run, record, toError(error));
    }
  };
  /** The records that rows keep, also those that failed. */
  const kept = new Set<string>();
  const isKept = (id: string): boolean => kept.has(id);
  const keep = (record: Fields): void => {
    const row = attempt(readOwn, record);
    const named =
      row instanceof Error ? { ...NO_ROW, fields: { [OUTSIDE_ID[collectionName]]: idOf(record) } } : row;
    const found = find(named, context);
    if (found) kept.add(found._id);
  };
  /**
   * What was refused only because of another row: a session moves with its talks, an address passes to another person.
   * Answers the records that have come.
   */
  const tryAgain = async (
    signal: AbortSignal,
    isFromLast = false,
    tries = MOST_TRIES,
  ): Promise<readonly Fields[]> => {
    const logs = getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS);
    const failed = logs.find({ importRunId: run._id, communityId: run.communityId, errored: true }).fetch();
    const open = failed.length > 0 ? valid.filter((record) => !repeated?.has(record)) : [];
    const byText = new Map(open.map((record) => [JSON.stringify(record), record]));
    const came: Fields[] = [];
    for (const { _id, inputRowRaw } of isFromLast ? failed.reverse() : failed) {
      await othersTurn();
      signal.throwIfAborted();
      const record = byText.get(inputRowRaw);
      const outcome = record && attempt(write, record);
      if (!record || !outcome || outcome instanceof Error) continue;
      atomic(() => {
        logs.remove(_id);
        logRow(run, record, outcome);
      });
      notePicture(run, outcome);
      came.push(record);
    }
    // Each may have made room for the one before it: hours that follow each other move from the last one on.
    const left = tries - failed.length;
    return came.length > 0 && left > 0 ? [...came, ...(await tryAgain(signal, !isFromLast, left))] : came;
  };
  return {
    staying,
    going,
    /** Who would have to make room for whom a record brings. */
    findFormer: (record: Fields): string | undefined => {
      const row = kind === "people" && fate(record) === "import" ? attempt(readOwn, record) : undefined;
      return row === undefined || row instanceof Error ? undefined : findFormer(row, context);
    },
    tryAgain,
    /** Refuses a list that would take away most of what earlier ones have brought. */
    check: async (): Promise<void> => {
      if (!importSettings.acceptsLosses) {
        await refuseLosses({ valid, removed }, read, context);
        // People of one order may share its number, and all but the first are refused by themselves.
        const told = records.filter((record) => !repeated?.has(record));
        if (idColumns.length > 0) await refuseOtherNumbers(told, readOwn, idColumns, context);
      }
      await forgetUnnamed("called off elsewhere", valid, isFeed ? records : undefined, read, context);
      // Where nothing is valid, no row can say that somebody has come again.
      if (!isFeed && valid.length === 0) await forgetUnnamed("called off", removed, undefined, read, context);
    },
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
      const outcome = settled.get(record);
      settled.delete(record);
      log(record, () => outcome ?? write(record));
    },
    completeOne:
      complete &&
      (async (record: Fields): Promise<void> => {
        // A row that cannot be read has its log already.
        const row = attempt(read, record);
        if (row instanceof Error || fate(record) !== "import" || repeated?.has(record)) return;
        try {
          const completion = await complete(row, context);
          if (completion) logCompletion(run, completion);
        } catch (error) {
          logRow(run, record, toError(error));
        }
      }),
    /** Once all that stays is there: finds out what of the rest another row keeps. */
    findKept: async (): Promise<void> => {
      const isOpen = going.some((record) => {
        const row = attempt(readOwn, record);
        return !(row instanceof Error) && findGoing(row, model, context) !== undefined;
      });
      for (const [index, record] of isOpen ? valid.entries() : []) {
        keep(record);
        if (index % AT_ONCE === 0) await othersTurn();
      }
    },
    takeOutOne: (record: Fields): void =>
      log(record, () => atWork(() => atomic(() => takeOut(readOwn(record), model, isKept, context)))),
  };
}
