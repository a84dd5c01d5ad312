import type { Imported } from "korvessa-importer/server/import/context";
import { matchColumns, type Target } from "korvessa-importer/server/import/fields";
import type { Fields } from "korvessa-platform/ejson";
import { pickBy, sortBy } from "korvessa-vendor/lodash";

type Records = readonly Readonly<Fields>[];
type Aim = Readonly<{ targets: readonly Target[]; collectionName: Imported }>;

/** The columns of all records: outside systems leave out what nobody has answered. */
export function columnsOf(records: Records): string[] {
  const columns = new Set<string>();
  for (const record of records) for (const column of Object.keys(record)) columns.add(column);
  return [...columns];
}

/** Which column fills what: as the mappings say, else by its name. */
export function completeMappings(
  records: Records,
  mappings: Readonly<Fields>,
  { targets, collectionName }: Aim,
): Fields {
  const named = matchColumns(columnsOf(records), targets, collectionName);
  // Where two columns fill one field, the later one counts.
  return { ...pickBy(named, (_, column) => !Object.hasOwn(mappings, column)), ...mappings };
}

/**
 * The same for the records of a feed, whose columns come in another order each time. Where two of them fill one field, the
 * one that has its name counts.
 */
export function feedMappings(records: Records, mappings: Readonly<Fields>, aim: Aim): Fields {
  const all = completeMappings(records, mappings, aim);
  const found = Object.keys(all).filter((column) => !Object.hasOwn(mappings, column));
  const ordered = sortBy(found.toSorted(), (column) => [all[column]].flat().includes(column));
  return { ...Object.fromEntries(ordered.map((column) => [column, all[column]])), ...mappings };
}
