import { pipeline } from "node:stream/promises";
import { request } from "korvessa-importer/server/adapters/common/request";
import { type RecordReader, readerFor } from "korvessa-importer/server/adapters/csv/columns";
import { decodeText } from "korvessa-importer/server/adapters/csv/decode-text";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { othersTurn } from "korvessa-platform/turns";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";
import { memberOf } from "korvessa-utilities/common/operation";
import { type Options, parse } from "korvessa-vendor/csv-parse";

/** How cells and rows are told apart, whatever stands between the cells. */
export const CSV_RULES: Options = {
  bom: true,
  /** Files that several programs have written may have several kinds of line ends. */
  record_delimiter: ["\r\n", "\n", "\r"],
  relax_column_count: true,
  relax_quotes: true,
  skip_empty_lines: true,
  trim: true,
};

const AT_ONCE = 64 * 1024;

async function* inPieces(text: string): AsyncIterable<Buffer> {
  const bytes = Buffer.from(text);
  for (let start = 0; start < bytes.length; start += AT_ONCE) {
    yield bytes.subarray(start, start + AT_ONCE);
    await othersTurn();
  }
}

const brokenOff = (): ImporterError =>
  new ImporterError(
    "Unreadable Table",
    "It is incomplete, and nothing was imported: it ends in the middle of a row.",
  );

/** The records of a CSV text: one for each row, by the names that stand in the first. */
export async function convertToJson(csvText: string): Promise<Fields[]> {
  const records: Fields[] = [];
  let read: RecordReader | undefined;
  let width = 0;
  /** The rows that end before the last column, as some programs leave out empty cells. */
  const short: Fields[] = [];
  const readAll = async (rows: AsyncIterable<string[]>): Promise<void> => {
    for await (const row of rows) {
      if (read) {
        const record = read(row);
        records.push(record);
        if (row.length < width) short.push(record);
      } else {
        read = readerFor(row);
        width = row.length;
      }
    }
  };
  await pipeline(inPieces(csvText), parse(CSV_RULES), readAll).catch((error: unknown) => {
    throw memberOf(error, "code") === "CSV_QUOTE_NOT_CLOSED" ? brokenOff() : error;
  });
  if (short.length === 1 && short[0] === records.at(-1) && !/[\r\n]\s*$/.test(csvText)) throw brokenOff();
  return records;
}

/** The records of a job's uploaded file. What is wrong with the job or the file is told as a plain text. */
export default async function readCsvFile({
  dataSource,
  fileInfo,
}: Pick<ImportJob, "dataSource" | "fileInfo">): Promise<Fields[]> {
  if (dataSource !== IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD) throw "Invalid data source in the import job.";
  if (fileInfo?.fileType !== "CSV") throw `Invalid file type ${fileInfo?.fileType} in the import job.`;
  const { status, statusText, bytes } = await request({ url: fileInfo.fileUrl }, "GET");
  if (status !== 200) throw `Received status ${status} - ${statusText}`;
  return convertToJson(decodeText(bytes));
}
