import type { Imported } from "korvessa-importer/server/import/context";
import { cellOf } from "korvessa-importer/server/import/row";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { toString } from "korvessa-vendor/lodash";

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** By what a record is found again: its id, and where a row has none, the rest together. */
const IDENTITY: Readonly<Record<Imported, readonly [id: string, ...others: string[]]>> = {
  [PEOPLE_PROFILES]: ["membership.externalId", "email"],
  [MEETINGS]: ["externalId", "name", "startsAt"],
  [ORGANIZATIONS_PROFILES]: ["membership.externalId", "name"],
};

type Records = readonly Readonly<Fields>[];

/**
 * The rows of a file that are about the same record as an earlier one and say something else. One would take the place
 * of the other, and nobody would miss it.
 */
export function findRepeatedRows(
  records: Records,
  mappings: Readonly<Fields>,
  collectionName: Imported,
): ReadonlyMap<Readonly<Fields>, ImporterError> {
  const columns = Object.keys(mappings);
  const cellsFor = (record: Readonly<Fields>, field: string): string => {
    const cells = columns
      .filter((column) => [mappings[column]].flat().includes(field))
      .map((column) => toString(cellOf(record, column)));
    const text = cells.join(" ").trim();
    return field === "email" ? text.toLowerCase() : text;
  };
  const [id, ...others] = IDENTITY[collectionName];
  const earlier = new Map<string, string>();
  const repeated = new Map<Readonly<Fields>, ImporterError>();
  for (const record of records) {
    const outsideId = cellsFor(record, id);
    const names = others.map((field) => cellsFor(record, field)).filter(Boolean);
    const identity = outsideId ? `the id ${outsideId}` : names.map((name) => `"${name}"`).join(", ");
    if (!identity) continue;
    const told = JSON.stringify(columns.map((column) => cellOf(record, column)));
    const before = earlier.get(identity);
    if (before === undefined) earlier.set(identity, told);
    else if (before !== told)
      repeated.set(
        record,
        new ImporterError("Repeated Row", `An earlier row has ${identity} already, and says something else`),
      );
  }
  return repeated;
}
