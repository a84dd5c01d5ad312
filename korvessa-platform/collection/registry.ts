import type { Collection } from "korvessa-platform/collection/collection";

/**
 * The type of each collection by its name. The module that defines a collection adds its line, so that
 * whoever asks for it by name gets its operations and records, without importing the module:
 *
 *     declare module "korvessa-platform/collection/registry" {
 *       interface Collections { meetings: MeetingsCollection }
 *     }
 */
export interface Collections {
  [name: string]: Collection;
}

/**
 * Every collection by name. Collections refer to each other in circles, so nobody imports another one's
 * instance at the top of a module: the function that needs it asks here.
 */
const collections = new Map<string, Collection>();

/** A later collection of the same name takes the place of the earlier one. */
export function registerCollection(name: string, collection: Collection): void {
  collections.set(name, collection);
}

const isNamed = <Name extends keyof Collections>(
  name: Name,
  collection: Collection | undefined,
): collection is Collections[Name] => collection?._name === name;

export function findCollection<Name extends keyof Collections>(name: Name): Collections[Name] | undefined {
  const collection = collections.get(String(name));
  return isNamed(name, collection) ? collection : undefined;
}

/** Fetches the module that defines a collection; answers nothing when there is none, or it is there already. */
export type CollectionLoader = (name: string) => Promise<void> | undefined;

let load: CollectionLoader = () => undefined;

/** In the browser the code of a collection may come when somebody first asks for it. */
export function loadCollectionsBy(loader: CollectionLoader): void {
  load = loader;
}

/**
 * The collection of that name. While its code is on the way, the promise of its arrival is thrown: containers and
 * the `Suspense` around a page wait for it and ask again.
 */
export function getCollection<Name extends keyof Collections>(name: Name): Collections[Name] {
  const collection = findCollection(name);
  if (!collection) throw load(String(name)) ?? new Error(`There is no collection "${name}"`);
  return collection;
}

/**
 * For work outside of drawing, which nobody begins anew: when the code of a collection is on its way, the work
 * starts again once it has come. It must ask for its collections before it changes anything.
 */
export function withCollections(work: () => void): void {
  try {
    work();
  } catch (missing) {
    if (!(missing instanceof Promise)) throw missing;
    void missing.then(() => withCollections(work));
  }
}

export const registeredCollections = (): Collection[] => [...collections.values()];
