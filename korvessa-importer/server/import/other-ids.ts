import type { LastImport } from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { digestValues, recall, saidByAddress, saidOf } from "korvessa-importer/server/import/last-import";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";
import { difference } from "korvessa-vendor/lodash";

/** Whether a row has one of the ids that its list has said of a record. Whose id another row has is meant by that one. */
const isMeant = (
  { ids }: Row,
  { key, names = [] }: Pick<LastImport, "key" | "names">,
  { removals }: ImportContext,
): boolean =>
  !removals.kept.has(key.slice(1)) && ids.some((id) => key === `#${id}` || names.includes(`#${id}`));

/** The ids that a list has said of a record the last time. */
export const idsOf = ({ key, names = [] }: Pick<LastImport, "key" | "names">): readonly string[] =>
  [key, ...names].flatMap((name) => (name.startsWith("#") ? name.slice(1) : []));

const NAMES = ["name", "firstName", "lastName"];

/** Whether a row names nobody else than its list has before. */
export function hasSameName(row: Row, { values }: Pick<LastImport, "values">, isWhole: boolean): boolean {
  const said = digestValues(row);
  const isSame = (name: string): boolean =>
    said[name] === values[name]?.[0] || (!isWhole && said[name] === undefined);
  return NAMES.every(isSame) && (!isWhole || NAMES.some((name) => said[name]));
}

export const isFeed = ({ source }: ImportContext): boolean =>
  getCollection("import-jobs").findOne(source)?.dataSource === IMPORT_JOB_DATA_SOURCES.DATA_FEED;

/**
 * Whether a record that goes by another id here is the one that a row means. Of two columns with ids one may have been empty
 * until now, or says something else since. In a file people of one order can share an id and an address: then the name tells,
 * unless an id has only come or gone. What is no news the row may leave out.
 */
export function hasOtherId(row: Row, record: Readonly<{ _id: string }>, context: ImportContext): boolean {
  const known = recall(record, context);
  const ids = idsOf(known);
  const hasNoOther = difference(ids, row.ids).length === 0 || difference(row.ids, ids).length === 0;
  return isMeant(row, known, context) && (hasNoOther || isFeed(context) || hasSameName(row, known, false));
}

/**
 * The record that a list has meant by another id of a row, or by its address, and by the same name: they may have another
 * address here since.
 */
export const findByOtherId = (row: Row, context: ImportContext): string | undefined =>
  [
    ...saidOf(row, context).filter((known) => isMeant(row, known, context)),
    ...saidByAddress(row, context),
  ].find((known) => hasSameName(row, known, true))?.recordId;
