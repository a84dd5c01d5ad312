import type { Imported } from "korvessa-importer/server/import/context";
import type { Fate } from "korvessa-importer/server/import/criteria";
import { cellOf } from "korvessa-importer/server/import/row";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { groupBy, mapValues, omit, toString } from "korvessa-vendor/lodash";

/** What a file takes out as a whole: a row that keeps something counts before and after one that takes it out. */
export type Removals = Readonly<{
  /** By the outside system's ids. */
  ids: ReadonlySet<string>;
  /** What is cancelled and comes anew has another id since: those before, by its address or its name. */
  formerIds: ReadonlyMap<string, readonly string[]>;
}>;

/** By an id, or by one of an earlier contract or session of the same name that the file takes out. */
export const findAnew = <Found>(
  id: string,
  name: string,
  { formerIds }: Removals,
  find: (id: string) => Found | undefined,
): Found | undefined => {
  for (const each of [id, ...(formerIds.get(name) ?? [])]) {
    const found = find(each);
    if (found) return found;
  }
  return undefined;
};

export const NO_REMOVALS: Removals = { ids: new Set(), formerIds: new Map() };

export const OUTSIDE_ID: Readonly<Record<Imported, string>> = {
  [COLLECTIONS_NAMES.PEOPLE_PROFILES]: "membership.externalId",
  [COLLECTIONS_NAMES.MEETINGS]: "externalId",
  [COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES]: "membership.externalId",
};

const IDS: ReadonlySet<string> = new Set(Object.values(OUTSIDE_ID));

/** Outside systems may write their ids in another case one day. It counts only where the record is known by something else. */
export const isSameId = (id = "", other = ""): boolean => id.toLowerCase() === other.toLowerCase();

/** Reads what a record says of one field, as it stands there. */
export function cellReader(mappings: Readonly<Fields>, field: string): (record: Readonly<Fields>) => string {
  const columns = Object.keys(mappings).filter((column) => [mappings[column]].flat().includes(field));
  return (record) => {
    const cells = columns.map((column) => toString(cellOf(record, column)).trim()).filter(Boolean);
    // A day and its time may stand in two columns. Of two ids the later one counts, as in the row.
    const text = (IDS.has(field) ? cells.slice(-1) : cells).join(" ");
    return field === "email" ? text.toLowerCase() : text;
  };
}

export function findRemovals(
  records: readonly Readonly<Fields>[],
  fateOf: (record: Readonly<Fields>) => Fate,
  idOf: (record: Readonly<Fields>) => string,
  nameOf: (record: Readonly<Fields>) => string,
): Removals {
  const going = records.filter((record) => fateOf(record) === "remove");
  if (going.length === 0) return NO_REMOVALS;
  const kept = new Set(records.filter((record) => fateOf(record) === "import").map(idOf));
  const gone = going.filter((record) => idOf(record) !== "" && !kept.has(idOf(record)));
  const byName = groupBy(gone, nameOf);
  return {
    ids: new Set(gone.map(idOf)),
    // What has no name there is nobody's former self.
    formerIds: new Map(Object.entries(mapValues(omit(byName, ""), (same) => same.map(idOf)))),
  };
}
