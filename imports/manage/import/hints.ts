import { forgottenColumns } from "imports/manage/import/preview";
import { lastImports } from "korvessa-collections/collections/data-import/last-imports";
import type Community from "korvessa-collections/models/communities/community";
import type { Imported, Kind } from "korvessa-importer/server/import/context";
import { OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import { PeopleFinder } from "korvessa-importer/server/import/people-finder";
import { cellReader } from "korvessa-importer/server/import/cells";
import { cellOf, rowReader } from "korvessa-importer/server/import/row";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { mapValues, pickBy, toString, uniq, without } from "korvessa-vendor/lodash";

/** So many are named: a wrong column can hold thousands. */
const SHOWN = 10;

type Records = readonly Readonly<Fields>[];

/** What nobody reads, besides the column that says which rows are to go. */
export function hintAtColumns(
  records: Records,
  mappings: Readonly<Fields>,
  criterion?: string,
): readonly string[] {
  const forgotten = without(forgottenColumns(records, mappings), criterion);
  return forgotten.length > 0
    ? [`Columns that fill nothing: ${forgotten.join(", ")}. --preview shows what they could.`]
    : [];
}

/** By its name and its start a session is another one as soon as either changes. */
export const hintAtIds = (
  mappings: Readonly<Fields>,
  { collectionName }: Readonly<{ collectionName: Imported }>,
): readonly string[] =>
  collectionName === COLLECTIONS_NAMES.MEETINGS &&
  !Object.values(mappings).some((fields) => [fields].flat().includes("externalId"))
    ? [
        "No column has ids: what gets another title or time comes in a second time, and the old one stays with its audience.",
      ]
    : [];

/** Browsers fetch pictures from where they are: the name of a file leads them nowhere. */
export function hintAtPictures(records: Records, mappings: Readonly<Fields>): readonly string[] {
  const columns = Object.keys(mappings).filter((column) => [mappings[column]].flat().includes("photo"));
  const file = records
    .flatMap((record) => columns.map((column) => toString(cellOf(record, column))))
    .find((address) => address !== "" && !/^(https?:\/)?\//i.test(address));
  return file === undefined
    ? []
    : [`Pictures are shown only where they have a whole address, as in https://…, unlike "${file}".`];
}

const isOfPeople = (field: unknown): boolean => typeof field === "string" && field.startsWith("people.");

/**
 * Sessions and booths come without those of their people who are not in the event. Who has another id or address since
 * goes on being meant where they were named before.
 */
export function hintAtStrangers(
  records: Records,
  allMappings: Readonly<Fields>,
  community: Community,
  { collectionName, kind }: Readonly<{ collectionName: Imported; kind: Kind }>,
): readonly string[] {
  const mappings = pickBy(
    mapValues(allMappings, (fields) => [fields].flat().filter(isOfPeople)),
    (fields) => fields.length > 0,
  );
  if (Object.keys(mappings).length === 0) return [];
  const read = rowReader({ communityId: community._id, collectionName, mappings });
  const people = new PeopleFinder(community);
  const idOf = cellReader(allMappings, OUTSIDE_ID[collectionName]);
  const strangers = uniq(
    records.flatMap((record) => {
      const unknown = Object.values(read(record).people)
        .flat()
        .filter((name) => people.find(name) === undefined);
      if (unknown.length === 0) return [];
      const known = lastImports.find({ communityId: community._id, kind, key: `#${idOf(record)}` }).fetch();
      const entries = known.flatMap(({ lists }) => Object.values(lists).flat());
      const meant = new Set(entries.map(([name]) => name));
      return unknown.filter((name) => !meant.has(name));
    }),
  );
  if (strangers.length === 0) return [];
  const others = strangers.length > SHOWN ? ` and ${strangers.length - SHOWN} more` : "";
  return [
    `Left out, since nobody in the event has these ids or addresses: ${strangers.slice(0, SHOWN).join(", ")}${others}.`,
  ];
}
