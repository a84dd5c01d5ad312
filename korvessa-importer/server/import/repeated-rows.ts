import type { Imported, Kind } from "korvessa-importer/server/import/context";
import { type Kind as FieldKind, OUTSIDE_ID, type Target } from "korvessa-importer/server/import/fields";
import { cellReader } from "korvessa-importer/server/import/cells";
import { cellOf } from "korvessa-importer/server/import/row";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { omit, partition, toString, uniq, uniqBy } from "korvessa-vendor/lodash";

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** By these together a record is found again where a row has no id. */
const NAMES: Readonly<Record<Imported, readonly string[]>> = {
  [PEOPLE_PROFILES]: ["email", "firstName", "lastName"],
  [MEETINGS]: ["name", "startsAt"],
  [ORGANIZATIONS_PROFILES]: ["name"],
};

/** Of these one column can name several. */
const LISTS: readonly FieldKind[] = ["list", "labels", "people"];

/** Several people can have one order. */
const ADVICE = ". Where several share an id, map another column to it, or none";

type Reading = Readonly<{
  mappings: Readonly<Fields>;
  targets: readonly Target[];
  collectionName: Imported;
  kind: Kind;
}>;

type Repeated = Readonly<{
  /** Those that differ only in whom or what they name are one row, which names all of them. */
  rows: readonly Fields[];
  /** Those that are about the same record as an earlier one, and say something else. */
  refused: ReadonlyMap<Fields, ImporterError>;
}>;

const textOf = (record: Fields, column: string): string => toString(cellOf(record, column)).trim();

const isThere = (records: readonly Fields[], column: string): boolean =>
  records.some((record) => cellOf(record, column) !== undefined);

/** One row that names in these columns whom and what all of the rows name there. */
const joined = (rows: readonly Fields[], columns: readonly string[]): Fields => ({
  ...rows[0],
  ...Object.fromEntries(
    columns.map((column) => [
      column,
      uniq(rows.map((row) => textOf(row, column)))
        .filter(Boolean)
        .join(", "),
    ]),
  ),
});

/**
 * Finds the rows of a file that are about the same record. Many tools write one for each speaker of a session, and for each seat
 * in it. Where two say different things, one would take the place of the other, and nobody would miss it.
 */
export function joinRepeatedRows(
  records: readonly Fields[],
  { mappings, targets, collectionName, kind }: Reading,
): Repeated {
  const isList = new Map(targets.map((target) => [target.field, LISTS.includes(target.kind)]));
  // A column that a file does not have says nothing.
  const read = Object.keys(mappings).filter(
    (column) => [mappings[column]].flat().some(Boolean) && isThere(records, column),
  );
  const [lists, columns] = partition(read, (column) =>
    [mappings[column]].flat().every((field) => isList.get(String(field))),
  );
  const readId = cellReader(mappings, OUTSIDE_ID[collectionName]);
  const others = NAMES[collectionName].map((field) => cellReader(mappings, field));
  const earlier = new Map<string, { told: string; rows: Fields[] }>();
  const all: Fields[][] = [];
  const refused = new Map<Fields, ImporterError>();
  for (const record of records) {
    const outsideId = readId(record);
    const names = others.map((readName) => readName(record));
    const identity = outsideId
      ? `the id ${outsideId}`
      : names
          .filter(Boolean)
          .map((name) => `"${name}"`)
          .join(", ");
    // Several private meetings can have one name, and begin at the same time.
    const canJoin = lists.length > 0 && Boolean(outsideId || (names[0] && kind !== "private meetings"));
    const told = JSON.stringify((canJoin ? columns : read).map((column) => textOf(record, column)));
    const before = identity ? earlier.get(identity) : undefined;
    if (canJoin && before?.told === told) {
      before.rows.push(record);
      continue;
    }
    const rows = [record];
    all.push(rows);
    if (before && before.told !== told)
      refused.set(
        record,
        new ImporterError(
          "Repeated Row",
          `An earlier row has ${identity} already, and says something else${outsideId ? ADVICE : ""}`,
        ),
      );
    else if (identity && !before) earlier.set(identity, { told, rows });
  }
  return { rows: all.flatMap((rows) => (rows.length > 1 ? [joined(rows, lists)] : rows)), refused };
}

const PEOPLE = "people.";
const SEAT = `${PEOPLE}${ROLES_KEYS.ATTENDEE}`;

type Seats = Readonly<{
  /** The rows that take out what they are about. */
  removed: readonly Fields[];
  /** One row for each session of which all seats were called off. */
  emptied: ReadonlySet<Fields>;
  /** Those that say whose seats they were. */
  columns: readonly string[];
}>;

/**
 * Parts bookings from sessions among the rows that are called off. One that names a single attendee is about that seat, whatever the
 * others name, and so is one that names people and no title. Whoever has a seat by it leaves, since no `valid` row names them any
 * more.
 */
export function partSeats(
  calledOff: readonly Fields[],
  valid: readonly Fields[],
  mappings: Readonly<Fields>,
): Seats {
  const columns = Object.keys(mappings).filter(
    (column) =>
      [mappings[column]].flat().some((field) => String(field).startsWith(PEOPLE)) &&
      isThere(calledOff, column),
  );
  const ofSeats = columns.filter((column) => [mappings[column]].flat().includes(SEAT));
  const [readId, readName, readStart] = [
    cellReader(mappings, "externalId"),
    cellReader(mappings, "name"),
    cellReader(mappings, "startsAt"),
  ];
  const identityOf = (record: Fields): string =>
    readId(record) || [readName(record), readStart(record)].join(" ");
  const [seats, removed] = partition(calledOff, (record) =>
    readName(record)
      ? ofSeats.some((column) => /^[^,;]+$/.test(textOf(record, column)))
      : columns.some((column) => textOf(record, column) !== ""),
  );
  const known = new Set([...valid, ...removed].map(identityOf));
  // Of the speakers of a session a booking that is called off says nothing.
  const left = ofSeats.length > 0 ? ofSeats : columns;
  const nobody = Object.fromEntries(left.map((column) => [column, ""]));
  const empty = uniqBy(seats, identityOf).filter((record) => !known.has(identityOf(record)));
  const emptied = new Set(empty.map((record) => ({ ...omit(record, columns), ...nobody })));
  return { removed, emptied, columns: left };
}
