import {
  ElasticSearchClient,
  type SavedDocument,
} from "korvessa-collections/elastic-search/elastic-search-client";
import type { ElasticSearchIndex } from "korvessa-collections/elastic-search/elastic-search-index";
import { ElasticSearchRegistry } from "korvessa-collections/elastic-search/elastic-search-registry";
import { SpareTime } from "korvessa-collections/elastic-search/spare-time";
import type SyncElasticSearch from "korvessa-collections/models/elastic-search-sync";
import { getCollection } from "korvessa-platform/collection/registry";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { chunk, groupBy } from "korvessa-vendor/lodash";

/** So many entries are taken at once, and so many documents go in one request. */
const ENTRIES = 200;
export const AT_ONCE = 500;

/** Too many requests: the engine wants to be asked again. */
const TOO_MANY = 429;

const queue = () => getCollection(COLLECTIONS_NAMES.ELASTIC_SEARCH_SYNC_QUEUE);

/** The first that wait: not many more documents than go in one request. */
function takeFirst(): SyncElasticSearch[] {
  let count = 0;
  const entries = queue()
    .find({}, { sort: { createdAt: 1 }, limit: ENTRIES })
    .fetch();
  return entries.filter(({ ids }, place) => {
    count += ids.length;
    return place === 0 || count <= AT_ONCE;
  });
}

/** The index's documents that have to be made anew. */
function idsFor(index: ElasticSearchIndex, { collectionName, ids }: SyncElasticSearch): readonly string[] {
  const relation = index.getBindingByName(collectionName);
  const { getIds } = relation ?? {};
  if (!relation || !getIds) return ids;
  const records = relation.getCollection().table.find({ selector: { _id: { $in: ids } } });
  return records.flatMap((record) => getIds({ ...record, id: record._id }));
}

/** A document that the engine cannot take would hold up all others for ever: it is named and left out. */
async function save(index: string, body: readonly SavedDocument[]): Promise<void> {
  const { items } = (await ElasticSearchClient.save({ data: { index, body } })).body;
  for (const { index: outcome } of items) {
    if (!outcome?.error) continue;
    const { _id, status, error } = outcome;
    const reason = `The search index ${index} refused the document ${_id}: ${error.reason ?? error.type}`;
    if (status === TOO_MANY || status >= 500) throw new Error(reason);
    _console.error(reason);
  }
}

async function bringInLine(index: ElasticSearchIndex, ids: readonly string[]): Promise<void> {
  const present: SavedDocument[] = [];
  const gone: string[] = [];
  const spareTime = new SpareTime();
  for (const id of ids) {
    await spareTime.next();
    const document = await ElasticSearchRegistry.buildIndex(index, id);
    if (document) present.push(document);
    else gone.push(id);
  }
  if (present.length > 0) await save(index.name, present);
  if (gone.length > 0)
    await ElasticSearchClient.deleteByQuery({
      index: index.name,
      query: { query: { ids: { values: gone } } },
    });
}

/**
 * Brings the indexes in line with the first changes of the queue: whatever has happened to a document, what is stored
 * now is sent. Only then do the entries go.
 */
export async function sendFirst(): Promise<void> {
  const entries = takeFirst();
  for (const [name, some] of Object.entries(groupBy(entries, "indexName"))) {
    const index = ElasticSearchRegistry.getIndexByName(name);
    if (!index) continue;
    const ids = new Set(some.flatMap((entry) => idsFor(index, entry)));
    for (const part of chunk([...ids], AT_ONCE)) await bringInLine(index, part);
  }
  queue().remove({ _id: { $in: entries.map(({ _id }) => _id) } });
}
