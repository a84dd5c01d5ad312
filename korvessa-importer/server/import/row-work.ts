import { atWork } from "korvessa-importer/server/import/at-work";
import type Community from "korvessa-collections/models/communities/community";
import { FEED_DATA_SOURCE_NAMES_CONFIG } from "korvessa-importer/constants/feed-data-source";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { ImportContext, type Imported, type Outcome } from "korvessa-importer/server/import/context";
import { type Fate, fateOf } from "korvessa-importer/server/import/criteria";
import { toError } from "korvessa-importer/server/import/failures";
import { describeFormer, importRow, MODELS, takeOut } from "korvessa-importer/server/import/import-record";
import { cellReader } from "korvessa-importer/server/import/cells";
import { PARENT } from "korvessa-importer/server/import/last-import";
import { idColumnsIn } from "korvessa-importer/server/import/mappings";
import { refuseUnnamed } from "korvessa-importer/server/import/question";
import { findLeftovers } from "korvessa-importer/server/import/leftovers";
import { compareWithLast } from "korvessa-importer/server/import/losses";
import { Known } from "korvessa-importer/server/import/known";
import { noteMissing } from "korvessa-importer/server/import/missing";
import { notePicture } from "korvessa-importer/server/import/pictures";
import { logArrival, logCompletion, logRow } from "korvessa-importer/server/import/row-logs";
import { joinRepeatedRows, partSeats } from "korvessa-importer/server/import/repeated-rows";
import { type Row, rowReader } from "korvessa-importer/server/import/row";
import { Sheet } from "korvessa-importer/server/import/sheet";
import { findTargets } from "korvessa-importer/server/import/fields";
import { isWhole, type Run } from "korvessa-importer/server/import/whole-runs";
import { getCollection } from "korvessa-platform/collection/registry";
import { BeginAnewError } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import { othersTurn } from "korvessa-platform/turns";
import { currentStore } from "korvessa-platform/store/current";
import type { Fields } from "korvessa-platform/ejson";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";
import { attempt, partition, sortBy } from "korvessa-vendor/lodash";

/** A list that names one person in each row may be an agenda all the same. */
const noteStaying = (columns: readonly string[]): string =>
  `Cancelled for those whom the row names, and the session stays. If the rows of this list are sessions and no bookings, import it with ${columns.map((column) => `--map "${column}="`).join(" ")}`;

const LEFTOVER = "They were here a second time, without an address, an id, a seat or a part";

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

/** Of two columns of ids nobody could say by which one a row is meant. */
function requireOneId(mappings: Readonly<Fields>, collectionName: Imported): void {
  const columns = idColumnsIn(mappings, collectionName);
  if (columns.length > 1)
    throw new ImporterError(
      "Two Ids",
      `The columns "${columns.join('" and "')}" both fill the id. Leave one of them out, as in --map "${columns[0]}=".`,
    );
}

type Task = Pick<ImportJob, "dataModelName" | "dataSource" | "fileInfo" | "feedInfo">;

/** What a run does with each of its records, by its settings. */
export async function workOf(
  run: Run,
  job: Task,
  source: string,
  community: Community,
  records: readonly Fields[],
) {
  const { dataModelName, dataSource, fileInfo } = job;
  const model = MODELS[dataModelName];
  if (!model) throw new ImporterError("Unknown Data", `${dataModelName} cannot be imported`);
  const { importSettings = {}, fieldMappings, overwriteSettings } = run;
  const mappings = fieldMappings?.mappings ?? {};
  const { collectionName, kind, complete } = model;
  requireOneId(mappings, collectionName);
  const read = readerOf(run, community, collectionName);
  const given = fateOf(importSettings);
  const isFile = dataSource === IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD;
  const [calledOff, others] = partition(records, (record) => given(record) === "remove");
  const [listed, ignored] = partition(others, (record) => given(record) === "import");
  const targets = findTargets(community._id, collectionName);
  // A feed of changes may name a record once for each of them.
  const repeated = isFile
    ? joinRepeatedRows(listed, { mappings, targets, collectionName, kind })
    : { rows: listed, refused: new Map<Fields, Error>() };
  const { removed, emptied, columns } =
    isFile && kind === "sessions"
      ? partSeats(calledOff, listed, mappings)
      : { removed: calledOff, emptied: new Set<Fields>(), columns: [] };
  const fate = (record: Fields): Fate => (emptied.has(record) ? "import" : given(record));
  const valid = [...repeated.rows, ...emptied];
  const staying = [...valid, ...ignored];
  const sheet = await Sheet.read([...staying, ...removed], {
    read,
    fateOf: fate,
    kind,
    collectionName,
    isWhole: isWhole(run, job),
  });
  const context = new ImportContext({
    community,
    kind,
    source,
    collectionName,
    overwrite: overwriteSettings?.settings,
    campaignTemplateId: importSettings.campaignTemplateId,
    sheet,
    known: Known.of({ community, kind, source }, sheet),
  });
  const rowOf = (record: Fields): Row => context.sheet.rowOf(record) ?? read(record);
  const parentOf = cellReader(mappings, PARENT);
  // Talks are called off by their own rows, before the session to which they belong.
  const going = sortBy(removed, (record) => parentOf(record) === "");
  const work = (record: Fields): Outcome => {
    const refusal = repeated.refused.get(record);
    if (refusal) throw refusal;
    const isEmptied = emptied.has(record);
    if (isEmptied && !model.find(rowOf(record), context)) return { how: "ignored" };
    const outcome = importRow(rowOf(record), fate(record), model, context);
    return isEmptied ? { ...outcome, notes: [...(outcome.notes ?? []), noteStaying(columns)] } : outcome;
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
      if (!(outcome instanceof Error) && outcome.isWaiting) waiting.add(JSON.stringify(record));
      if (!(outcome instanceof Error)) notePicture(run, outcome);
    } catch (error) {
      if (error instanceof BeginAnewError) throw error;
      logRow(run, record, toError(error));
    }
  };
  /** Rows whose address was somebody else's, who may have left it since. */
  const waiting = new Set<string>();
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
    const isOpen = { $or: [{ errored: true }, { inputRowRaw: { $in: [...waiting] } }] };
    const failed = logs
      .find({
        importRunId: run._id,
        communityId: run.communityId,
        ...(waiting.size > 0 ? isOpen : { errored: true }),
      })
      .fetch();
    const open = failed.length > 0 ? valid.filter((record) => !repeated.refused.has(record)) : [];
    const byText = new Map(open.map((record) => [JSON.stringify(record), record]));
    const came: Fields[] = [];
    for (const earlier of isFromLast ? failed.reverse() : failed) {
      const { _id, inputRowRaw } = earlier;
      await othersTurn();
      signal.throwIfAborted();
      const record = byText.get(inputRowRaw);
      const outcome = record && attempt(write, record);
      if (!record || !outcome || outcome instanceof Error) continue;
      if (waiting.has(inputRowRaw)) {
        if (outcome.isWaiting || outcome.how === "ignored") continue;
        waiting.delete(inputRowRaw);
        logArrival(run, earlier, outcome);
        came.push(record);
        continue;
      }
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
    /** In whose place a record would bring somebody. */
    findFormer: (record: Fields): string | undefined => {
      const row = kind === "people" && fate(record) === "import" ? attempt(read, record) : undefined;
      const former = row === undefined || row instanceof Error ? "" : attempt(describeFormer, row, context);
      return former instanceof Error || former === "" ? undefined : former;
    },
    tryAgain,
    /**
     * Refuses a file that may be another list than it seems, and one that would take away most of what there is. Answers for
     * whom and for what there is no row any more.
     */
    check: async (): Promise<readonly string[]> => {
      if (isFile && !fileInfo?.list) await refuseUnnamed(model.find, context);
      return compareWithLast(context, importSettings.acceptsLosses === true);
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
        const row = attempt(rowOf, record);
        if (row instanceof Error || fate(record) !== "import" || repeated.refused.has(record)) return;
        try {
          const completion = await complete(row, context);
          if (completion) logCompletion(run, completion);
        } catch (error) {
          logRow(run, record, toError(error));
        }
      }),
    /** Takes out who is there twice since the list has got their address, and has nothing by it. */
    removeLeftovers: (): void => {
      for (const { _id, communityId, firstName, lastName } of kind === "people" ? findLeftovers(context) : [])
        log({ firstName, lastName }, () => {
          const removed = atWork(() => getCollection(collectionName).remove({ _id, communityId }));
          return { how: removed > 0 ? "removed" : "ignored", id: _id, notes: [LEFTOVER] };
        });
    },
    noteMissing: (notes: readonly string[]): Promise<readonly string[]> => noteMissing(notes, context),
    takeOutOne: (record: Fields): void =>
      log(record, () => atWork(() => atomic(() => takeOut(rowOf(record), model, context)))),
  };
}
