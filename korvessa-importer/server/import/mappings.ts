import type { Imported } from "korvessa-importer/server/import/context";
import { matchColumns, OUTSIDE_ID, type Target } from "korvessa-importer/server/import/fields";
import { isFullName } from "korvessa-importer/server/import/full-name";
import type { Fields } from "korvessa-platform/ejson";
import { omit, omitBy, pickBy, sortBy } from "korvessa-vendor/lodash";

type Records = readonly Readonly<Fields>[];
type Aim = Readonly<{ targets: readonly Target[]; collectionName: Imported }>;

/** The columns of all records: outside systems leave out what nobody has answered. */
export function columnsOf(records: Records): string[] {
  const columns = new Set<string>();
  for (const record of records) for (const column of Object.keys(record)) columns.add(column);
  return [...columns];
}

/** The columns that fill the id by which an outside system knows a record. */
export const idColumnsIn = (mappings: Readonly<Fields>, collectionName: Imported): readonly string[] =>
  Object.keys(mappings).filter((column) => [mappings[column]].flat().includes(OUTSIDE_ID[collectionName]));

/** Which column fills what: as the mappings say, else by its name. A column that is said to hold the ids does so alone. */
export function completeMappings(
  records: Records,
  mappings: Readonly<Fields>,
  { targets, collectionName }: Aim,
): Fields {
  const matching = matchColumns(columnsOf(records), targets, collectionName);
  const isSaid = idColumnsIn(mappings, collectionName).length > 0;
  const named = isSaid ? omit(matching, idColumnsIn(matching, collectionName)) : matching;
  // Where two columns fill one field, the later one counts.
  const all = { ...pickBy(named, (_, column) => !Object.hasOwn(mappings, column)), ...mappings };
  // Whose first name and surname have columns of their own, that of the whole name may be anybody's.
  const hasParts = isFullName(Object.values(omitBy(all, isFullName)).flat());
  return hasParts
    ? pickBy(all, (fields, column) => Object.hasOwn(mappings, column) || !isFullName(fields))
    : all;
}

/**
 * The same for the records of a feed, whose columns come in another order each time. Where two of them fill one field, the
 * one that has its name counts.
 */
export function feedMappings(records: Records, mappings: Readonly<Fields>, aim: Aim): Fields {
  const all = completeMappings(records, mappings, aim);
  const found = Object.keys(all).filter((column) => !Object.hasOwn(mappings, column));
  const ordered = sortBy(found.toSorted(), (column) => [all[column]].flat().includes(column));
  const named = Object.fromEntries(ordered.map((column) => [column, all[column]]));
  return { ...omit(named, idColumnsIn(named, aim.collectionName).slice(0, -1)), ...mappings };
}
