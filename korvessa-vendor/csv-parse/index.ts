import type * as CsvParse from "csv-parse";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof CsvParse = KORVESSA_SIDE === "server" ? await import("csv-parse") : absentOnClient();

export type { Options } from "csv-parse";
/** `parse` makes a stream, which reads a long text in pieces. */
export const { CsvError, parse } = library;
