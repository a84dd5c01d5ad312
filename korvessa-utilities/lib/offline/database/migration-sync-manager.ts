/*
 * Asks the server what is to be done with the documents on the device, soon after the start and
 * then at a fixed interval. Each run sends the time noted in the config store, clears the database
 * if an order says so, notes a new time and has the database filled again. That noted time is the
 * only state that outlives the page, so it moves on only once the orders are carried out.
 */
import { callServer } from "korvessa-platform/client/default";
import { isFields } from "korvessa-platform/ejson";
import { _console } from "korvessa-utilities/common/console";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { hasSkippedFetching } from "korvessa-utilities/common/offline";
import type { Scope } from "korvessa-utilities/common/scoped";
import { OFFLINE_MIGRATIONS_ACTIONS } from "korvessa-utilities/constants/offline";
import type { OfflineDatabase } from "korvessa-utilities/lib/offline/database/offline-database";
import { debounce } from "korvessa-vendor/lodash";

export const MIGRATIONS_METHOD = "offline/migrations#getLatest";

/** When the newest order was carried out. */
export const MIGRATIONS_KEY = "_migrations-lastSynced";

const TWO_HOURS = 7_200_000;
const QUIET_FOR = 5000;

type Options = Pick<Scope, "communityId" | "accountId"> &
  Readonly<{
    database: Pick<OfflineDatabase, "clear" | "configStore">;
    /** Fills the database again after it was cleared. */
    reset: () => unknown;
  }>;

/** The time of an order, whatever else it may hold. */
const createdAtOf = (migration: unknown): unknown =>
  isFields(migration) ? migration["createdAt"] : undefined;

/** Carries out what the server orders all devices to do with their documents. */
export class MigrationSyncManager {
  readonly #options: Options;
  #interval: ReturnType<typeof setInterval> | undefined;

  constructor(options: Options) {
    if (!options.database) throw new Error("database is required");
    this.#options = options;
  }

  start(): void {
    logOffline("Migrations: start");
    // A second start would otherwise leave the earlier interval running beside the new one.
    this.stop();
    this.processMigrations();
    this.#interval = setInterval(() => {
      logOffline("Migrations: starting interval");
      this.processMigrations();
    }, TWO_HOURS);
  }

  stop(): void {
    clearInterval(this.#interval);
    // A run may still be waiting out its quiet time; without this it would begin after the stop.
    this.processMigrations.cancel();
  }

  setLastCreatedAt(date: unknown): Promise<void> {
    return this.#options.database.configStore.setItem(MIGRATIONS_KEY, date);
  }

  /**
   * Calls less than five seconds apart become one run, counted from the last of them. Nobody
   * awaits that run, so its errors end here.
   */
  readonly processMigrations = debounce(() => {
    this.#process().catch((error: unknown) => _console.error("Migrations could not be processed", error));
  }, QUIET_FOR);

  async #process(): Promise<void> {
    const { database, communityId, accountId, reset } = this.#options;
    // A device without a note asks from the present moment.
    const createdAt = (await database.configStore.getItem(MIGRATIONS_KEY)) ?? new Date();
    logOffline("Migrations: processing", createdAt);
    // After an error the noted time stays: the next run asks for the same again.
    const answer = await new Promise<unknown>((resolve, reject) => {
      callServer(MIGRATIONS_METHOD, [{ createdAt, communityId, accountId }], {}, (error, result) => {
        if (error === undefined) resolve(result);
        else reject(new Error("The server has not said what is to be done", { cause: error }));
      });
    });
    const skipped = hasSkippedFetching(answer);
    if (skipped) {
      logOffline("Skipped fetching migrations for offline", skipped);
      return;
    }
    // An answer that is no list counts as an empty one, and the time moves on to now.
    const migrations: readonly unknown[] = Array.isArray(answer) ? answer : [];
    if (migrations.length === 0) {
      logOffline("Migrations: no new migrations to run");
      await this.setLastCreatedAt(new Date());
      return;
    }
    logOffline("Migrations: funning found migrations", migrations);
    const clears = migrations.filter(
      (migration) => isFields(migration) && migration["action"] === OFFLINE_MIGRATIONS_ACTIONS.CLEAR,
    );
    // Clearing also removes the notes of the last fetches, so the next fetch is a whole one. The
    // migration time is spared, and if clearing fails it stays as it was.
    await Promise.all(clears.map(() => database.clear({ skipConfigKeys: [MIGRATIONS_KEY] })));
    // Relies on the newest order being last: after orders of 10:00 and 11:00, the next run sends
    // 11:00.
    await this.setLastCreatedAt(createdAtOf(migrations.at(-1)));
    reset();
  }
}
