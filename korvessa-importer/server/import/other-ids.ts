import type { LastImport } from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { digestValues, recall, saidOf } from "korvessa-importer/server/import/last-import";
import type { Row } from "korvessa-importer/server/import/row";

/** Whether a row has one of the ids that its list has said of a record. Whose id another row has is meant by that one. */
const isMeant = (
  { ids }: Row,
  { key, names = [] }: Pick<LastImport, "key" | "names">,
  { removals }: ImportContext,
): boolean =>
  !removals.kept.has(key.slice(1)) && ids.some((id) => key === `#${id}` || names.includes(`#${id}`));

/**
 * Whether a record that goes by another id here is the one that a row means. Of two columns with ids one may have been empty
 * until now, or says something else since.
 */
export const hasOtherId = (row: Row, record: Readonly<{ _id: string }>, context: ImportContext): boolean =>
  isMeant(row, recall(record, context), context);

const NAMES = ["name", "firstName", "lastName"];

/** The record that a list has meant by another id of a row, and by the same name: people of one order can share an id. */
export function findByOtherId(row: Row, context: ImportContext): string | undefined {
  const known = saidOf(row, context);
  if (known.length === 0) return undefined;
  const said = digestValues(row);
  const isSame = (known: LastImport): boolean =>
    NAMES.some((name) => said[name]) &&
    NAMES.every((name) => said[name] === known.values[name]?.[0]) &&
    isMeant(row, known, context);
  return known.find(isSame)?.recordId;
}
