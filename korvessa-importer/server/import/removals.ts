import type { Fate } from "korvessa-importer/server/import/criteria";
import { cellOf } from "korvessa-importer/server/import/row";
import type { Fields } from "korvessa-platform/ejson";
import { groupBy, mapValues, omit, toString } from "korvessa-vendor/lodash";

/** What a file takes out as a whole: a row that keeps something counts before and after one that takes it out. */
export type Removals = Readonly<{
  /** By the outside system's ids. */
  ids: ReadonlySet<string>;
  /** The ids of what it keeps. */
  kept: ReadonlySet<string>;
  /** What is cancelled and comes anew has another id since: those before, by its address or its name. */
  formerIds: ReadonlyMap<string, readonly string[]>;
  /** Whether rows have several ids: one of them can be shared, and does not tell whom a row keeps. */
  hasSeveralIds?: boolean;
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

export const NO_REMOVALS: Removals = { ids: new Set(), kept: new Set(), formerIds: new Map() };

/** Outside systems may write their ids in another case one day. It counts only where the record is known by something else. */
export const isSameId = (id = "", other = ""): boolean => id.toLowerCase() === other.toLowerCase();

/** A day and its time may stand in two columns. */
const DATES = ["startsAt", "endsAt"];

/** Reads what a record says of one field, as it stands there. Of two columns the later one counts, as in the row. */
export function cellReader(mappings: Readonly<Fields>, field: string): (record: Readonly<Fields>) => string {
  const columns = Object.keys(mappings).filter((column) => [mappings[column]].flat().includes(field));
  return (record) => {
    const cells = columns.map((column) => toString(cellOf(record, column)).trim()).filter(Boolean);
    const text = (DATES.includes(field) ? cells : cells.slice(-1)).join(" ");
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
  const kept = new Set(records.filter((record) => fateOf(record) === "import").map(idOf));
  if (going.length === 0) return { ...NO_REMOVALS, kept };
  const gone = going.filter((record) => idOf(record) !== "" && !kept.has(idOf(record)));
  const byName = groupBy(gone, nameOf);
  return {
    ids: new Set(gone.map(idOf)),
    kept,
    // What has no name there is nobody's former self.
    formerIds: new Map(Object.entries(mapValues(omit(byName, ""), (same) => same.map(idOf)))),
  };
}
