import { Cache } from "korvessa-platform/cache/cache";
import type { FindOptions, NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import type { Cursor } from "korvessa-platform/collection/cursor";
import type { UpdateResult } from "korvessa-platform/collection/table";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import { type CollectionClass, StoredCollection } from "korvessa-collections/collections/helpers/stored";
import cacheable, { type Cacheable } from "korvessa-collections/collections/mixins/cacheable";
import settable from "korvessa-collections/collections/mixins/settable";
import { isOfflineEnabled, isOnline } from "korvessa-utilities/lib/offline/offline";

/** The documents that a phone has for times without a connection. What comes over a connection leaves them alone. */
const offlineDocuments = new Cache();

type Mirror<Own> = Own & InstanceType<Cacheable>;

const isObject = (value: unknown): value is object => typeof value === "object" && value !== null;

const isMirror = (value: unknown): value is Mirror<StoredCollection> =>
  value instanceof StoredCollection && value.options.tables === offlineDocuments;

/** A collection of the same class over the phone's own documents. */
function mirrorOf<Own extends StoredCollection>(collection: Own): Mirror<Own>;
function mirrorOf({ _name, options, ownClass }: StoredCollection): Mirror<StoredCollection> {
  const { offlineCollectionFallback: other } = options;
  if (isObject(other) && "cache" in other && isMirror(other.cache)) return other.cache;
  const mirror = new (cacheable(settable(ownClass)))(null, { ...options, tables: offlineDocuments });
  mirror._name = _name;
  return mirror;
}

/**
 * Works on without a connection: a phone's reads and writes then go to a mirror of the collection, which runs the
 * hooks in its place. The option `offlineCollectionFallback` names another collection whose mirror serves both.
 */
const persistable = <Base extends CollectionClass>(base: Base) =>
  class Persistable extends settable(base) {
    #mirror: Mirror<this> | undefined;

    /** The mirror, in the browser only. */
    get cache(): Mirror<this> | undefined {
      if (isServer || this._name === null || isMirror(this)) return undefined;
      return (this.#mirror ??= mirrorOf(this));
    }

    /** The mirror when it has to serve now. */
    get #serving(): Mirror<this> | undefined {
      if (isServer) return undefined;
      const isReached = isOnline({ reactive: true, callerName: `persistable ${this._name}` });
      if (!isReached && isOfflineEnabled()) return this.cache;
      this.#mirror?.cleanCache();
      return undefined;
    }

    _useCache(): boolean {
      return this.#serving !== undefined;
    }

    override find(selector?: Selector | string | null, options?: FindOptions): Cursor<this["record"]> {
      return this.#serving?.find(selector, options) ?? super.find(selector, options);
    }

    protected override add(document: NewDocument, options: WriteOptions): string {
      return this.#serving?.insert(document, options) ?? super.add(document, options);
    }

    protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
      const mirror = this.#serving;
      if (!mirror) return super.write(selector, modifier, options);
      if (options.upsert) return mirror.upsert(selector, modifier, options);
      return { numberAffected: mirror.update(selector, modifier, options) };
    }

    protected override erase(selector: Selector, options: WriteOptions): number {
      return this.#serving?.remove(selector, options) ?? super.erase(selector, options);
    }

    setInCache(id: string, document: Readonly<Fields>): void {
      this.cache?.set(id, document);
    }

    removeFromCache(id: string): void {
      this.cache?.remove(id, { noHooks: true });
    }
  };

export default persistable;
