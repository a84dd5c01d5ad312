import { openData } from "imports/startup/server/open-data";
import { followStore } from "korvessa-collections/elastic-search/synchronize";
import type { SqlStore } from "korvessa-platform/store/sql-store";

/** Opens the store that the servers have open too: they hear of each change at once. */
export async function openStoredData(): Promise<SqlStore> {
  const store = await openData(process.env["DATA_DIR"] || "data");
  followStore();
  return store;
}
