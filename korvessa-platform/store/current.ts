import { currentTables } from "korvessa-platform/collection/tables";
import { Store } from "korvessa-platform/store/store";

/** The server's store, for who needs more than its tables: large work in batches, long reading, exports. */
export function currentStore(): Store {
  const tables = currentTables();
  if (tables instanceof Store) return tables;
  throw new Error("Only a server has a store");
}
