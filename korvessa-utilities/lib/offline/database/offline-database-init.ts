import { _console } from "korvessa-utilities/common/console";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { OfflineDatabase } from "korvessa-utilities/lib/offline/database/offline-database";
import { isOfflineEnabled } from "korvessa-utilities/lib/offline/offline";

const TASK = "offline_database_initialization";

/** The page's one offline database: each community has its own documents in it. */
const offlineDatabase = new OfflineDatabase();

/** Opens a community's database; null where it cannot be. Where nothing works offline the promise is rejected. */
export async function offlineDatabaseInit(
  { communityId }: Readonly<{ communityId: string }>,
  database = offlineDatabase,
): Promise<OfflineDatabase | null> {
  logOffline("IndexedDB will initialize", communityId);
  if (!database.initialize(communityId)) {
    logOffline("Database not initialized with success");
    return null;
  }
  logOffline("IndexedDB initialized");
  performance.mark(`${TASK}_start`);
  // Nobody is told of a reason, since this is no failure.
  if (!isOfflineEnabled()) return Promise.reject();
  try {
    await database.start();
  } catch (error) {
    _console.error("Error initializing database", error);
    database.stop();
    return null;
  }
  _console.log("offline database started");
  performance.mark(`${TASK}_end`);
  performance.measure(TASK, `${TASK}_start`, `${TASK}_end`);
  return database;
}
