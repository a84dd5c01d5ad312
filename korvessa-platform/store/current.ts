import { currentTables } from "korvessa-platform/collection/tables";
import type { DocumentStore } from "korvessa-platform/store/document-store";
import { SqlStore } from "korvessa-platform/store/sql-store";

/** The server's store, for who needs more than its tables: large work in batches, long reading, exports. */
export function currentStore(): DocumentStore {
  const tables = currentTables();
  if (tables instanceof SqlStore) return tables;
  throw new Error("Only a server has a store");
}
