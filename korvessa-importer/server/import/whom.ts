import { findCalled, idKey, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import type { Note } from "korvessa-importer/server/import/known";
import { hasLeft, isInOtherRow, keyOf, noteAt, PARENT } from "korvessa-importer/server/import/last-import";
import { findSessionByOutsideId, nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import type { Call } from "korvessa-importer/server/import/sheet";
import { hasSameName, namesHere, namesIn, readWords, wordsIn } from "korvessa-importer/server/import/words";
import { sortBy, uniqBy } from "korvessa-vendor/lodash";

/*
 * Whom or what a row means. Each list has its own words, and remembers whom it means by them: a row that calls somebody as
 * before means the same one. Only a row with a new id, name or address is asked who it is.
 */

type Found = Readonly<{ _id: string }>;

/** How the records of a kind are found. */
export type Finder<Record extends Found> = Readonly<{
  /** The record with an id of ours, if it is still there. */
  get: (id: string, context: ImportContext) => Record | undefined;
  /** Those with an id of an outside system. */
  withId: (id: string, context: ImportContext) => readonly Record[];
  /** What is called like the row here, where that is one alone: people by their address, sessions and booths by their name. */
  called: (row: Row, context: ImportContext) => Record | undefined;
  /** Whether a row can mean a record that it calls otherwise than before. Throws where nobody can tell. */
  canMean: (row: Row, record: Record, context: ImportContext) => boolean;
  /** Whether it can mean one of which only another list has the same id. */
  canMeanById: (row: Row, record: Record, context: ImportContext) => boolean;
}>;

const startOf = ({ words }: Pick<Note, "words">): string | undefined => readWords(words).start;

/** What a session of a name was that has another start now: those that have one keep their order. */
function findInOrder(start: string, notes: readonly Note[], calls: readonly Call[]): Note | undefined {
  const [before, now] = [notes.map(startOf), calls.map(startOf)];
  const left = notes.filter((note) => !note.isMissing && !now.includes(startOf(note)));
  const moved = calls.filter((call) => !before.includes(startOf(call)));
  const place = moved.findIndex((call) => startOf(call) === start);
  return left.length === moved.length
    ? sortBy(left, ({ key }) => Number(/\d+$/.exec(key)?.[0]))[place]
    : undefined;
}

/**
 * Whom or what a list has called so alone: people by the address, or by the name where there is none or several share it;
 * sessions by the name, or by the start where several share that.
 */
function findAlone(words: readonly string[], { known, sheet }: ImportContext): Note | undefined {
  const { address, name, start } = readWords(words);
  const notes = known.by(address ?? name);
  const calls = sheet.by(address ?? name ?? "");
  if (notes.length <= 1 && calls.length <= 1) return notes[0];
  const further = address ? name : start;
  const [found, ...others] = notes.filter((note) => further && note.words?.includes(further));
  if (found) return others.length === 0 ? found : undefined;
  return start && known.hasNewNumbers && notes.length <= MOST_ALIKE
    ? findInOrder(start, notes, calls)
    : undefined;
}

/**
 * Whom a row means where they have moved to it from another row of the list, as when rows are numbered anew or badges change
 * hands: the list has called nobody else so, and their former id stands beside another name now, or is missing while the row's
 * id was another's.
 */
export function findMoved(called: readonly string[], key: string, context: ImportContext): Note | undefined {
  const { known, sheet } = context;
  const alone = findAlone(called, context);
  const note = known.at(key);
  // A row with the name of before is no other person's: only its address is new.
  if (!alone || alone.key === key || (note && !known.areOthers(called, note))) return undefined;
  const present = sheet.find(alone.key);
  const words = present?.words ?? sheet.wordsOff(alone.key) ?? [];
  const isElsewhere = known.areOthers(words, alone) || (!present && (hasLeft(alone) || note !== undefined));
  return isElsewhere ? alone : undefined;
}

/**
 * Whether the session to which a row belongs was called off: a system marks that one alone, and goes on listing its talks. Of two
 * rows that name each other neither is a part.
 */
export function isCalledOffAbove(row: Row, context: ImportContext, seen: readonly string[] = []): boolean {
  const { sheet, community, kind } = context;
  const name = kind === "sessions" ? nameIn(row, PARENT) : undefined;
  if (!name || seen.includes(name)) return false;
  const key = idKey(name);
  if (sheet.callsOff(key)) return true;
  const above = sheet.find(key)?.row;
  if (above) return isCalledOffAbove(above, context, [...seen, name]);
  const off = { communityId: community._id, kind, key, isOff: true };
  return !findSessionByOutsideId(name, context) && lastImports.findOne(off) !== undefined;
}

/** The row that means whom a note is about, where they have moved to another one. */
export function findNewRow(note: Note, context: ImportContext): Call | undefined {
  const { address = "", name = "", start = "" } = readWords(note.words);
  // Many can share an address or a name.
  const called = [name, address].flatMap((word) => {
    const calls = context.sheet.by(word);
    return calls.length > MOST_ALIKE ? calls.filter(({ words }) => words.includes(start)) : calls;
  });
  return called.find(
    ({ key, words }) => key !== note.key && findMoved(words, key, context)?._id === note._id,
  );
}

/** What a row was about when its list has last had its id. */
export const findNoted = (row: Row, context: ImportContext): Note | undefined =>
  noteAt(keyOf(row, context), context);

/** What other lists, or the event itself, know by the id of a row, where that is one alone. */
function findByOthersId<Record extends Found>(
  row: Row,
  { get, withId }: Finder<Record>,
  context: ImportContext,
): Record | undefined {
  const id = nameIn(row, OUTSIDE_ID[context.collectionName]);
  if (!id) return undefined;
  const noted = findCalled({ key: idKey(id) }, context.community._id, context.kind);
  const elsewhere = noted.filter(({ source }) => source !== context.source);
  const all = [...withId(id, context), ...elsewhere.flatMap(({ recordId }) => get(recordId, context) ?? [])];
  const [found, ...others] = uniqBy(all, "_id");
  return others.length === 0 ? found : undefined;
}

/** Whether a row names a record as it is called here; nothing where one of both has no name. */
export const hasNameOf = (row: Row, record: object): boolean | undefined =>
  hasSameName(namesIn(row), namesHere(record));

/** The record that a row means; nothing when it is somebody or something new. */
export function findMeant<Record extends Found>(
  row: Row,
  finder: Finder<Record>,
  context: ImportContext,
): Record | undefined {
  const { get, called, canMean, canMeanById } = finder;
  const key = keyOf(row, context);
  const words = wordsIn(row, context.kind);
  const last = findNoted(row, context);
  if (last && context.known.isSame(words, last)) {
    const same = get(last.recordId, context);
    if (same) return same;
    // Once that one is gone, it is whoever is back by the same name and address.
    return [called(row, context), findByOthersId(row, finder, context)].find(
      (record) => record && hasNameOf(row, record) !== false,
    );
  }
  const note = context.known.at(key);
  const isOffAndOther = note?.isOff === true && context.known.areOthers(words, note);
  const steps = [
    () => findMoved(words, key, context),
    // Whom the list has called off, it means by the id of then only under their name.
    () => (note && !isOffAndOther && !findNewRow(note, context) ? note : undefined),
  ];
  for (const step of steps) {
    const noted = step();
    const record = noted && get(noted.recordId, context);
    if (record && canMean(row, record, context)) return record;
  }
  const here = called(row, context);
  if (here && canMean(row, here, context)) return here;
  const other = findByOthersId(row, finder, context);
  // Whom this list itself has had by the id was asked above.
  return other && other._id !== note?.recordId && canMeanById(row, other, context) ? other : undefined;
}

/** Of so many that are called alike, as "TBA", none is looked for that might be alone. */
export const MOST_ALIKE = 20;

/** Of what is called like a row, the only one that its list has by no other row. */
export function findFree<Record extends Found>(
  row: Row,
  called: readonly Record[],
  context: ImportContext,
): Record | undefined {
  if (called.length > MOST_ALIKE) return undefined;
  const key = keyOf(row, context);
  const [found, ...others] = called.filter((record) => !isInOtherRow(record, key, context));
  return others.length === 0 ? found : undefined;
}

/** Whether a row can mean a session or a booth by the id that another list has for it: unless the names differ. */
export const isFreeAndAlike = (row: Row, record: Found, context: ImportContext): boolean =>
  hasNameOf(row, record) !== false && !isInOtherRow(record, keyOf(row, context), context);
