import { DATA_STEPS } from "imports/startup/server/data-steps";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { setting } from "korvessa-platform/settings";
import { RedisEntries } from "korvessa-platform/shared-cache/redis-entries";
import { useCacheEntries } from "korvessa-platform/shared-cache/shared-cache";
import { runSteps } from "korvessa-platform/store/steps";
import { openStore, type Store } from "korvessa-platform/store/store";
import { onStop } from "korvessa-platform/web/stopping";

/** Opens the installation's documents, as this program expects them, and the cache that its processes share. */
export async function openData(folder: string): Promise<Store> {
  const store = openStore({ folder });
  keepDocumentsIn(store);
  onStop("the store", () => store.close());
  await runSteps(store, DATA_STEPS);

  const redisUrl = setting("redisUrl");
  if (typeof redisUrl === "string") {
    const entries = new RedisEntries(redisUrl);
    await entries.connect();
    useCacheEntries(entries);
    onStop("the shared cache", () => entries.stop());
  }
  return store;
}
