import { findCalled, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { findTargets } from "korvessa-importer/server/import/fields";
import { FILE_LISTS } from "korvessa-importer/server/import/files";
import { idIn } from "korvessa-importer/server/import/last-import";
import type { Row } from "korvessa-importer/server/import/row";
import type { Call } from "korvessa-importer/server/import/sheet";
import { isOfFile, listNameOf } from "korvessa-importer/server/import/sources";
import { readWords } from "korvessa-importer/server/import/words";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { othersTurn } from "korvessa-platform/turns";
import { attempt, mapKeys, pick } from "korvessa-vendor/lodash";

type Found = Readonly<{ _id: string }>;

/** What another file says of the same, and in which column. */
type Rival = Readonly<{ source: string; column?: string }>;

/** So many rows are looked at in a stretch. */
const AT_ONCE = 50;

/** The lists of people, tags and files that a row fills, as notes call them. */
const listsIn = ({ people, labels, lists }: Row): readonly string[] =>
  Object.entries({
    ...pick(lists, FILE_LISTS),
    ...mapKeys(people, (_, role) => `people.${role}`),
    ...mapKeys(labels, (_, set) => `labels.${set}`),
  }).flatMap(([list, names]) => (names.length > 0 ? list : []));

/** Whether another file calls a session or a booth otherwise by the same id. */
function findOtherName({ key, words }: Call, { community, kind }: ImportContext): Rival | undefined {
  const { name } = readWords(words);
  if (kind === "people" || !name || idIn(key) === undefined) return undefined;
  return findCalled({ key }, community._id, kind).find((note) => {
    const other = readWords(note.words).name;
    return other !== undefined && other !== name && isOfFile(note);
  });
}

/** Whether another file fills the same list of the same record. */
function findOtherNames(
  { row }: Call,
  find: (row: Row, context: ImportContext) => Found | undefined,
  context: ImportContext,
): Rival | undefined {
  const lists = listsIn(row);
  const record = lists.length > 0 ? attempt(find, row, context) : undefined;
  if (!record || record instanceof Error) return undefined;
  for (const { source, lists: known, isOff } of lastImports.find({ recordId: record._id }).fetch()) {
    const column = lists.find((list) => known[list]?.some(([, , isBrought]) => isBrought));
    if (column && !isOff && isOfFile({ source })) return { source, column };
  }
  return undefined;
}

/**
 * Asks whether a new file takes the place of an earlier one of another name, or counts beside it, where both name the speakers,
 * the staff, the tags or the films of the same records, or something else by the same id. Nothing is written before that is answered.
 */
export async function refuseUnnamed(
  find: (row: Row, context: ImportContext) => Found | undefined,
  context: ImportContext,
): Promise<void> {
  const { community, kind, collectionName, sheet, source } = context;
  const list = { communityId: community._id, kind };
  const isNew = lastImports.findOne({ ...list, source }) === undefined;
  if (!isNew || lastImports.findOne(list) === undefined) return;
  for (const [index, call] of [...sheet.calls()].entries()) {
    if (index % AT_ONCE === 0) await othersTurn();
    const rival = findOtherName(call, context) ?? findOtherNames(call, find, context);
    if (!rival) continue;
    const name = listNameOf({ ...list, source: rival.source });
    const column = findTargets(community._id, collectionName).find(
      ({ field }) => field === rival.column,
    )?.name;
    const what = column ? `names “${column}” of the same ${kind}` : `has other ${kind} by the same ids`;
    throw new ImporterError(
      "Which List",
      `The list “${name}” ${what}. If this file takes its place, import it with --list "${name}"; if both count, with --list new.`,
    );
  }
}
