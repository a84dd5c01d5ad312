import { decodeText } from "korvessa-importer/server/adapters/csv/decode-text";
import { parse } from "korvessa-vendor/csv-parse";

const OTHERS = [";", "\t"];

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
  const text = decodeText(bytes);
  const delimiter = delimiterOf(text);
  if (delimiter === ",") return bytes;
  const lines: string[] = [];
  const reader = parse(text, { delimiter, bom: true, relax_column_count: true, relax_quotes: true });
  for await (const cells of reader as AsyncIterable<string[]>) lines.push(cells.map(quote).join(","));
  return Buffer.from(lines.join("\n"));
}
