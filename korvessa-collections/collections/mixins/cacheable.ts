/*
 * Stores the ids that each query found, keyed by selector and options, and answers repeated
 * queries from them. The documents themselves are read afresh whenever a cursor is fetched, so
 * only the choice and order of ids is remembered. Writes through `add`, `write` and `erase`, as
 * well as `refreshQueries`, empty the map and then announce the change to those who depend on a
 * cursor.
 */
import type { FindOptions, NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import { Cursor } from "korvessa-platform/collection/cursor";
import type { UpdateResult } from "korvessa-platform/collection/table";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";
import { Dependency } from "korvessa-platform/reactivity/computation";
import type { Settable } from "korvessa-collections/collections/mixins/settable";
import { contentKey } from "korvessa-utilities/common/cache";

/** An answer whose documents are known, but may have changed in themselves since. */
class KnownCursor<Found> extends Cursor<Found> {
  constructor(
    { table, query, transform }: Cursor<Found>,
    readonly ids: readonly string[],
    readonly depend: () => void,
  ) {
    super(table, query, transform);
  }

  /**
   * Reads the documents by id and puts them back in the remembered order, which `$in` does not
   * promise. For ids b, a the table may give a, b; the map restores b, a. An id without a document
   * is left out.
   */
  override documents(): Document[] {
    this.depend();
    const documents = this.table.find({ selector: { _id: { $in: this.ids } } });
    const byId = new Map(documents.map((document) => [document._id, document]));
    return this.ids.flatMap((id) => byId.get(id) ?? []);
  }

  /**
   * Takes the number from the ids without reading documents, but still registers the dependency.
   */
  override count(): number {
    this.depend();
    return this.ids.length;
  }
}

/** Remembers which documents a question has found, until something is written. `noCache` asks anew. */
const cacheable = <Base extends Settable>(base: Base) =>
  class Cacheable extends base {
    readonly #known = new Map<string, readonly string[]>();
    readonly #dependency = new Dependency();

    override find(
      selector?: Selector | string | null,
      { noCache, ...options }: FindOptions = {},
    ): Cursor<this["record"]> {
      // `noCache` has been taken out of the options by now, so it reaches neither the query below
      // nor the key.
      const cursor = super.find(selector, options);
      if (noCache) return cursor;
      const key = contentKey([selector, options]);
      // An empty list is a remembered answer too: `??` asks the table only when the key is
      // unknown.
      const ids = this.#known.get(key) ?? this.table.find(cursor.query).map(({ _id }) => _id);
      this.#known.set(key, ids);
      return new KnownCursor(cursor, ids, () => this.#dependency.depend());
    }

    /**
     * Empties the map without telling dependents; `#forget` does both.
     */
    cleanCache(): void {
      this.#known.clear();
    }

    /**
     * The map is cleared first, so that whoever asks again on the change does not get the old ids.
     */
    #forget(): void {
      this.cleanCache();
      this.#dependency.changed();
    }

    protected override refreshQueries(): void {
      super.refreshQueries();
      this.#forget();
    }

    protected override add(document: NewDocument, options: WriteOptions): string {
      // The write comes before the forgetting; the other way round, a query in between could store
      // the old answer again. A write that throws forgets nothing.
      const id = super.add(document, options);
      this.#forget();
      return id;
    }

    protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
      const result = super.write(selector, modifier, options);
      this.#forget();
      return result;
    }

    protected override erase(selector: Selector, options: WriteOptions): number {
      const count = super.erase(selector, options);
      this.#forget();
      return count;
    }
  };

export default cacheable;

export type Cacheable = ReturnType<typeof cacheable<Settable>>;
