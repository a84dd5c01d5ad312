/*
 * Makes the database class available on the server alone. The types are restated as aliases
 * because `Database` has to be both a type and a value under one name.
 */
import type Libsql from "libsql";
import { absentOnClient } from "korvessa-vendor/server-only";

export type Database = Libsql.Database;
export type DatabaseOptions = Libsql.Options;
export type RunResult = Libsql.RunResult;
export type Statement<Parameters extends unknown[] | object = unknown[]> = Libsql.Statement<Parameters>;

/** Opens a database file: `new Database(path)`. */
export const Database: typeof Libsql =
  KORVESSA_SIDE === "server" ? (await import("libsql")).default : absentOnClient();
