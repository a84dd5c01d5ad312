import { Cache } from "korvessa-platform/cache/cache";
import { receiveInto } from "korvessa-platform/client/default";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { replacingPreloaded } from "korvessa-utilities/lib/fast-methods/preloaded";

/** Makes the place for what the server sends. Everything in the page reads its documents from there. */
export function openCache(): void {
  const cache = new Cache();
  keepDocumentsIn(cache);
  receiveInto(replacingPreloaded(cache.replicas));
}
