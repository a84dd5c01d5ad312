import { compileSelector } from "korvessa-platform/documents/selector";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type { Change } from "korvessa-platform/live/change";

/** What a transaction has read of one collection. */
type Read = { readonly ids: Set<string>; readonly selectors: Selector[] };

/**
 * What a transaction has read, so that it can be told at its end whether others have changed any of it: the documents
 * that it was given, and those that would have been among them.
 */
export class ReadSet {
  readonly #collections = new Map<string, Read>();

  add(collection: string, selector: Selector | undefined, ids: readonly string[]): void {
    let read = this.#collections.get(collection);
    if (!read) this.#collections.set(collection, (read = { ids: new Set(), selectors: [] }));
    for (const id of ids) read.ids.add(id);
    if (selector) read.selectors.push(selector);
  }

  /**
   * Whether some of these documents belong to what was read. Those that were not among it are looked up together, where
   * they may have come to be.
   */
  areTouchedBy(
    changes: readonly Pick<Change, "collection" | "id">[],
    find: (collection: string, ids: readonly string[]) => readonly Document[],
  ): boolean {
    const doubtful = new Map<string, string[]>();
    for (const { collection, id } of changes) {
      const read = this.#collections.get(collection);
      if (read?.ids.has(id)) return true;
      if (!read || read.selectors.length === 0) continue;
      const ids = doubtful.get(collection);
      if (ids) ids.push(id);
      else doubtful.set(collection, [id]);
    }
    return [...doubtful].some(([collection, ids]) => {
      const matchers = (this.#collections.get(collection)?.selectors ?? []).map(compileSelector);
      return find(collection, ids).some((document) => matchers.some((matches) => matches(document).matches));
    });
  }
}
