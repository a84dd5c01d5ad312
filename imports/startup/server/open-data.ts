import { checkCommonGround } from "imports/startup/server/common-ground";
import { MIGRATIONS } from "imports/startup/server/migrations";
import { registeredCollections } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { setting } from "korvessa-platform/settings";
import { RedisEntries } from "korvessa-platform/shared-cache/redis-entries";
import { useCacheEntries } from "korvessa-platform/shared-cache/shared-cache";
import { inBatches } from "korvessa-platform/store/batches";
import { runMigrations } from "korvessa-platform/store/migrations";
import { requireWhole } from "korvessa-platform/store/move";
import { openPlace } from "korvessa-platform/store/open";
import type { SqlStore } from "korvessa-platform/store/sql-store";
import { onStop } from "korvessa-platform/web/stopping";

const textSetting = (name: string): string | undefined => {
  const value = setting(name);
  return typeof value === "string" && value !== "" ? value : undefined;
};

/** Opens the installation's documents, as this program expects them, and the cache that its processes share. */
export async function openData(folder: string): Promise<SqlStore> {
  const databaseUrl = textSetting("databaseUrl");
  const store = await openPlace({ folder, databaseUrl, replicaUrl: textSetting("databaseReplicaUrl") });
  keepDocumentsIn(store);
  onStop("the store", () => store.close());
  if (databaseUrl) {
    requireWhole(store);
    checkCommonGround(folder);
  }
  await runMigrations(store, MIGRATIONS);
  // A table is made when it is first read. Later the disk may be full, and a list that nobody has opened yet is one to read.
  // Another server may start beside this one, and nobody writes while a table is made: so each is made by itself.
  await inBatches(store, registeredCollections(), ({ table }) => table);

  const redisUrl = textSetting("redisUrl");
  if (redisUrl) {
    const entries = new RedisEntries(redisUrl);
    await entries.connect();
    useCacheEntries(entries);
    onStop("the shared cache", () => entries.stop());
  }
  return store;
}
