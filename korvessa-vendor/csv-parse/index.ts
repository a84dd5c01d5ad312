import type * as CsvParse from "csv-parse/sync";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof CsvParse =
  KORVESSA_SIDE === "server" ? await import("csv-parse/sync") : absentOnClient();

export type { Options } from "csv-parse/sync";
export const { CsvError, parse } = library;
