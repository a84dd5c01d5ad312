import moment, { type Moment } from "korvessa-utilities/common/dates";

const FORMATS = [
  moment.ISO_8601,
  "YYYY-MM-DD HH:mm:ss",
  "MM/DD/YYYY HH:mm:ss",
  "MM/DD/YYYY hh:mm:ss A",
  "MM/DD/YYYY hh:mm A",
];

/** A date in another form. What is no date stays as it came, so that the import can say so. */
export function rewriteDate(value: string, format: string, timeZone?: string): string;
export function rewriteDate(value: unknown, format: string, timeZone?: string): unknown;
export function rewriteDate(value: unknown, format: string, timeZone?: string): unknown {
  if (typeof value !== "string" || value === "") return value ?? null;
  const date: Moment = timeZone ? moment.tz(value, FORMATS, timeZone) : moment.parseZone(value, FORMATS);
  return date.isValid() ? date.format(format) : value;
}
