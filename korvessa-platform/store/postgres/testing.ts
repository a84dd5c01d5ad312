import { createHash } from "node:crypto";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { IN_MEMORY } from "korvessa-platform/store/engine";
import { randomId } from "korvessa-platform/random";
import { PostgresEngine } from "korvessa-platform/store/postgres/engine";
import { PostgresStore } from "korvessa-platform/store/postgres/postgres-store";
import { connectionProgram } from "korvessa-platform/store/postgres/programs";
import type { StoreOptions } from "korvessa-platform/store/store";

const server = process.env["TEST_DATABASE_SERVER"] ?? "";
const DATABASE = `test_${process.pid}_${randomId().toLowerCase()}`;

let isCreated = false;

/** Each file of tests has a database, and each folder in it a schema of its own. */
export function testDatabase(folder: string): string {
  const database = new URL(server);
  if (!isCreated) run(database.href, `CREATE DATABASE ${DATABASE}`);
  isCreated = true;
  database.pathname = `/${DATABASE}`;
  const schema = `s${createHash("sha256").update(folder).digest("hex").slice(0, 16)}`;
  run(database.href, `CREATE SCHEMA IF NOT EXISTS ${schema}`);
  database.searchParams.set("options", `-c search_path=${schema}`);
  return database.href;
}

function run(url: string, sql: string): void {
  const engine = new PostgresEngine(url, connectionProgram());
  engine.execute(sql);
  void engine.close();
}

export function openTestStore({ folder, ...options }: StoreOptions): PostgresStore {
  const isInMemory = folder === IN_MEMORY;
  const own = isInMemory ? join(tmpdir(), `korvessa-none-${randomId()}`) : folder;
  return new PostgresStore({
    ...options,
    folder: isInMemory ? tmpdir() : own,
    databaseUrl: testDatabase(own),
  });
}
