import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import type { SqlStore } from "korvessa-platform/store/sql-store";
import { type Store, type StoreOptions, openStore } from "korvessa-platform/store/store";
import { afterwards } from "korvessa-platform/testing/afterwards";

/** Some tests run twice: with embedded files, and with a PostgreSQL server that was started for them. */
const postgres =
  process.env["TEST_STORE"] === "postgres"
    ? await import("korvessa-platform/store/postgres/testing")
    : undefined;

/** Whether the tests of this run are asked of PostgreSQL. */
export const isPostgres = postgres !== undefined;

/** A folder that goes with the test. */
export function testFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-"));
  afterwards(() => rmSync(folder, { recursive: true, force: true, maxRetries: 10 }));
  return folder;
}

/** What a test tells another process, so that it opens the store of this folder too: an argument for `openNamedPlace`. */
export const placeOf = (folder: string): string =>
  JSON.stringify({ folder, databaseUrl: postgres?.testDatabase(folder) });

function keptFor<Opened extends SqlStore>(store: Opened): Opened {
  afterwards(() => store.close());
  keepDocumentsIn(store);
  return store;
}

/** An empty store in an embedded file, for what only such a one has. */
export const embeddedStore = (options: Partial<StoreOptions> = {}): Store =>
  keptFor(openStore({ folder: options.folder ?? testFolder(), ...options }));

/**
 * An empty store for the running test or the file, whose collections keep their documents in it. Stores of the same
 * folder hold the same documents.
 */
export function testStore(options: Partial<StoreOptions> = {}): SqlStore {
  if (!postgres) return embeddedStore(options);
  return keptFor(postgres.openTestStore({ folder: options.folder ?? testFolder(), ...options }));
}
