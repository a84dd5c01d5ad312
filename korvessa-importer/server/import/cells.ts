import { cellOf } from "korvessa-importer/server/import/row";
import type { Fields } from "korvessa-platform/ejson";
import { toString } from "korvessa-vendor/lodash";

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
