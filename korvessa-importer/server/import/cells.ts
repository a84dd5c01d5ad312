import { cellOf, isEmpty } from "korvessa-importer/server/import/row";
import type { Fields } from "korvessa-platform/ejson";
import { toString } from "korvessa-vendor/lodash";

/** What a record has in a column, as it stands there. */
export function textIn(record: Readonly<Fields>, column: string): string {
  const value = cellOf(record, column);
  return isEmpty(value) ? "" : toString(value).trim();
}

/** Whether a list has a column: one that it does not have says nothing. */
export const hasColumn = (records: readonly Readonly<Fields>[], column: string): boolean =>
  records.some((record) => cellOf(record, column) !== undefined);

/** A day and its time may stand in two columns. */
const DATES = ["startsAt", "endsAt"];

/** Reads what a record says of one field, as it stands there. Of two columns the later one counts, as in the row. */
export function cellReader(mappings: Readonly<Fields>, field: string): (record: Readonly<Fields>) => string {
  const columns = Object.keys(mappings).filter((column) => [mappings[column]].flat().includes(field));
  return (record) => {
    const cells = columns.map((column) => textIn(record, column)).filter(Boolean);
    const text = (DATES.includes(field) ? cells : cells.slice(-1)).join(" ");
    return field === "email" ? text.toLowerCase() : text;
  };
}
