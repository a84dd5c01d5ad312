/*
 * Lays out as plain text what an import would do with its columns. describePreview joins three
 * parts: each column with the fields it fills, the first records with shortened values, and the
 * targets on offer with hints on what they take. forgottenColumns works apart from it on the same
 * kind of records and mappings, and returns column names instead of text.
 */
import type { Target } from "korvessa-importer/server/import/fields";
import { FULL_NAME } from "korvessa-importer/server/import/full-name";
import { LIVE_MODES } from "korvessa-importer/server/import/live";
import { columnsOf } from "korvessa-importer/server/import/mappings";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pickBy } from "korvessa-vendor/lodash";

const SHOWN_RECORDS = 3;
const LONGEST = 60;

const HOW: Readonly<Record<Target["kind"], string>> = {
  field: "",
  markup: "text or HTML",
  flag: "yes or no",
  right: "yes or no, only by --map",
  private: "read by members, only by --map",
  mode: `${LIVE_MODES}; without it a live session is a webinar`,
  word: "a word",
  date: "a date",
  list: "several, with commas between them",
  labels: "labels by their names, with commas or semicolons between them",
  people: "people by their ids or e-mail addresses, with commas between them",
};

/** What a field's name may promise, and does not do. */
const LIMITS: Readonly<Record<string, string>> = {
  isRestricted: "; nobody joins by themselves, but all members see the films",
  ceuCredit: "for those who are checked in at the door, not for who watches at home",
};

/** The columns that hold something and fill nothing, though nobody has said so. */
export const forgottenColumns = (
  records: readonly Readonly<Fields>[],
  mappings: Readonly<Fields>,
): string[] =>
  columnsOf(
    records.map((record) => pickBy(record, (value) => typeof value === "string" && value !== "")),
  ).filter((column) => mappings[column] === undefined);

const shorten = (value: unknown): string => {
  // Values other than strings appear as JSON; undefined has none and becomes an empty cell. Line
  // breaks then turn into spaces, since one would tear a row of the table apart.
  const text = typeof value === "string" ? value : (JSON.stringify(value) ?? "");
  const line = text.replace(/\s+/g, " ");
  return line.length > LONGEST ? `${line.slice(0, LONGEST)}…` : line;
};

function inColumns(rows: readonly (readonly string[])[]): string {
  // The first row decides how many columns are measured, and without rows the result is an empty
  // string. Over the cells "Mail" and "First" the width is 5, so "Mail" gets one space of padding
  // before the two that part the columns.
  const widths = rows[0]?.map((_, column) => Math.max(...rows.map((row) => row[column]?.length ?? 0))) ?? [];
  return rows
    .map((row) => `  ${row.map((cell, column) => cell.padEnd(widths[column] ?? 0)).join("  ")}`.trimEnd())
    .join("\n");
}

/** The label sets from which members choose on their first page, and later: tickets are none of these. */
function findChosen(targets: readonly Target[]): ReadonlySet<string | undefined> {
  // Targets of other kinds add no key, so the returned set can be asked about any target's key.
  const labelSetId = { $in: targets.flatMap(({ kind, key }) => (kind === "labels" ? key : [])) };
  const own = { collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES, isEditable: true, labelSetId };
  return new Set(
    getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
      .find(own)
      .map((each) => each.labelSetId),
  );
}

type Preview = Readonly<{
  records: readonly Readonly<Fields>[];
  targets: readonly Target[];
  mappings: Readonly<Fields>;
}>;

/** What the columns would fill, what they hold, and what else can be filled. */
export function describePreview({ records, targets, mappings }: Preview): string {
  // Nobody knows a label set by its id.
  const labels = new Map(
    targets.flatMap(({ field, name, kind }) => (kind === "labels" ? [[field, name]] : [])),
  );
  const columns = columnsOf(records).map((column) => {
    // A mapping may be absent, one field or a list, and all become a list here: "email" gives "→
    // email", an absent one "is left out". A null mapping is left out too, but forgottenColumns
    // does not report it, as it looks for undefined alone.
    const fields = [mappings[column]]
      .flat()
      .filter(Boolean)
      .map((field) => labels.get(String(field)) ?? field);
    return [column, fields.length > 0 ? `→ ${fields.join(", ")}` : "is left out"];
  });
  // Each record is a table of its own, so a long column name widens only the record that has it.
  const shown = records
    .slice(0, SHOWN_RECORDS)
    .map((record) => inColumns(Object.entries(record).map(([column, value]) => [column, shorten(value)])));
  const chosen = findChosen(targets);
  const offered = targets.map(({ field, name, kind, key }) => [
    field,
    name,
    FULL_NAME.includes(field)
      ? 'or "Full name" for both'
      : `${HOW[kind]}${LIMITS[field] ?? ""}${chosen.has(key) ? "; members choose their own too" : ""}`,
  ]);
  return [
    `Columns:\n${inColumns(columns)}`,
    `The first of ${records.length} records:\n${shown.join("\n\n")}`,
    `What columns can fill, and by which name they do so without a mapping:\n${inColumns(offered)}`,
  ].join("\n\n");
}
