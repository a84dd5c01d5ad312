import { ElasticSearchClient } from "korvessa-collections/elastic-search/elastic-search-client";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Migration } from "korvessa-platform/store/migrations";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { MESSAGES_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";

/** Private messages count for both booths now. Without the job that has filled it, the index is filled again. */
export const countOwnMessages: Migration = {
  number: 20,
  name: "count a booth's own messages in the search engine too",
  run() {
    if (!ElasticSearchClient.isConfigured) return;
    const filling = { type: JOB_TYPES.ELASTIC_SEARCH_SEND, "data.indexName": MESSAGES_ES_INDEX_NAME };
    getCollection("jobs").remove({ ...filling, "data.isBehind": { $ne: true } });
  },
};
