import type { Imported } from "korvessa-importer/server/import/context";
import { matchColumns, type Target } from "korvessa-importer/server/import/fields";
import type { Fields } from "korvessa-platform/ejson";
import { pickBy } from "korvessa-vendor/lodash";

type Records = readonly Readonly<Fields>[];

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
  { targets, collectionName }: Readonly<{ targets: readonly Target[]; collectionName: Imported }>,
): Fields {
  const named = matchColumns(columnsOf(records), targets, collectionName);
  // Where two columns fill one field, the later one counts.
  return { ...pickBy(named, (_, column) => !Object.hasOwn(mappings, column)), ...mappings };
}
