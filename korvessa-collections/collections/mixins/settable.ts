import { CachedTable } from "korvessa-platform/cache/cached-table";
import { modify } from "korvessa-platform/documents/modifier";
import { clone, type Fields, fromJson, isFields } from "korvessa-platform/ejson";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { throttle } from "korvessa-vendor/lodash";

/** Live queries hear of documents that come in a burst once in so many milliseconds. */
const REFRESH_EVERY = 1000;

/**
 * Puts documents straight into the browser's copy of a collection, past hooks and schema: for what comes from
 * the server, or from the device where it was kept.
 */
const settable = <Base extends CollectionClass>(base: Base) =>
  class Settable extends base {
    readonly #refresh = throttle(() => this.refreshQueries(), REFRESH_EVERY);

    get #local(): CachedTable {
      const { table } = this;
      if (table instanceof CachedTable) return table;
      throw new Error(`"${this._name}" is not kept in the browser: its documents cannot be set`);
    }

    /** Takes the document in the form in which it was sent. Live queries hear of it with `invalidate`. */
    set(id: string, document: Readonly<Fields>): void {
      const decoded = fromJson(document);
      if (isFields(decoded)) this.#local.putQuietly(id, { ...decoded, _id: id });
    }

    /** Stores a document, or changes these fields of the present one and clears others. */
    resolveFieldsAndSet(id: string, fields: Readonly<Fields>, cleared: readonly string[] = []): void {
      const { _id, ...changes } = clone(fields);
      const present = this.#local.read(id);
      const $unset = Object.fromEntries(cleared.map((name) => [name, ""]));
      this.#local.putQuietly(
        id,
        present ? modify(present, { $set: changes, $unset }) : { ...changes, _id: id },
      );
      this.invalidate();
    }

    /** Lets live queries hear of all documents that were set, at once or soon. */
    invalidate(): void {
      this.#refresh();
    }

    /** Lets live queries hear of them at once, for whoever has set all that there is to come. */
    invalidateNow(): void {
      this.#refresh();
      this.#refresh.flush();
    }

    protected refreshQueries(): void {
      this.#local.announce();
    }
  };

export default settable;

export type Settable = ReturnType<typeof settable<CollectionClass>>;
