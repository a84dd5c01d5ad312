import { cellReader, hasColumn, textIn } from "korvessa-importer/server/import/cells";
import type { Fields } from "korvessa-platform/ejson";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { omit, partition, uniqBy } from "korvessa-vendor/lodash";

const PEOPLE = "people.";
const SEAT = `${PEOPLE}${ROLES_KEYS.ATTENDEE}`;

const SINGLE = /^[^,;]+$/;

type Parted = Readonly<{
  /** The rows that take out what they are about. */
  removed: readonly Fields[];
  /** One row for each session of which all bookings were called off, and the columns in which it names no guest any more. */
  emptied: readonly Readonly<{ record: Fields; seats: readonly string[] }>[];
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
): Parted {
  const fieldsOf = (column: string): readonly string[] => [mappings[column]].flat().map(String);
  const ofPeople = Object.keys(mappings).filter(
    (column) => fieldsOf(column).some((field) => field.startsWith(PEOPLE)) && hasColumn(calledOff, column),
  );
  const ofGuests = ofPeople.filter((column) => fieldsOf(column).includes(SEAT));
  const readId = cellReader(mappings, "externalId");
  const readName = cellReader(mappings, "name");
  const readStart = cellReader(mappings, "startsAt");
  const sessionOf = (record: Fields): string => readId(record) || `${readName(record)} ${readStart(record)}`;
  const [bookings, removed] = partition(calledOff, (record) =>
    readName(record)
      ? ofGuests.some((column) => SINGLE.test(textIn(record, column)))
      : ofPeople.some((column) => textIn(record, column) !== ""),
  );
  const others = new Set([...valid, ...removed].map(sessionOf));
  const last = uniqBy(bookings, sessionOf).filter((record) => !others.has(sessionOf(record)));
  // Of the speakers of a session a booking that is called off says nothing.
  const seats = ofGuests.length > 0 ? ofGuests : ofPeople;
  const nobody = Object.fromEntries(seats.map((column) => [column, ""]));
  return {
    removed,
    emptied: last.map((record) => ({ record: { ...omit(record, ofPeople), ...nobody }, seats })),
  };
}

/** A list that names one person in each row may be an agenda all the same. */
export const noteStaying = (seats: readonly string[]): string =>
  `Cancelled for those whom the row names, and the session stays. If the rows of this list are sessions and no bookings, import it with ${seats.map((column) => `--map "${column}="`).join(" ")}`;
