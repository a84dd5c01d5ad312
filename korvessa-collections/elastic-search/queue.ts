/*
 * Turns writes to the store into entries of the sync queue and makes sure that a job will work
 * them off. noteChanges asks each relation of a changed collection what the change means for its
 * index, merges equal entries and hands them to putInQueue, which stores them and calls sendQueue.
 * Entries hold ids and not contents, so the documents are read when they are sent.
 */
import { ElasticSearchRegistry } from "korvessa-collections/elastic-search/elastic-search-registry";
import type { ElasticSearchRelation } from "korvessa-collections/elastic-search/elastic-search-relation";
import {
  type SyncElasticSearchData,
  SyncElasticSearchType,
} from "korvessa-collections/elastic-search/sync-data";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { equals } from "korvessa-platform/ejson";
import type { JobStatus } from "korvessa-platform/jobs/job-document";
import type { Change } from "korvessa-platform/live/change";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { uniq } from "korvessa-vendor/lodash";

const type = JOB_TYPES.ELASTIC_SEARCH_SYNC;
/**
 * A running job counts too: it ends only once it finds the queue empty, so it still meets new
 * entries.
 */
const UNFINISHED: readonly JobStatus[] = ["waiting", "ready", "running"];

/** In milliseconds: what is written at about the same time is sent together. */
const GATHERING = 1000;
/** How soon an engine that is away is asked again. */
const PAUSE = 30_000;

export type Waiting = Omit<SyncElasticSearchData, "createdAt" | "updatedAt">;

/** Has the queue sent, unless somebody is about to. */
export function sendQueue(): void {
  const jobs = getCollection("jobs");
  if (!jobs.findOne({ type, status: { $in: UNFINISHED } }))
    jobs.create(type, {}, { delay: GATHERING, retry: { wait: PAUSE } });
}

export function putInQueue(waiting: readonly Waiting[]): void {
  if (waiting.length === 0) return;
  for (const entry of waiting) getCollection(COLLECTIONS_NAMES.ELASTIC_SEARCH_SYNC_QUEUE).insert(entry);
  sendQueue();
}

const isThere = (document: Document | undefined): document is Document =>
  document !== undefined && !document["removedAt"];

/** What has happened, as far as the index is concerned: a removed document may still be stored. */
function kindOf(relation: ElasticSearchRelation, { before, after }: Change) {
  // Setting removedAt gives DELETE, as before was there and after is not. Erasing that record
  // later gives nothing, as neither side counts as there.
  if (!isThere(after)) return isThere(before) ? SyncElasticSearchType.DELETE : undefined;
  if (!isThere(before)) return SyncElasticSearchType.INSERT;
  // A change to a field that the relation doesn't name leaves the index alone.
  const isSame = relation.getFields().every((field) => equals(before[field], after[field]));
  return isSame ? undefined : SyncElasticSearchType.UPDATE;
}

function toWaiting(relation: ElasticSearchRelation, change: Change): Waiting | undefined {
  const { collection: collectionName, id, before, after } = change;
  const { index } = relation;
  const kind = kindOf(relation, change);
  const communityId = textOf(after ?? before, "communityId");
  if (!kind || !communityId || !index || !relation.hasName(collectionName)) return undefined;
  // An erased record beside the main one, such as a message's status, becomes an UPDATE of the
  // main documents it belonged to. All other changes are queued under the record's own id.
  const { name: indexName } = index;
  if (after || !before || !relation.getIds)
    return { collectionName, indexName, communityId, type: kind, ids: [id] };
  // Nobody could say later what the record belonged to.
  const ids = [...relation.getIds({ ...before, id })];
  const main = index.getMainBinding().collectionName;
  return ids.length > 0
    ? { collectionName: main, indexName, communityId, type: SyncElasticSearchType.UPDATE, ids }
    : undefined;
}

/**
 * Bindings by collection, kept because every written change asks for them.
 */
const relations = new Map<string, readonly ElasticSearchRelation[]>();

function relationsOf(collection: string): readonly ElasticSearchRelation[] {
  const known = relations.get(collection) ?? ElasticSearchRegistry.getBindingsByName(collection);
  relations.set(collection, known);
  return known;
}

/** Queues what a transaction has written and an index holds, as a part of that transaction. */
export function noteChanges(changes: readonly Change[]): void {
  const waiting = new Map<string, Waiting>();
  for (const change of changes)
    for (const relation of relationsOf(change.collection)) {
      const entry = toWaiting(relation, change);
      if (!entry) continue;
      const { ids, ...kind } = entry;
      // The key consists of collection, index, community and type. Both literals in toWaiting list
      // these in the same order, which the key depends on. Two updated profiles of one community
      // thus become one entry with two ids.
      const key = Object.values(kind).join();
      waiting.set(key, { ...kind, ids: uniq([...(waiting.get(key)?.ids ?? []), ...ids]) });
    }
  putInQueue([...waiting.values()]);
}
