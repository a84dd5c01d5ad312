/*
 * Builds the managers that fetch, remove, migrate and send queued calls for one database, and
 * starts and stops them together. They share one fetch manager, which is asked to sync again after
 * queued calls were made or the device was reset.
 */
import type { Scope } from "korvessa-utilities/common/scoped";
import { FetchSyncManager } from "korvessa-utilities/lib/offline/database/fetch-sync-manager";
import { MigrationSyncManager } from "korvessa-utilities/lib/offline/database/migration-sync-manager";
import type { OfflineDatabase } from "korvessa-utilities/lib/offline/database/offline-database";
import { RemoveSyncManager } from "korvessa-utilities/lib/offline/database/remove-sync-manager";
import { SyncMethods } from "korvessa-utilities/lib/offline/database/sync-methods";
import { isOfflineEnabled } from "korvessa-utilities/lib/offline/offline";

type Options = Pick<Scope, "communityId" | "accountId"> &
  Readonly<{
    database: OfflineDatabase;
    personId?: string | null | undefined;
    onRefused?: (() => void) | undefined;
  }>;

/** Keeps a device and the server in step, where offline mode is on. Answers the function that ends it. */
export function syncOffline({ database, communityId, accountId, personId, onRefused }: Options): () => void {
  const syncFetch = new FetchSyncManager({ database });
  // One instance takes the calls that are not about badges, the other those that are. Each has its
  // own queue run and waiting time, so a fault in one does not delay the other.
  const syncMethods = [false, true].map((forBadges) => new SyncMethods({ syncFetch, onRefused, forBadges }));
  const scope = { database, communityId, accountId };
  const syncMigrations = new MigrationSyncManager({ ...scope, reset: () => syncFetch.sync() });
  const syncRemoves = new RemoveSyncManager({ ...scope, personId });
  const managers = [syncFetch, syncRemoves, ...syncMethods, syncMigrations];
  if (isOfflineEnabled()) for (const manager of managers) manager.start();
  return () => {
    // This also runs where nothing was started, so each stop must cope with that.
    for (const manager of managers) manager.stop();
  };
}
