import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Imported } from "korvessa-importer/server/import/context";
import { findTargets } from "korvessa-importer/server/import/fields";
import type { Fields } from "korvessa-platform/ejson";
import moment from "korvessa-utilities/common/dates";
import { get } from "korvessa-vendor/lodash";

/** A row by what it fills. What it leaves empty is absent. */
export type Row = Readonly<{
  fields: Fields;
  /** By the id of their set. */
  labels: Readonly<Record<string, readonly string[]>>;
  /** By their role, as the outside system knows them, or by their e-mail addresses. */
  people: Readonly<Record<string, readonly string[]>>;
}>;

type Reading = Readonly<{
  communityId: string;
  collectionName: Imported;
  /** Which column fills which field, or fields. */
  mappings: Readonly<Fields>;
  dateTimeFormat?: string | undefined;
  timeZone?: string | undefined;
}>;

const isEmpty = (value: unknown): boolean => value === undefined || value === null || value === "";

/** A column by its name, or by its path where the record holds it inside of another one. */
export const cellOf = (record: Readonly<Fields>, column: string): unknown =>
  Object.hasOwn(record, column) ? record[column] : get(record, column);

/** Several values stand in one column with commas between them. One that belongs to a value is written "\,". */
const textsOf = (value: unknown): string[] =>
  (Array.isArray(value) ? value.map(String) : String(value).split(/(?<!\\),/))
    .map((text) => text.replaceAll("\\,", ",").trim())
    .filter(Boolean);

/** Makes rows of records, by the job's mapping. Throws when that names a field that there is not. */
export function rowReader({
  communityId,
  collectionName,
  mappings,
  dateTimeFormat,
  timeZone = "UTC",
}: Reading): (record: Readonly<Fields>) => Row {
  const known = new Map(findTargets(communityId, collectionName).map((target) => [target.field, target]));
  const targets = Object.entries(mappings).flatMap(([column, fields]) =>
    [fields].flat().flatMap((field) => {
      if (typeof field !== "string" || field === "") return [];
      const target = known.get(field);
      if (!target) throw new ImporterError("Invalid Mapping", `There is no field "${field}" to be imported`);
      return { column, ...target };
    }),
  );
  if (targets.length === 0) throw new ImporterError("No Mapping", "No column fills a field");
  const formats = [...(dateTimeFormat ? [dateTimeFormat] : []), moment.ISO_8601];

  function readDate(value: unknown, column: string): Date {
    const date = moment.tz(String(value), formats, timeZone);
    if (!date.isValid())
      throw new ImporterError("Invalid Date", `"${String(value)}" in the column "${column}" is no date`);
    return date.toDate();
  }

  return (record) => {
    const fields: Fields = {};
    const labels: Record<string, string[]> = {};
    const people: Record<string, string[]> = {};
    for (const { column, key, kind } of targets) {
      const value = cellOf(record, column);
      if (isEmpty(value)) continue;
      if (kind === "field") fields[key] = value;
      else if (kind === "date") fields[key] = readDate(value, column);
      else if (kind === "list") fields[key] = textsOf(value);
      else {
        const lists = kind === "labels" ? labels : people;
        lists[key] = [...(lists[key] ?? []), ...textsOf(value)];
      }
    }
    return { fields, labels, people };
  };
}
