/** Loading this module keeps the search engine's indexes up to date, if there is an engine. Server only. */
import { ElasticSearchClient } from "korvessa-collections/elastic-search/elastic-search-client";
import type { ElasticSearchIndex } from "korvessa-collections/elastic-search/elastic-search-index";
import { ElasticSearchRegistry } from "korvessa-collections/elastic-search/elastic-search-registry";
import { searchStore } from "korvessa-collections/elastic-search/in-store/search-store";
import { noteChanges, putInQueue, sendQueue } from "korvessa-collections/elastic-search/queue";
import { AT_ONCE, sendFirst } from "korvessa-collections/elastic-search/send";
import { SyncElasticSearchType } from "korvessa-collections/elastic-search/sync-data";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { startup } from "korvessa-platform/startup";
import { eachInBatches, inBatches } from "korvessa-platform/store/batches";
import { currentStore } from "korvessa-platform/store/current";
import { schema } from "korvessa-platform/schema/schema";
import { multiSearch } from "korvessa-utilities/korvessa-statistics/query-statistics";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { chunk, get } from "korvessa-vendor/lodash";

const { ELASTIC_SEARCH_SYNC, ELASTIC_SEARCH_SEND } = JOB_TYPES;
const QUEUE = COLLECTIONS_NAMES.ELASTIC_SEARCH_SYNC_QUEUE;

const jobs = () => getCollection("jobs");

/** Answers false when the engine gives this reason for not doing what is asked. */
async function succeeds(request: Promise<unknown>, reason: string): Promise<boolean> {
  try {
    await request;
    return true;
  } catch (error) {
    if (get(error, "body.error.type") === reason) return false;
    throw error;
  }
}

/**
 * Sees to it that an index exists and gets all that is stored. The job that fills it stays as a sign that this store's
 * changes have reached the index ever since.
 */
async function prepare({ name }: ElasticSearchIndex): Promise<void> {
  const filling = { type: ELASTIC_SEARCH_SEND, "data.indexName": name };
  // It holds documents of which nobody has told it that they are gone.
  if (jobs().findOne({ ...filling, "data.isBehind": true }))
    await succeeds(ElasticSearchClient.deleteIndex({ index: name }), "index_not_found_exception");
  const isNew = await succeeds(
    ElasticSearchClient.createIndex({ index: name }),
    "resource_already_exists_exception",
  );
  if (!isNew && jobs().findOne({ ...filling, status: { $nin: ["failed", "cancelled"] } })) return;
  atomic(
    () => {
      jobs().remove(filling);
      jobs().create(ELASTIC_SEARCH_SEND, { indexName: name }, { retry: 5 });
    },
    { mayRepeat: true },
  );
}

let prepared: Promise<unknown> | undefined;

async function synchronize(job: Job): Promise<void> {
  if (!ElasticSearchClient.isConfigured) {
    await eachInBatches(currentStore(), QUEUE, {}, ({ _id }) => void getCollection(QUEUE).remove(_id));
    return;
  }
  prepared ??= Promise.all(ElasticSearchRegistry.indexes.map(prepare));
  try {
    await prepared;
  } catch (error) {
    prepared = undefined;
    throw error;
  }
  while (!endWhenEmpty(job)) {
    job.signal.throwIfAborted();
    await sendFirst();
  }
}

/**
 * As one step: whoever writes meanwhile either finds the job at work or starts the next one. There may be one each
 * second, so they leave no trace.
 */
const endWhenEmpty = (job: Job): boolean =>
  atomic(
    () => {
      if (getCollection(QUEUE).findOne({}, { fields: { _id: 1 } })) return false;
      jobs().remove(job._id);
      return true;
    },
    { mayRepeat: true },
  );

handleJobs(ELASTIC_SEARCH_SYNC, synchronize);

/** Queues all documents of an index. */
handleJobs(ELASTIC_SEARCH_SEND, async (job) => {
  const { indexName } = schema({ indexName: String }).parse(job.data);
  const index = ElasticSearchRegistry.getIndexByName(indexName);
  if (!index) throw new Error(`There is no search index ${indexName}`);
  const { collectionName } = index.getMainBinding();
  const type = SyncElasticSearchType.INSERT;
  const store = currentStore();
  for (const { _id: communityId } of getCollection(COLLECTIONS_NAMES.COMMUNITIES).find({}).fetch()) {
    job.signal.throwIfAborted();
    const selector = { communityId, removedAt: null };
    const found = await store.reader.find(collectionName, { selector, fields: { _id: 1 } });
    const parts = chunk(
      found.map(({ _id }) => _id),
      AT_ONCE,
    );
    await inBatches(store, parts, (ids) =>
      putInQueue([{ collectionName, indexName, communityId, type, ids }]),
    );
  }
});

multiSearch.provide((searches) =>
  ElasticSearchClient.isConfigured ? ElasticSearchClient.msearch(searches) : searchStore(searches),
);

/** Begins where the last process has ended. */
export function followStore(): void {
  prepared = undefined;
  if (ElasticSearchClient.isConfigured) currentStore().completeWith(noteChanges);
  // From now on the indexes miss what happens. Should there be an engine again, they are filled anew.
  else jobs().update({ type: ELASTIC_SEARCH_SEND }, { $set: { "data.isBehind": true } }, { multi: true });
  if (ElasticSearchClient.isConfigured || getCollection(QUEUE).findOne({})) sendQueue();
}

startup(followStore);
