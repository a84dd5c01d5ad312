import type { LastImport } from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext, Kind } from "korvessa-importer/server/import/context";
import { FILE_LISTS } from "korvessa-importer/server/import/files";
import { findTargets } from "korvessa-importer/server/import/fields";
import {
  digestValues,
  hasLeft,
  idIn,
  type Memory,
  recall,
  statementsOf,
} from "korvessa-importer/server/import/last-import";
import type { Row } from "korvessa-importer/server/import/row";
import { findNewRow, isCalledOffAbove } from "korvessa-importer/server/import/whom";
import { readWords, wordsIn } from "korvessa-importer/server/import/words";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { othersTurn } from "korvessa-platform/turns";
import { difference } from "korvessa-vendor/lodash";

/** So many notes are compared at a stretch. */
const AT_ONCE = 100;

/** More than these are no longer a few changes, once they are also the larger part. */
const MANY = 20;

const PEOPLE = "people.";

/** So few ids may get another name and another address, or start, in one night. An agenda for a day has eight sessions. */
const FEW = 2;

/** What stands for the records themselves among the columns. */
const RECORDS = "";

type Tally = { brought: number; going: number };

/** Whom or what a row names in a list; nothing where it has no such column. */
export const namesIn = (row: Row | undefined, list: string): readonly string[] | undefined =>
  row?.people[list.slice(PEOPLE.length)] ??
  row?.labels[list.replace("labels.", "")] ??
  row?.lists[list] ??
  (row?.emptied.includes(list) ? [] : undefined);

/** What stands below each other in one cell once came as a single name. */
const linesOf = (name: string): string[] => name.split(/\s*[\r\n]\s*/);

/** How much of what earlier files have brought for a record its row would take away, by column. */
function* lossesOf(
  { recordId, key, values, lists }: LastImport,
  row: Row | undefined,
  isRemoved: boolean,
  context: ImportContext,
): Iterable<readonly [column: string, brought: number, going: number]> {
  let others: Memory["others"] | undefined;
  /** Whether no other list says the same. */
  const isOnlyHere = (isSame: (other: LastImport) => boolean): boolean =>
    !(others ??= recall({ _id: recordId }, key, context).others).some(isSame);
  for (const [field, [, here]] of Object.entries(values)) {
    const isGoing =
      row?.emptied.includes(field) &&
      isOnlyHere((other) => here !== undefined && other.values[field]?.[1] === here);
    yield [field, 1, isGoing ? 1 : 0];
  }
  yield [RECORDS, 1, isRemoved ? 1 : 0];
  const named = new Set(Object.values(row?.people ?? {}).flat());
  // Somebody may be named in another way than before.
  let found: ReadonlySet<string> | undefined;
  const isNamed = (name: string, id: string): boolean =>
    named.has(name) ||
    (found ??= new Set([...named].flatMap((other) => context.people.find(other)?.id ?? []))).has(id);
  for (const [list, entries] of Object.entries(lists)) {
    const brought = entries.filter(([, , isBrought]) => isBrought);
    const isPeople = list.startsWith(PEOPLE);
    const now = namesIn(row, list);
    const gone = now
      ? brought.filter(
          ([name, id]) =>
            !(isPeople ? isNamed(name, id) : linesOf(name).every((line) => now.includes(line))) &&
            isOnlyHere((other) => other.lists[list]?.some(([, same]) => same === id) ?? false),
        )
      : [];
    // All roles together, and each by itself.
    if (isPeople) yield [PEOPLE, brought.length, gone.length];
    // A recording that takes a stream's place is no loss.
    const replacing = FILE_LISTS.some((files) => files === list)
      ? difference(
          now,
          brought.map(([name]) => name),
        ).length
      : 0;
    yield [list, brought.length, Math.max(0, gone.length - replacing)];
  }
}

const WHERE: Readonly<Record<Kind, string>> = {
  people: "the event",
  sessions: "their sessions",
  "private meetings": "their meetings",
  organizations: "their booths",
};

function describeLoss(
  column: string,
  { brought, going }: Tally,
  { community, collectionName, kind }: ImportContext,
): string {
  const named = findTargets(community._id, collectionName).find(({ field }) => field === column)?.name;
  const losses: Readonly<Record<string, string>> = {
    [RECORDS]: `take out ${going} of ${brought} ${kind}`,
    [PEOPLE]: `take ${going} of ${brought} people off ${WHERE[kind]}`,
  };
  const loss =
    losses[column] ??
    (column.startsWith(PEOPLE)
      ? `take ${going} of ${brought} people off "${named}"`
      : `empty ${going} of ${brought} values of "${named ?? column}"`);
  return `It would ${loss}, as a list does that is not complete. If it is right, import it with --accept-losses.`;
}

/** Whether a list would have another name and another address, or start, by an id. */
function isRenamed(row: Row, { key, words, values }: LastImport, { kind }: ImportContext): boolean {
  const [now, last] = [readWords(wordsIn(row, kind)), readWords(words)];
  const isOther = (one: string | undefined, other: string | undefined): boolean =>
    one !== undefined && other !== undefined && one !== other;
  const start = digestValues(row)["startsAt"];
  const isElsewhere =
    kind === "people" ? isOther(now.address, last.address) : isOther(start, values["startsAt"]?.[0]);
  return idIn(key) !== undefined && isOther(now.name, last.name) && isElsewhere;
}

const RENAMED = `Most of its ids were those of others in the last file of this name. If this is another list, import it with --list new. If the ids are right, import it with --accept-losses.`;

/**
 * Compares what a list has said until now with what it says. Throws where most of what earlier files have brought would go,
 * unless somebody accepts that: outside systems answer with empty lists when something is wrong there, files are cut in half,
 * and two lists that each count from 1 can have the same name. Answers the notes for which there is no row any more.
 */
export async function compareWithLast(
  context: ImportContext,
  acceptsLosses: boolean,
): Promise<readonly string[]> {
  const tallies = new Map<string, Tally>();
  const missing: string[] = [];
  const { sheet } = context;
  let known = 0;
  let renamed = 0;
  for (const [index, note] of statementsOf(context).entries()) {
    if (index % AT_ONCE === 0) await othersTurn();
    if (note.isOff) continue;
    const row = sheet.find(note.key)?.row;
    const isGoing = sheet.callsOff(note.key) || (row !== undefined && isCalledOffAbove(row, context));
    if (row) known++;
    else if (sheet.isWhole && !isGoing && !note.isMissing && !hasLeft(note)) missing.push(note._id);
    if (acceptsLosses) continue;
    const compared = [...lossesOf(note, row, isGoing, context)];
    const isOther = row !== undefined && isRenamed(row, note, context);
    const isLosing = isOther || compared.some(([, , going]) => going > 0);
    // Rows may be numbered anew: then another one says what has become of it.
    const moved = isLosing ? findNewRow(note, context) : undefined;
    if (isOther && !moved) renamed++;
    for (const [column, brought, going] of moved ? lossesOf(note, moved.row, false, context) : compared) {
      const tally = tallies.get(column) ?? { brought: 0, going: 0 };
      tallies.set(column, { brought: tally.brought + brought, going: tally.going + going });
    }
  }
  if (renamed > FEW && renamed > known / 2) throw new ImporterError("Other List", RENAMED);
  for (const [column, tally] of tallies)
    if (tally.going > MANY && tally.going > tally.brought / 2)
      throw new ImporterError("Too Much Would Go", describeLoss(column, tally, context));
  return missing;
}
