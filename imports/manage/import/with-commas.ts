import { CSV_RULES } from "korvessa-importer/server/adapters/csv/csv-adapter";
import { decodeText } from "korvessa-importer/server/adapters/csv/decode-text";
import { parse } from "korvessa-vendor/csv-parse";

const OTHERS = [";", "\t"];

/** Some programs write a first line for spreadsheets that only says what parts the cells. */
const SEPARATOR_LINE = /^\uFEFF?"?sep=(.)"?\r?\n/i;

/** How files of spreadsheet programs begin: a ZIP archive, or the older format. */
const WORKBOOKS = ["504b0304", "d0cf11e0"];

/** What parts the names in the first line. */
function delimiterOf(text: string): string {
  const [header = ""] = text.split(/[\r\n]/, 1);
  const unquoted = header.replace(/"[^"]*"/g, "");
  const count = (delimiter: string): number => unquoted.split(delimiter).length;
  return OTHERS.find((delimiter) => count(delimiter) > count(",")) ?? ",";
}

const quote = (cell: string): string => `"${cell.replaceAll('"', '""')}"`;

/** Spreadsheets of many countries put semicolons between the cells, or tabs. An import reads commas. */
export async function withCommas(bytes: Buffer): Promise<Buffer> {
  if (WORKBOOKS.includes(bytes.toString("hex", 0, 4)))
    throw new Error("This is a workbook: save its sheet as “CSV UTF-8”.");
  const decoded = decodeText(bytes);
  const [line = "", separator] = SEPARATOR_LINE.exec(decoded) ?? [];
  const text = decoded.slice(line.length);
  const delimiter = separator ?? delimiterOf(text);
  if (delimiter === "," && line === "") return bytes;
  const lines: string[] = [];
  const reader = parse(text, { ...CSV_RULES, delimiter });
  for await (const cells of reader as AsyncIterable<string[]>) lines.push(cells.map(quote).join(","));
  // Without its last line end a file may be cut off.
  return Buffer.from(lines.join("\n") + (/[\r\n]\s*$/.test(text) ? "\n" : ""));
}
