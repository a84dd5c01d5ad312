/*
 * Defines the collection that keeps entries about removed items, with queries of its own for
 * reading them. The mix is short: storage, the Redis namespace and the queries. The hooks, common
 * and timestampable mixins are not among them, so do not count on their abilities here.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { mix } from "korvessa-collections/helpers/mix";
import * as removedItemsQueries from "korvessa-collections/query-builders/offline/removed-items";
import removedItemsSchema from "korvessa-schema/models/offline/removed-items";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What was removed, for phones that were away. */
class RemovedItemsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.OFFLINE_REMOVED_ITEMS,
    schema: removedItemsSchema,
  }),
  redisNamespaceble,
  queryable2(removedItemsQueries),
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "offline-removedItems": RemovedItemsCollection;
  }
}

export default builder(RemovedItemsCollection, COLLECTIONS_NAMES.OFFLINE_REMOVED_ITEMS);
