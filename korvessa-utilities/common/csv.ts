/** A table program takes a text that begins like this for a formula, and carries it out. */
const FORMULA = /^[=+\-@\t\r]/;

function toText(value: unknown): string {
  if (value instanceof Date) return value.toISOString();
  if (typeof value === "string") return FORMULA.test(value) ? `'${value}` : value;
  return typeof value === "number" || typeof value === "boolean" ? String(value) : "";
}

/** A cell's text without the mark by which `toCell` keeps table programs from taking it for a formula. */
export const fromCell = (text: string): string =>
  text.startsWith("'") && FORMULA.test(text.slice(1)) ? text.slice(1) : text;

export function toCell(value: unknown): string {
  const text = toText(value);
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

/** A line of a table that any table program reads. */
export const toCsvLine = (values: readonly unknown[]): string => `${values.map(toCell).join(",")}\r\n`;

/** A mark at the beginning of the file, by which table programs know the encoding. */
export const CSV_MARK = "\uFEFF";
