import type { Collection } from "korvessa-platform/collection/collection";
import { findCollection } from "korvessa-platform/collection/registry";

/** Methods name their collections, so that a page which can call one need not load all that it works on. */
export type NamedCollection = Collection | string;

export class CollectionNotHereError extends Error {
  override readonly name = "CollectionNotHereError";
}

export function collectionOf(named: NamedCollection): Collection {
  if (typeof named !== "string") return named;
  const collection = findCollection(named);
  if (!collection) throw new CollectionNotHereError(`There is no collection "${named}"`);
  return collection;
}
