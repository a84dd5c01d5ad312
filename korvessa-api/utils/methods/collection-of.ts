import type { Collection } from "korvessa-platform/collection/collection";
import { type Collections, findCollection } from "korvessa-platform/collection/registry";

/** Methods name their collections, so that a page which can call one need not load all that it works on. */
export type NamedCollection = Collection | string;

export class CollectionNotHereError extends Error {
  override readonly name = "CollectionNotHereError";
}

/** The collection with its own operations, for steps that run in the browser too. */
export function collectionHere<Name extends keyof Collections>(name: Name): Collections[Name] {
  const collection = findCollection(name);
  if (!collection) throw new CollectionNotHereError(`There is no collection "${name}"`);
  return collection;
}

export function collectionOf(named: NamedCollection): Collection {
  if (typeof named !== "string") return named;
  const collection = findCollection(named);
  if (!collection) throw new CollectionNotHereError(`There is no collection "${named}"`);
  return collection;
}
