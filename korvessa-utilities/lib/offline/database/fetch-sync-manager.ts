import { callServerAsync, defaultConnection } from "korvessa-platform/client/default";
import type { Document } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { _console } from "korvessa-utilities/common/console";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { hasSkippedFetching } from "korvessa-utilities/common/offline";
import { OFFLINE_COLLECTIONS, type OfflineCollection } from "korvessa-utilities/constants/offline";
import { HAS_INITIAL_DATA } from "korvessa-utilities/lib/ddp/watchdog-disconnect-helper";
import type { OfflineDatabase } from "korvessa-utilities/lib/offline/database/offline-database";
import { withScope } from "korvessa-utilities/lib/scope/client-scope";

/** Answers the documents of one collection, a large one in slices. */
export const FETCH_METHOD = "offline/documents#fetch";

type Slice = Readonly<{
  documents: readonly Document[];
  /** The server's time when it began to read. */
  readAt: Date;
  /** The next slice; absent with the last one. */
  next?: number | undefined;
}>;

const STOPPED = "stopped";

const isSlice = (answer: unknown): answer is Slice =>
  isFields(answer) && Array.isArray(answer["documents"]) && answer["readAt"] instanceof Date;

/** The first page that a member opens is not to wait for this. */
const START_AFTER = 10_000;
const EVERY = 30 * 60_000;

/** What somebody may no longer read is not told as a change: all that they may read is fetched anew once a day. */
const WHOLE_EVERY = 24 * 60 * 60_000;
const WHOLE_KEY = "_documents-lastWhole";

/** Keeps the documents on the device up to date with those on the server. */
export class FetchSyncManager {
  readonly #database: OfflineDatabase;
  #timers: ReturnType<typeof setTimeout>[] = [];
  #running: Promise<void> | undefined;
  #isStopped = false;

  constructor({ database }: Readonly<{ database: OfflineDatabase }>) {
    this.#database = database;
  }

  start(): void {
    const run = (): void => void this.sync();
    this.#timers = [setTimeout(run, START_AFTER), setInterval(run, EVERY)];
  }

  stop(): void {
    this.#isStopped = true;
    this.#timers.forEach(clearTimeout);
  }

  /** Whoever asks while it is being done waits for the end. */
  sync(): Promise<void> {
    this.#running ??= this.#fetchAll()
      .catch((error: unknown) =>
        _console.error("Documents for times without a connection are missing", error),
      )
      .finally(() => (this.#running = undefined));
    return this.#running;
  }

  get #canGoOn(): boolean {
    return !this.#isStopped && nonreactive(() => defaultConnection().status().connected);
  }

  async #fetchAll(): Promise<void> {
    if (!this.#canGoOn || !this.#database.canAccess()) return;
    const { configStore } = this.#database;
    const lastWhole = await configStore.getItem(WHOLE_KEY);
    const isWhole = !(lastWhole instanceof Date) || Date.now() - lastWhole.getTime() > WHOLE_EVERY;
    for (const name of OFFLINE_COLLECTIONS) {
      if (!this.#canGoOn) return;
      const skipped = await this.#fetch(name, isWhole);
      if (skipped) {
        logOffline("Skipped fetching documents for offline", skipped);
        return;
      }
    }
    if (this.#isStopped) return;
    if (isWhole) await configStore.setItem(WHOLE_KEY, new Date());
    await configStore.setItem(HAS_INITIAL_DATA, true);
    logOffline("The device has all documents");
  }

  /** Answers why the server sends nothing, if it does not. */
  async #fetch(collectionName: OfflineCollection, isWhole: boolean): Promise<unknown> {
    const { configStore } = this.#database;
    const key = `${collectionName}-lastSynced`;
    const since = isWhole ? undefined : ((await configStore.getItem(key)) ?? undefined);
    const ids = new Set<string>();
    let readAt: Date | undefined;
    let slice: number | undefined;
    do {
      const terms = withScope({ collectionName, since, slice });
      const answer = await callServerAsync(FETCH_METHOD, [terms], { noRetry: true });
      const skipped = hasSkippedFetching(answer);
      if (skipped) return skipped;
      // Whoever has signed out meanwhile leaves nothing on the device.
      if (this.#isStopped) return STOPPED;
      if (!isSlice(answer)) throw new MethodError("invalid", `${FETCH_METHOD} has answered no documents`);
      for (const { _id } of answer.documents) ids.add(_id);
      await this.#database.save(collectionName, answer.documents);
      readAt ??= answer.readAt;
      slice = answer.next;
    } while (slice !== undefined);
    if (since === undefined) await this.#database.keepOnly(collectionName, ids);
    if (this.#isStopped) return STOPPED;
    await configStore.setItem(key, readAt);
    return undefined;
  }
}
