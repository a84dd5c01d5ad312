import { existsSync } from "node:fs";
import { resolve } from "node:path";
import { openData } from "imports/startup/server/open-data";
import { followStore } from "korvessa-collections/elastic-search/synchronize";
import { setting } from "korvessa-platform/settings";
import { requireAccess } from "korvessa-platform/store/access";
import type { SqlStore } from "korvessa-platform/store/sql-store";
import { storeFile } from "korvessa-platform/store/store";

type Options = Readonly<{
  /** The command makes the first documents of an installation, also before any server has run. */
  mayBegin?: boolean;
}>;

/** Opens the store that the servers have open too: they hear of each change at once. */
export async function openStoredData({ mayBegin = false }: Options = {}): Promise<SqlStore> {
  const folder = process.env["DATA_DIR"] || "data";
  let isNew = false;
  if (!setting("databaseUrl")) {
    requireAccess(folder);
    isNew = !existsSync(storeFile(folder));
    if (isNew && !mayBegin)
      throw new Error(`There is no data in "${resolve(folder)}": DATA_DIR has to name the servers' folder`);
  }
  const store = await openData(folder);
  if (isNew)
    console.log(
      `A new store begins in "${resolve(folder)}", and no server runs on it yet: "npm start" with the same DATA_DIR and SETTINGS does. Where your servers run already, give this command theirs.`,
    );
  followStore();
  return store;
}
