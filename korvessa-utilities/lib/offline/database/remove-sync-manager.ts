/*
 * Follows the server's records of removed documents and carries the removals out on this page and
 * on the device. Starting opens a subscription from the time noted in the config store, and an
 * autorun hands each list of records it finds to a debounced step. That step deletes the
 * documents, notes the time of the last record and subscribes again from there. The noted time
 * moves only after the deletions, so an interrupted round is asked for again.
 */
import { findCollection, getCollection } from "korvessa-platform/collection/registry";
import { type Computation, autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { _console } from "korvessa-utilities/common/console";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { callOperation, memberOf } from "korvessa-utilities/common/operation";
import type { Scope } from "korvessa-utilities/common/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import Subscriber from "korvessa-utilities/lib/ddp/subscriber";
import type { OfflineDatabase } from "korvessa-utilities/lib/offline/database/offline-database";
import { debounce } from "korvessa-vendor/lodash";

/** Up to when removals were followed. */
export const REMOVED_ITEMS_KEY = "_removedItems-lastSynced";

/**
 * Milliseconds. Each new list restarts the wait and replaces the one before, which loses nothing
 * because syncChanges returns all records present each time.
 */
const QUIET_FOR = 5000;

export type RemovedItems = Readonly<{
  collectionName: string;
  itemIds: readonly string[];
  createdAt?: Date | null | undefined;
}>;

const reportFailure = (error: unknown): void => _console.error("Removals cannot be followed", error);

type Options = Pick<Scope, "communityId" | "accountId"> &
  Readonly<{
    database: Pick<OfflineDatabase, "canAccess" | "configStore" | "getStore">;
    personId?: string | null | undefined;
  }>;

/** Removes from the device what was removed on the server. */
export class RemoveSyncManager {
  readonly #options: Options;
  #subscriber: Subscriber | undefined;
  #computation: Computation | undefined;

  constructor(options: Options) {
    if (!options.database) throw new Error("database is required");
    this.#options = options;
  }

  start(): void {
    this.#subscribe();
    this.#computation = nonreactive(() =>
      autorun((computation) => {
        // A thrown promise means that the collection cannot be read yet: the autorun is
        // invalidated once it resolves, and a rejection is only logged. Other errors go on to the
        // autorun.
        try {
          this.processRemovedItems(this.syncChanges());
        } catch (thrown) {
          // The code of the collection is on its way.
          if (!(thrown instanceof Promise)) throw thrown;
          thrown.then(() => computation.invalidate(), reportFailure);
        }
      }),
    );
  }

  stop(): void {
    this.#computation?.stop();
    // Drops a list that still waits out the quiet time. Its time was not noted, so a later start
    // asks from the earlier one.
    this.processRemovedItems.cancel();
    this.#subscriber?.stop();
  }

  #subscribe(): void {
    this.subscribeRemovedItems().catch(reportFailure);
  }

  /** The first visit notes when it began: the next one asks for what was removed since. */
  async #followedUntil(): Promise<unknown> {
    const { configStore } = this.#options.database;
    const noted = await configStore.getItem(REMOVED_ITEMS_KEY);
    if (noted) return noted;
    const now = new Date();
    await configStore.setItem(REMOVED_ITEMS_KEY, now);
    return now;
  }

  async subscribeRemovedItems(): Promise<void> {
    const { accountId, communityId, personId } = this.#options;
    // Without both ids nothing is subscribed and no starting time is noted.
    if (!accountId || !communityId) return;
    const createdAt = await this.#followedUntil();
    // The former subscription ends only once the time has been read, so a failed read leaves it
    // running.
    this.#subscriber?.stop();
    logOffline("Subscribing to removes", { createdAt, accountId, communityId, personId });
    const subscriber = new Subscriber()
      .add("offline/removedItems#byCommunityId", { createdAt, communityId })
      .add("offline/removedItems#byAccountId", { createdAt, accountId });
    if (personId) subscriber.add("offline/removedItems#byPersonId", { createdAt, personId, communityId });
    this.#subscriber = subscriber;
  }

  /** A reactive source. */
  syncChanges(): readonly RemovedItems[] {
    logOffline("Sync removes");
    if (this.#options.database.canAccess())
      return getCollection(COLLECTIONS_NAMES.OFFLINE_REMOVED_ITEMS)
        .find({}, { sort: { updatedAt: 1 } })
        .fetch();
    logOffline("Sync removes will not run because we cant access the database now");
    return [];
  }

  /**
   * The debounced call has nobody to await its promise, so failures are caught here.
   */
  readonly processRemovedItems = debounce((records: readonly RemovedItems[]) => {
    this.#process(records).catch((error: unknown) =>
      _console.error("Removed documents stay on the device", error),
    );
  }, QUIET_FOR);

  async #process(records: readonly RemovedItems[]): Promise<void> {
    // The records are sorted by updatedAt, oldest first, so the last one gives the time to note:
    // with createdAt 4 and then 5, 5 is noted. An empty list changes nothing and opens no new
    // subscription.
    const last = records.at(-1);
    if (!last) return;
    logOffline("Removing items", records);
    // One failed deletion rejects the whole batch before the time is noted.
    await Promise.all(
      records.flatMap(({ collectionName, itemIds }) => this.removeFromCache(collectionName, itemIds)),
    );
    await this.#options.database.configStore.setItem(REMOVED_ITEMS_KEY, last.createdAt ?? new Date());
    await this.subscribeRemovedItems();
  }

  /** Removes documents of a collection from this page and from the device. */
  removeFromCache(collectionName: string, ids: readonly string[]): Promise<void>[] {
    // The page's copy goes first, if the collection is found and has such an operation. A name
    // without a store on the device gives an empty array, so the batch passes over it without
    // failing.
    const collection = findCollection(collectionName);
    if (memberOf(collection, "removeFromCache"))
      for (const id of ids) callOperation(collection, "removeFromCache", id);
    const store = this.#options.database.getStore(collectionName);
    return store ? ids.map((id) => store.removeItem(id)) : [];
  }
}
