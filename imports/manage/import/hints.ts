import { forgottenColumns } from "imports/manage/import/preview";
import { idKey, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import type Community from "korvessa-collections/models/communities/community";
import type { Imported, Kind } from "korvessa-importer/server/import/context";
import { OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import { type Meant, PeopleFinder } from "korvessa-importer/server/import/people-finder";
import { idColumnsIn } from "korvessa-importer/server/import/mappings";
import { listNameOf } from "korvessa-importer/server/import/sources";
import { cellReader } from "korvessa-importer/server/import/cells";
import { cellOf, rowReader } from "korvessa-importer/server/import/row";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  countBy,
  difference,
  groupBy,
  mapValues,
  partition,
  pickBy,
  toString,
  uniq,
  uniqBy,
} from "korvessa-vendor/lodash";

/** So many are named: a wrong column can hold thousands. */
const SHOWN = 10;

/**
 * What whoever imports should know besides the rows. It is said once of each of its items, and not again of the next file of the
 * list.
 */
export type Hint = Readonly<{ items: readonly string[]; tell: (items: readonly string[]) => string }>;

export const hint = (text: string): Hint => ({ items: [text], tell: () => text });

/** What of hints an earlier file of the list has not told yet. */
export function tellNews(hints: readonly Hint[], told: readonly string[]): readonly string[] {
  const known = new Set(told);
  return hints.flatMap(({ items, tell }) => {
    const news = items.filter((item) => !known.has(item));
    return news.length > 0 ? tell(news) : [];
  });
}

const shorten = (items: readonly string[]): string =>
  items.length > SHOWN
    ? `${items.slice(0, SHOWN).join(", ")} and ${items.length - SHOWN} more`
    : items.join(", ");

type Records = readonly Readonly<Fields>[];

/** What nobody reads, besides the column that says which rows are to go. */
export function hintAtColumns(
  records: Records,
  mappings: Readonly<Fields>,
  criterion?: string,
): readonly Hint[] {
  return [
    {
      items: forgottenColumns(records, mappings).filter((column) => column !== criterion),
      tell: (columns) => `Columns that fill nothing: ${columns.join(", ")}. --preview shows what they could.`,
    },
  ];
}

/**
 * "Registration ID", "session_id", "Session code": whether they are the ids of the rows, only their organiser knows. Those of
 * orders and bookings are not, though at the beginning each can be that of one person, or session.
 */
const mayHoldIds = (column: string): boolean =>
  /([\s_-][Ii]|[a-z]I)[Dd]$|^[Ss]ession[\s_-]?[Cc]ode$/.test(column) && !/order|booking/i.test(column);

/** By these one is told from another. Who has registered twice has two ids; a session with two bookings has one. */
const ONES: Readonly<Record<Imported, Readonly<{ one: string; fields: readonly string[] }>>> = {
  [COLLECTIONS_NAMES.PEOPLE_PROFILES]: { one: "person", fields: ["email", "firstName", "lastName"] },
  [COLLECTIONS_NAMES.MEETINGS]: { one: "session", fields: ["name", "startsAt"] },
  [COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES]: { one: "organisation", fields: ["name"] },
};

/** Not the ids of orders, which several people share, nor those of bookings: each would bring its session once more. */
function hasOwnIds(
  column: string,
  records: Records,
  mappings: Readonly<Fields>,
  collectionName: Imported,
): boolean {
  const readers = ONES[collectionName].fields.map((field) => cellReader(mappings, field));
  const pairs = uniqBy(
    records
      .map((record) => [toString(cellOf(record, column)), readers.map((read) => read(record)).join("\n")])
      .filter(([id]) => id !== ""),
    String,
  );
  const count = (index: number): number => new Set(pairs.map((pair) => pair[index])).size;
  return (
    count(0) === pairs.length && (collectionName !== COLLECTIONS_NAMES.MEETINGS || count(1) === pairs.length)
  );
}

/**
 * By its name and its start a session is another one as soon as either changes, and without ids no other list can name people
 * by them.
 */
export function hintAtIds(
  records: Records,
  mappings: Readonly<Fields>,
  { collectionName }: Readonly<{ collectionName: Imported }>,
): readonly Hint[] {
  if (idColumnsIn(mappings, collectionName).length > 0) return [];
  const likely = forgottenColumns(records, mappings).find(
    (column) => mayHoldIds(column) && hasOwnIds(column, records, mappings, collectionName),
  );
  return [
    ...(collectionName === COLLECTIONS_NAMES.MEETINGS
      ? [
          hint(
            "No column has ids: what gets another title or time comes in a second time, and the old one stays with its audience.",
          ),
        ]
      : []),
    ...(likely === undefined
      ? []
      : [
          hint(
            `If "${likely}" has an id of its own for each ${ONES[collectionName].one}, import this file with --map "${likely}=Id" now, and each later one too.`,
          ),
        ]),
  ];
}

/** Of a cell that is merged beside several sessions, a file has the text in the first row alone. */
export function hintAtRooms(records: Records, mappings: Readonly<Fields>): readonly Hint[] {
  const nameOf = cellReader(mappings, "name");
  const startOf = cellReader(mappings, "startsAt");
  const roomOf = cellReader(mappings, "location");
  // Some lists have a row for each speaker of a session.
  const sessions = Object.values(groupBy(records, (record) => `${nameOf(record)}\n${startOf(record)}`));
  const [placed, others] = partition(sessions, (rows) => rows.some((row) => roomOf(row) !== ""));
  return [
    {
      items: placed.length > 0 ? uniq(others.flatMap((rows) => rows.slice(0, 1).map(nameOf))) : [],
      tell: (names) =>
        `Without a room, though other sessions have one: ${shorten(names)}. A merged cell gives its room to the first session alone.`,
    },
  ];
}

/** Names of people, and of sessions and organisations, which may end with a question. */
const LOST_IN: Readonly<Record<string, RegExp>> = {
  firstName: /\?/,
  lastName: /\?/,
  companyName: /\?\p{L}|^[?\s]+$/u,
  name: /\?\p{L}|^[?\s]+$/u,
};

/** Where a file has no place for a letter, spreadsheets write a question mark, and say nothing. */
export function hintAtLetters(records: Records, mappings: Readonly<Fields>): readonly Hint[] {
  const readers = mapValues(LOST_IN, (_, field) => cellReader(mappings, field));
  const found = records.flatMap((record) =>
    Object.entries(LOST_IN).flatMap(([field, lost]) => {
      const cell = readers[field]?.(record) ?? "";
      return lost.test(cell) ? cell : [];
    }),
  );
  return [
    {
      items: uniq(found),
      tell: (names) =>
        `Letters are lost, with a question mark in their place: ${shorten(names)}. Save the sheet as “CSV UTF-8”, and import that.`,
    },
  ];
}

/** Browsers fetch pictures from where they are: the name of a file leads them nowhere. */
export function hintAtPictures(records: Records, mappings: Readonly<Fields>): readonly Hint[] {
  const columns = Object.keys(mappings).filter((column) => [mappings[column]].flat().includes("photo"));
  const file = records
    .flatMap((record) => columns.map((column) => toString(cellOf(record, column))))
    .find((address) => address !== "" && !/^(https?:\/)?\//i.test(address));
  return file === undefined
    ? []
    : [hint(`Pictures are shown only where they have a whole address, as in https://…, unlike "${file}".`)];
}

/** As lists say in several languages that somebody does not come. */
const CALLED_OFF =
  /^(cancell?ed|declined|withdrawn|refunded|not attending|storniert|abgesagt|abgemeldet|annulée?|annullat[oa]|cancelad[oa]|geannuleerd|avbokad|avbestilt|aflyst|afmeldt)$/i;

/** The filter of a spreadsheet only hides rows: the file has them all. */
export function hintAtCalledOff(records: Records): readonly Hint[] {
  const said = records.flatMap((record) =>
    Object.entries(record).flatMap(([column, cell]) =>
      typeof cell === "string" && CALLED_OFF.test(cell) ? `${column}=${cell.toLowerCase()}` : [],
    ),
  );
  return Object.entries(countBy(said)).map(([criterion, count]) => ({
    // Of a list that comes each night their number grows, which is no news.
    items: [criterion],
    tell: () =>
      `${count === 1 ? "1 row says" : `${count} rows say`} “${criterion.replace(/^.*=/, "")}” and came in all the same. If that calls them off, import the file again with --remove "${criterion}".`,
  }));
}

const isOfPeople = (field: unknown): boolean => typeof field === "string" && field.startsWith("people.");

/** Stands beside an address: "Ada Berg, ada@example.org". */
const isName = (text: string): boolean => text.includes(" ") && !text.includes("@");

/**
 * Sessions and booths come without those of their people who are not in the event, or whose id is that of two. Who has another
 * id or address since goes on being meant where they were named before.
 */
export function hintAtStrangers(
  records: Records,
  allMappings: Readonly<Fields>,
  community: Community,
  { collectionName, kind, source }: Readonly<{ collectionName: Imported; kind: Kind; source: string }>,
): readonly Hint[] {
  const mappings = pickBy(
    mapValues(allMappings, (fields) => [fields].flat().filter(isOfPeople)),
    (fields) => fields.length > 0,
  );
  if (Object.keys(mappings).length === 0) return [];
  const read = rowReader({ communityId: community._id, collectionName, mappings });
  const people = new PeopleFinder(community, source);
  const idOf = cellReader(allMappings, OUTSIDE_ID[collectionName]);
  const ambiguous = new Set<string>();
  const strangers = uniq(
    records.flatMap((record) => {
      const lists = Object.values(read(record).people);
      const left = lists.flatMap((names) => {
        const unknown = names.filter((name) => people.find(name) === undefined);
        const missing = unknown.filter((name) => people.findAll(name).length === 0);
        for (const name of difference(unknown, missing)) ambiguous.add(name);
        return names.some((name) => name.includes("@")) ? missing.filter((name) => !isName(name)) : missing;
      });
      if (left.length === 0) return [];
      const known = lastImports.find({ communityId: community._id, kind, key: idKey(idOf(record)) }).fetch();
      const entries = known.flatMap((note) => Object.values(note.lists).flat());
      const meant = new Set(entries.flatMap(([name, id]) => (people.get(id) ? name : [])));
      return left.filter((name) => !meant.has(name));
    }),
  );
  return [
    {
      items: strangers,
      tell: (names) => `Left out, since nobody in the event has these ids or addresses: ${shorten(names)}.`,
    },
    ...[...ambiguous].map((name) => hint(describeMeanings(name, people.findAll(name)))),
  ];
}

/** "1" is Ada in one list, and Gro in another one. */
function describeMeanings(name: string, all: readonly Meant[]): string {
  const meanings = all.map(({ profile, note }) => {
    const called = [profile.firstName, profile.lastName].filter(Boolean).join(" ");
    return note ? `${called} in “${listNameOf(note)}”` : called;
  });
  return `“${name}” is ${meanings.join(" and ")}: name them by address.`;
}
