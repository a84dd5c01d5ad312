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
  return /[",;\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

type LineWriter = (values: readonly unknown[]) => string;

/** Who reads semicolons between cells also reads a comma before decimals: "4.5" would be a day in May. */
const lineWriter =
  (mark: "," | ";"): LineWriter =>
  (values) => {
    const cells = values.map((value) =>
      mark === ";" && typeof value === "number" ? toCell(value).replace(".", ",") : toCell(value),
    );
    return `${cells.join(mark)}\r\n`;
  };

/** A line of a table that any table program reads when it is asked to. */
export const toCsvLine = lineWriter(",");

/**
 * Writes lines that a table program opens at a double click, by the languages of its reader's browser: between cells it looks
 * for a semicolon where a comma begins the decimals, and in Switzerland.
 */
export function csvLineFor(languages = ""): LineWriter {
  const [language = "en"] = /^[a-z]{2,3}(-([a-z]{2}|\d{3}))?\b/i.exec(languages) ?? [];
  const hasComma = new Intl.NumberFormat(language).format(0.5).includes(",");
  return lineWriter(hasComma || /-CH$/i.test(language) ? ";" : ",");
}

/** A mark at the beginning of the file, by which table programs know the encoding. */
export const CSV_MARK = "\uFEFF";
