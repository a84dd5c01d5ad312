/*
 * Defines the stored collection that holds the entries of the search queue and creates its single
 * shared instance. The schema comes from sync-data, and each record read is a SyncElasticSearch.
 * Queue and sender reach it through getCollection by name.
 */
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { SyncElasticSearchDataSchema } from "korvessa-collections/elastic-search/sync-data";
import { mix } from "korvessa-collections/helpers/mix";
import SyncElasticSearch from "korvessa-collections/models/elastic-search-sync";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What the search index has yet to learn. */
class ElasticSearchSync extends mix(
  stored({
    name: COLLECTIONS_NAMES.ELASTIC_SEARCH_SYNC_QUEUE,
    schema: SyncElasticSearchDataSchema,
    record: SyncElasticSearch,
  }),
  aggregatable,
  hooks,
  common,
  persistable,
  queryable2(),
  timestampable,
) {}

/**
 * This adds to types alone: getCollection can then tell what it returns for this name. Nothing of
 * it exists at run time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "elastic-search-sync-queue": ElasticSearchSync;
  }
}

export const ElasticSearchSyncCollection = new ElasticSearchSync();
