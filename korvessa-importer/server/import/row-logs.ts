import { ON_WAIT_LIST } from "korvessa-importer/server/import/bring-people";
import type { Outcome } from "korvessa-importer/server/import/context";
import { describe, toError } from "korvessa-importer/server/import/failures";
import { storedNameOf } from "korvessa-importer/server/import/fields";
import type { Completion } from "korvessa-importer/server/import/meetings";
import { TAKEN } from "korvessa-importer/server/import/people";
import { notePicture } from "korvessa-importer/server/import/pictures";
import type { Run } from "korvessa-importer/server/import/whole-runs";
import { getCollection } from "korvessa-platform/collection/registry";
import { BeginAnewError } from "korvessa-platform/collection/table";
import type { Fields } from "korvessa-platform/ejson";
import { ValidationError } from "korvessa-platform/errors";
import type { ImportRunLog } from "korvessa-schema/models/data-import/import-run-log/import-run-log";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick, uniq, uniqBy } from "korvessa-vendor/lodash";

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

/** How the logs begin to tell of what a row has brought, and of what it has taken away. */
export const CAME = "Came: ";
export const WENT = "Went: ";

/** Which columns have brought something or lost it, and whom or what, where they hold lists. */
function describeChanges(
  { written = {}, moves = [] }: Pick<Outcome, "written" | "moves">,
  run: Run,
): Message[] {
  const mappings = run.fieldMappings?.mappings ?? {};
  // Of a list is told what has come and gone, and not again that it has changed.
  const lists = new Set(moves.map(({ list }) => storedNameOf(list)));
  // One column can fill first name and surname.
  const columnsOf = (isEmptied: boolean): string[] =>
    uniq(
      Object.keys(written)
        .filter((name) => !lists.has(name) && (written[name] === null) === isEmptied)
        .map((name) => columnFor(name, run)),
    ).filter((column) => Object.hasOwn(mappings, column));
  const tell = (start: string, names: "came" | "went"): Message | [] => {
    const told = [
      ...moves
        .filter((move) => move[names].length > 0)
        .map((move) => `${columnFor(move.list, run)}: ${joined(move[names])}`),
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
  ...(outcome.known ?? []).map((message) => ({ type: "trace", message }) as const),
  // One column can fill first name and surname.
  ...uniqBy(
    (outcome.kept ?? []).map((field) => noteKept(field, run)),
    "message",
  ),
  // Of a new record all is new: there it is told only whose place somebody takes.
  ...describeChanges(outcome.how === "added" ? pick(outcome, "moves") : outcome, run),
];

/** Logs what became of a row. */
export function logRow(run: Run, record: Fields, given: Outcome | Error): void {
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
          messages: messagesOf(outcome, run),
        }),
  });
}

/** Does what a record asks for, and logs what has become of it. */
export function workAndLog(run: Run, record: Fields, work: () => Outcome | Error): Outcome | Error {
  try {
    const outcome = work();
    logRow(run, record, outcome);
    if (!(outcome instanceof Error)) notePicture(run, outcome);
    return outcome;
  } catch (thrown) {
    if (thrown instanceof BeginAnewError) throw thrown;
    const error = toError(thrown);
    logRow(run, record, error);
    return error;
  }
}

/** Adds to a row's log what has followed when all rows were there. */
export function logCompletion(run: Run, { id, isUpdated, moves, takenOff, parent }: Completion): void {
  const { _id: importRunId, communityId } = run;
  const logs = getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS);
  const log =
    isUpdated || takenOff.length > 0
      ? logs.findOne({ importRunId, communityId, linkToEntity: id })
      : undefined;
  if (!log) return;
  // Of a new session all is new: there it is told only who has no seat.
  const news = log.added
    ? { moves: moves.filter(({ list }) => list === ON_WAIT_LIST) }
    : { moves, written: parent };
  const messages = [
    ...(log.messages ?? []),
    ...takenOff.map((list) => noteKept(list, run)),
    ...describeChanges(news, run),
  ];
  const $set = { messages, ...(isUpdated && !log.added && { updated: true, ignored: false }) };
  logs.update(log._id, { $set });
}

/** Adds to a row's log that somebody has got their address after all. */
export function logArrival(
  run: Run,
  { _id, added, messages = [] }: ImportRunLog & Readonly<{ _id: string }>,
  outcome: Outcome,
) {
  const others = messages.filter(({ message }) => !message.includes(TAKEN));
  const $set = {
    messages: [...others, ...messagesOf(outcome, run)],
    ...(!added && { updated: true, ignored: false }),
  };
  getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS).update(_id, { $set });
}
