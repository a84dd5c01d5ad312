import { SyncElasticSearchDataSchema } from "korvessa-collections/elastic-search/sync-data";
import { recordOf } from "korvessa-collections/models/record";

/** Documents that have changed and of which the search index does not know yet. */
export default class SyncElasticSearch extends recordOf(SyncElasticSearchDataSchema) {}
