import type { Imported } from "korvessa-importer/server/import/context";
import { OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import { cellReader } from "korvessa-importer/server/import/cells";
import { cellOf } from "korvessa-importer/server/import/row";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** By these together a record is found again where a row has no id. */
const NAMES: Readonly<Record<Imported, readonly string[]>> = {
  [PEOPLE_PROFILES]: ["email", "firstName", "lastName"],
  [MEETINGS]: ["name", "startsAt"],
  [ORGANIZATIONS_PROFILES]: ["name"],
};

/** Several people can have one order. */
const ADVICE = ". Where several share an id, map another column to it, or none";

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
  const readId = cellReader(mappings, OUTSIDE_ID[collectionName]);
  const others = NAMES[collectionName].map((field) => cellReader(mappings, field));
  const earlier = new Map<string, string>();
  const repeated = new Map<Readonly<Fields>, ImporterError>();
  for (const record of records) {
    const outsideId = readId(record);
    const names = others.map((read) => read(record)).filter(Boolean);
    const identity = outsideId ? `the id ${outsideId}` : names.map((name) => `"${name}"`).join(", ");
    if (!identity) continue;
    const told = JSON.stringify(columns.map((column) => cellOf(record, column)));
    const before = earlier.get(identity);
    if (before === undefined) earlier.set(identity, told);
    else if (before !== told)
      repeated.set(
        record,
        new ImporterError(
          "Repeated Row",
          `An earlier row has ${identity} already, and says something else${outsideId ? ADVICE : ""}`,
        ),
      );
  }
  return repeated;
}
