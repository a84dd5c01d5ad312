/*
 * Gives tests stores on a real Postgres server. The first request creates a database and keeps its
 * engine in a module variable; later ones reuse it and only add a schema for each folder. The
 * returned address selects that schema through search_path.
 */
import { createHash } from "node:crypto";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { randomId } from "korvessa-platform/random";
import { IN_MEMORY } from "korvessa-platform/store/engine";
import { PostgresEngine } from "korvessa-platform/store/postgres/engine";
import { PostgresStore } from "korvessa-platform/store/postgres/postgres-store";
import { connectionProgram } from "korvessa-platform/store/postgres/programs";
import type { StoreOptions } from "korvessa-platform/store/store";

/**
 * Postgres folds unquoted names to lower case, but takes the name in an address literally, so both
 * must already be lower case.
 */
const DATABASE = `test_${process.pid}_${randomId().toLowerCase()}`;

let own: Readonly<{ address: string; engine: PostgresEngine }> | undefined;

/** Each file of tests has a database of its own. */
function openDatabase() {
  const address = new URL(process.env["TEST_DATABASE_SERVER"] ?? "");
  const server = new PostgresEngine(address.href, connectionProgram());
  server.execute(`CREATE DATABASE ${DATABASE}`);
  void server.close();
  address.pathname = `/${DATABASE}`;
  return { address: address.href, engine: new PostgresEngine(address.href, connectionProgram()) };
}

/** The address of what stands for a folder: each one has a schema in the file's database. */
export function testDatabase(folder: string): string {
  own ??= openDatabase();
  // The same folder gives the same schema, so a reopened store finds its data. The leading letter
  // keeps the name valid without quotes when the hash starts with a digit.
  const schema = `s${createHash("sha256").update(folder).digest("hex").slice(0, 16)}`;
  own.engine.execute(`CREATE SCHEMA IF NOT EXISTS ${schema}`);
  const address = new URL(own.address);
  address.searchParams.set("options", `-c search_path=${schema}`);
  return address.href;
}

export function openTestStore({ folder, ...options }: StoreOptions): PostgresStore {
  // A random path is hashed for each store in memory, so two of them do not share a schema.
  const place = folder === IN_MEMORY ? join(tmpdir(), `korvessa-none-${randomId()}`) : folder;
  const databaseUrl = testDatabase(place);
  return new PostgresStore({ ...options, folder: folder === IN_MEMORY ? tmpdir() : folder, databaseUrl });
}
