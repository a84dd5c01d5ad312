import { isDocument } from "korvessa-platform/documents/is-document";
import { userId } from "korvessa-platform/accounts/current-user";
import { defaultConnection } from "korvessa-platform/client/default";
import type { Document } from "korvessa-platform/documents/types";
import { type Computation, autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";
import { _console } from "korvessa-utilities/common/console";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { EVENT_COLLECTIONS, OFFLINE_COLLECTIONS } from "korvessa-utilities/constants/offline";
import { openMethodsStore } from "korvessa-utilities/lib/ddp/methods-store";
import { DeviceDatabase, type DeviceStore } from "korvessa-utilities/lib/offline/database/device-database";
import {
  addMirrored,
  documentsOfPage,
  fillPage,
  mirroredDocuments,
  removeMirrored,
  replaceMirrored,
} from "korvessa-utilities/lib/offline/database/mirrors";
import { showQueuedCalls } from "korvessa-utilities/lib/offline/database/queued-calls";
import { isOnline, noteDeviceRead } from "korvessa-utilities/lib/offline/offline";

declare global {
  /** What the synchronisation has noted. */
  var configStore: DeviceStore | undefined;
  /** The documents on the device, by the names of their collections. */
  var collectionStores: Readonly<Record<string, CollectionStore>> | undefined;
}

export type CollectionStore = Pick<DeviceStore, "removeItem" | "length">;

const CONFIG = "config";
/** Whose documents these are. */
const OWNER = "owner";

const KEPT: ReadonlySet<string> = new Set(OFFLINE_COLLECTIONS);

const reportFailure = (error: unknown): void =>
  _console.error("Not everything on the device could be read", error);

/** A page that goes to the background may never come back: what it shows is kept, but not with every glance away. */
const KEEP_EVERY = 60_000;

/**
 * What one community's members have of it on their device. While there is no connection, screens read it in the place
 * of what the subscriptions bring.
 */
export class OfflineDatabase {
  #communityId: string | undefined;
  #device: DeviceDatabase | undefined;
  #isClearing = false;
  #following: readonly Computation[] = [];
  #lastKept = 0;
  /** Whether the screens' side has the documents for the present loss of the connection. */
  readonly #hasTakenOver = new ReactiveVariable(false);
  #wasConnected = false;

  /** Answers false where nothing can be kept. */
  initialize(communityId: string): boolean {
    if (typeof indexedDB === "undefined" || !communityId) return false;
    this.stop();
    this.#communityId = communityId;
    return true;
  }

  /** Opens the stores. Without a connection, what they hold is on the screen's side when the promise is kept. */
  async start(): Promise<void> {
    const communityId = this.#communityId;
    if (!communityId) throw new Error("The offline database was not initialized");
    // What is done until the documents are there is kept too.
    globalThis.methodsStore = openMethodsStore(communityId);
    this.#device = await DeviceDatabase.open(`offline-documents-${communityId}`);
    await this.#belongTo(nonreactive(userId));
    globalThis.configStore = this.configStore;
    globalThis.collectionStores = Object.fromEntries(
      OFFLINE_COLLECTIONS.map((name) => [name, this.#storeOf(name)]),
    );
    let reading = Promise.resolve();
    const followConnection = (): void => {
      const { status } = defaultConnection().status();
      if (status === "connected") {
        this.#wasConnected = true;
        // Screens that go on with the device's documents still need them when this connection is lost too.
        if (isOnline({ reactive: true, callerName: "offlineDatabase" })) this.#hasTakenOver.set(false);
      }
      if (status === "connected" || status === "connecting" || nonreactive(() => this.#hasTakenOver.get()))
        return;
      reading = nonreactive(() => this.#takeOver()).finally(noteDeviceRead);
      this.#hasTakenOver.set(true);
    };
    // Screens read the page's own documents some attempts to connect later. What somebody does until both has happened
    // is not shown there yet.
    const followScreens = (): void => {
      const isOffline = !isOnline({ reactive: true, callerName: "offlineDatabase" });
      if (!this.#hasTakenOver.get() || !isOffline) return;
      const since = Date.now();
      reading = reading.then(() => showQueuedCalls(since)).catch(reportFailure);
    };
    this.#following = nonreactive(() => [autorun(followConnection), autorun(followScreens)]);
    document.addEventListener("visibilitychange", this.#keepWhenHidden);
    await reading;
  }

  stop(): void {
    for (const computation of this.#following) computation.stop();
    this.#hasTakenOver.set(false);
    document.removeEventListener("visibilitychange", this.#keepWhenHidden);
    this.#device?.close();
    this.#device = undefined;
    globalThis.configStore = undefined;
    globalThis.methodsStore = undefined;
    globalThis.collectionStores = undefined;
  }

  get #opened(): DeviceDatabase {
    if (!this.#device) throw new Error("The offline database is not open");
    return this.#device;
  }

  get configStore(): DeviceStore {
    return this.#opened.store(CONFIG);
  }

  canAccess = (): boolean => this.#device !== undefined && !this.#isClearing;

  getStore(collectionName: string): CollectionStore | undefined {
    return KEPT.has(collectionName) ? this.#storeOf(collectionName) : undefined;
  }

  #storeOf(name: string): CollectionStore {
    const store = this.#opened.store(name);
    return {
      length: () => store.length(),
      removeItem: (id) => {
        removeMirrored(name, id);
        return store.removeItem(id);
      },
    };
  }

  /** Removes all documents and notes but those named. Calls that wait for a connection stay. */
  async clear({ skipConfigKeys = [] }: Readonly<{ skipConfigKeys?: readonly string[] }> = {}): Promise<void> {
    const device = this.#opened;
    this.#isClearing = true;
    try {
      await Promise.all(OFFLINE_COLLECTIONS.map((name) => device.clear(name)));
      const keys = await this.configStore.keys();
      const kept = new Set([OWNER, ...skipConfigKeys]);
      await device.removeItems(
        CONFIG,
        keys.filter((key) => !kept.has(key)),
      );
    } finally {
      this.#isClearing = false;
    }
  }

  async save(name: string, documents: readonly Document[]): Promise<void> {
    await this.#opened.setItems(
      name,
      documents.map((document) => [document._id, document]),
    );
  }

  /** Leaves only these documents of a collection. */
  async keepOnly(name: string, ids: ReadonlySet<string>): Promise<void> {
    const device = this.#opened;
    const keys = await device.store(name).keys();
    await device.removeItems(
      name,
      keys.filter((id) => !ids.has(id)),
    );
  }

  /** The next user of a phone must not find what the last one could read. */
  async #belongTo(owner: string | null): Promise<void> {
    const stored = await this.configStore.getItem(OWNER);
    if (stored === owner) return;
    // Whoever signs out without a connection is still at the event's entrance.
    const isSignedOutHere = owner === null && stored !== undefined && this.#hasTakenOver.get();
    replaceMirrored(isSignedOutHere ? mirroredDocuments(EVENT_COLLECTIONS) : new Map());
    if (stored !== undefined) await this.clear();
    await this.configStore.setItem(OWNER, owner);
  }

  /** Says who is signed in now. What belongs to somebody else is removed. */
  async changeUser(owner: string | null): Promise<void> {
    await this.#belongTo(owner);
  }

  /**
   * The connection is gone. The screens are soon to read the page's own documents: first those that it shows now, then
   * the others of the device.
   */
  async #takeOver(): Promise<void> {
    const shown = documentsOfPage();
    replaceMirrored(shown);
    try {
      await this.#keep(shown);
      await Promise.all(OFFLINE_COLLECTIONS.map((name) => this.#show(name)));
    } catch (error) {
      reportFailure(error);
    }
  }

  async #show(name: string): Promise<void> {
    const documents = (await this.#opened.values(name)).filter(isDocument);
    if (!this.#wasConnected) fillPage(name, documents);
    await addMirrored(name, documents);
  }

  /** What the page shows is newer than the device, but may lack fields. */
  async #keep(shown: ReadonlyMap<string, readonly Document[]>): Promise<void> {
    const device = this.#opened;
    this.#lastKept = Date.now();
    for (const [name, documents] of shown) {
      if (!KEPT.has(name)) continue;
      const stored = new Map((await device.values(name)).filter(isDocument).map((one) => [one._id, one]));
      await this.save(
        name,
        documents.map((document) => ({ ...stored.get(document._id), ...document })),
      );
    }
  }

  readonly #keepWhenHidden = (): void => {
    const isConnected = nonreactive(() => defaultConnection().status().connected);
    if (document.visibilityState !== "hidden" || !isConnected || Date.now() - this.#lastKept < KEEP_EVERY)
      return;
    logOffline("Keeping what the page shows");
    this.#keep(documentsOfPage()).catch((error: unknown) =>
      _console.error("What the page shows could not be kept on the device", error),
    );
  };
}
