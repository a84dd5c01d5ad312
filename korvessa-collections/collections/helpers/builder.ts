import type { CollectionOptions } from "korvessa-platform/collection/collection";
import type { StoredCollection } from "korvessa-collections/collections/helpers/stored";

/**
 * The one instance of a collection class under a name. A second one under another name holds other documents, such
 * as the results of a search; with a fallback it shares that collection's offline documents.
 */
export default function builder<Made extends StoredCollection>(
  MadeBy: new (name: string, options: CollectionOptions) => Made,
  name: string,
  offlineCollectionFallback?: StoredCollection,
): Made {
  return new MadeBy(name, { offlineCollectionFallback });
}
