import { bringCollection } from "korvessa-collections/collections/on-demand";
import { Cache } from "korvessa-platform/cache/cache";
import { receiveInto } from "korvessa-platform/client/default";
import { loadCollectionsBy } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";

/** Makes the place for what the server sends. Everything in the page reads its documents from there. */
export function openCache(): void {
  const cache = new Cache();
  keepDocumentsIn(cache);
  receiveInto(cache.replicas);
  loadCollectionsBy(bringCollection);
}
