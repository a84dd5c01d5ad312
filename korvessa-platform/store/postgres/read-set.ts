import { compileSelector } from "korvessa-platform/documents/selector";
import type { Document, Selector } from "korvessa-platform/documents/types";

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

  /** Whether a document that others have written since belongs to what was read. It is looked at only when it must be. */
  isTouchedBy(collection: string, id: string, find: () => Document | undefined): boolean {
    const read = this.#collections.get(collection);
    if (!read) return false;
    if (read.ids.has(id)) return true;
    const after = read.selectors.length > 0 ? find() : undefined;
    return after !== undefined && read.selectors.some((selector) => compileSelector(selector)(after).matches);
  }
}
