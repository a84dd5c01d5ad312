import { CachedTable } from "korvessa-platform/cache/cached-table";
import type { Collection } from "korvessa-platform/collection/collection";
import { findCollection, getCollection, registeredCollections } from "korvessa-platform/collection/registry";
import { currentTables } from "korvessa-platform/collection/tables";
import type { Document } from "korvessa-platform/documents/types";
import { notePreloaded } from "korvessa-utilities/lib/fast-methods/preloaded";

/** What stands in for a collection while there is no connection. Its documents are this page's own. */
type Mirror = Collection & Readonly<{ invalidateNow(): void; cleanCache(): void }>;

const isMirror = (value: unknown): value is Mirror =>
  typeof value === "object" && value !== null && "invalidateNow" in value && "cleanCache" in value;

const mirrorOf = (collection: Collection | undefined): Mirror | undefined =>
  collection && "cache" in collection && isMirror(collection.cache) ? collection.cache : undefined;

function put(mirror: Mirror, documents: Iterable<Document>): void {
  const { table } = mirror;
  if (!(table instanceof CachedTable)) return;
  for (const document of documents) table.putQuietly(document._id, document);
  mirror.cleanCache();
  table.announce();
  mirror.invalidateNow();
}

/**
 * The documents that the connection has brought to this page, by the collection that keeps them offline. What a search
 * has found of a document may lack fields, also within others, which the collection itself has.
 */
export function documentsOfPage(): Map<string, Document[]> {
  const found = new Map<string, Map<string, Document>>();
  for (const collection of registeredCollections()) {
    const name = mirrorOf(collection)?._name;
    const { table } = collection;
    if (!name || !(table instanceof CachedTable)) continue;
    const byId = found.get(name) ?? new Map<string, Document>();
    for (const { __noReset, ...document } of table.select({ selector: {} })) {
      const other = byId.get(document._id);
      byId.set(
        document._id,
        collection._name === name ? { ...other, ...document } : { ...document, ...other },
      );
    }
    if (byId.size > 0) found.set(name, byId);
  }
  return new Map([...found].map(([name, byId]) => [name, [...byId.values()]]));
}

/** What is there of these collections without a connection. */
export const mirroredDocuments = (names: readonly string[]): Map<string, Document[]> =>
  new Map(names.map((name) => [name, mirrorOf(findCollection(name))?.table.find({ selector: {} }) ?? []]));

/** Makes these the only documents that are there without a connection. */
export function replaceMirrored(documents: ReadonlyMap<string, readonly Document[]>): void {
  for (const mirror of new Set(registeredCollections().flatMap((one) => mirrorOf(one) ?? []))) {
    const { table } = mirror;
    if (table instanceof CachedTable)
      for (const { _id } of table.select({ selector: {} })) table.putQuietly(_id, undefined);
    put(mirror, documents.get(mirror._name ?? "") ?? []);
  }
}

/** Adds documents of the device. What the page had was newer: those fields stay. */
export async function addMirrored(name: string, documents: readonly Document[]): Promise<void> {
  const mirror = mirrorOf(await whenLoaded(name));
  const table = mirror?.table;
  if (!mirror || !(table instanceof CachedTable)) return;
  put(
    mirror,
    documents.map((document) => ({ ...document, ...table.read(document._id) })),
  );
}

/**
 * Fills a page that has never been connected. Not everything asks for the mirrors, and when the connection comes the
 * screens go on with these until it has brought newer ones.
 */
export function fillPage(name: string, documents: readonly Document[]): void {
  const table = currentTables().open(name);
  if (!(table instanceof CachedTable)) return;
  const missing = documents.filter(({ _id }) => !table.read(_id));
  for (const document of missing) table.putQuietly(document._id, { ...document, __noReset: true });
  table.announce();
  notePreloaded(
    name,
    missing.map(({ _id }) => _id),
  );
}

/** The code of a collection may still be on its way. */
async function whenLoaded(name: string): Promise<Collection | undefined> {
  try {
    return getCollection(name);
  } catch (thrown) {
    if (!(thrown instanceof Promise)) return undefined;
    await thrown;
    return findCollection(name);
  }
}

export const removeMirrored = (name: string, id: string): void => {
  mirrorOf(findCollection(name))?.table.remove({ _id: id });
};
