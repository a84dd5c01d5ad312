/*
 * Answers searches from the store, in the shape of the engine's answer to `msearch`. `searchStore`
 * walks through headers and bodies and passes each body to `search`, which translates the query
 * twice: once into a selector for stored documents, and once into one for their descriptions. The
 * first may find too much but must not miss anything, since the second can only discard. `SOURCES`
 * says for each index where its documents lie and which of its fields the store can test directly.
 */
import { aggregate } from "korvessa-collections/elastic-search/in-store/aggregations";
import { type PathOf, toCondition } from "korvessa-collections/elastic-search/in-store/condition";
import { MeetingsIndex } from "korvessa-collections/elastic-search/indexes/meetings-index";
import { messagesOf, MessagesIndex } from "korvessa-collections/elastic-search/indexes/messages-index";
import { eventDescriber } from "korvessa-collections/elastic-search/indexes/system-event-index";
import { UsersESIndex } from "korvessa-collections/elastic-search/indexes/users-index";
import { SpareTime } from "korvessa-collections/elastic-search/spare-time";
import { compileSelector } from "korvessa-platform/documents/selector";
import type { Document, FieldChoice, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { currentStore } from "korvessa-platform/store/current";
import type { Searches } from "korvessa-utilities/korvessa-statistics/query-statistics";
import type { SearchAnswer, SearchBody } from "korvessa-utilities/korvessa-statistics/search";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  MEETINGS_ES_INDEX_NAME,
  MESSAGES_ES_INDEX_NAME,
  type SearchIndexName,
  SYSTEM_EVENT_ES_INDEX_NAME,
  USERS_ES_INDEX_NAME,
} from "korvessa-utilities/constants/search-indexes";
import { memoize } from "korvessa-vendor/lodash";

/** From which stored documents an index would be made. */
type Source = Readonly<{
  collectionName: CollectionName;
  /** Which of them. */
  selector: Selector;
  /** The fields by which the store itself can search. Most stand in the documents as in the index. */
  paths: Readonly<Record<string, ReturnType<PathOf>>>;
  /** What is read of a document when it has to be described. */
  fields?: FieldChoice;
  /** Answers what makes of each document of a few searches what the index would hold. */
  describer: () => (document: Document) => Readonly<Fields> | Promise<Readonly<Fields>>;
}>;

const named = (...names: readonly string[]): Record<string, string> =>
  Object.fromEntries(names.map((name) => [name, name]));

/**
 * This list serves both as the searchable paths and as the fields to read. `isStaff` is read as
 * well but has no path, so a condition on it cannot narrow the reading and rules out a plain
 * count.
 */
const eventFields = [
  "communityId",
  "eventDate",
  "type",
  "organizationId",
  "organizationIds",
  "personEventId",
  "fileId",
  "fileName",
];

/**
 * A path given as text promises that the stored value answers like the indexed one, because exact
 * queries are counted without describing anything. That is why `eventDate` may stand for
 * `createdAt`: the builds of meetings and messages copy it from there. A path that only comes
 * close has to be a function, which makes the condition inexact.
 */
const SOURCES: Readonly<Record<SearchIndexName, Source>> = {
  [USERS_ES_INDEX_NAME]: {
    collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES,
    selector: { removedAt: null, "membership.isKorvessaAdmin": { $ne: true } },
    paths: {
      ...named("communityId", "labelsIds", "createdAt"),
      firstRegisteredAt: "membership.firstRegisteredAt",
    },
    describer: () => UsersESIndex.build,
  },
  [MEETINGS_ES_INDEX_NAME]: {
    collectionName: COLLECTIONS_NAMES.MEETINGS,
    selector: { removedAt: null },
    paths: { ...named("communityId", "isPrivate", "canceledAt", "removedAt"), eventDate: "createdAt" },
    // `build` is handed over without its index and called as a plain function, so it must not use
    // `this`.
    describer: () => MeetingsIndex.build,
  },
  [MESSAGES_ES_INDEX_NAME]: {
    collectionName: COLLECTIONS_NAMES.MESSAGES,
    selector: { removedAt: null },
    paths: {
      ...named("communityId", "isPrivate", "isRoot"),
      eventDate: "createdAt",
      organizationIds: messagesOf,
    },
    describer: () => MessagesIndex.build,
  },
  [SYSTEM_EVENT_ES_INDEX_NAME]: {
    collectionName: COLLECTIONS_NAMES.SYSTEM_EVENTS,
    selector: {},
    paths: named(...eventFields),
    fields: Object.fromEntries([...eventFields, "isStaff"].map((name) => [name, 1])),
    describer: eventDescriber,
  },
};

const toAnswer = (count: number, aggregations: Fields = {}): SearchAnswer => ({
  hits: { total: { value: count } },
  aggregations,
});

async function search(
  index: SearchIndexName,
  { query, aggs }: SearchBody,
  describe: ReturnType<Source["describer"]>,
): Promise<SearchAnswer> {
  const { collectionName, selector, paths, fields } = SOURCES[index];
  // A field without a path drops out of the selector and makes it inexact. A meeting query for
  // `communityId` and `isPrivate: false` stays exact and becomes an equality and `{ $ne: true }`;
  // one that adds `staffIds` still narrows by those two but has to describe what it finds.
  const narrowed = toCondition(query, (field) => paths[field]);
  const wanted = { selector: { $and: [selector, narrowed.selector] }, fields };
  const { reader } = currentStore();
  // Aggregations need the descriptions even when the selector is exact, so only a bare total can
  // be left to the store.
  if (narrowed.isExact && !aggs) return toAnswer(await reader.count(collectionName, wanted));

  // Here each field stands for itself, as descriptions use the names of the index. This selector
  // settles what the first one left open.
  const matches = compileSelector(toCondition(query, (field) => field).selector);
  const found: Readonly<Fields>[] = [];
  const spareTime = new SpareTime();
  for (const document of await reader.find(collectionName, wanted)) {
    await spareTime.next();
    const described = await describe(document);
    // The id is lent for the comparison only; what goes on to the aggregations is the description
    // as it was built.
    if (matches({ ...described, _id: document._id }).matches) found.push(described);
  }
  return toAnswer(found.length, aggregate(found, aggs));
}

/**
 * Answers from the stored documents what a search engine would from its indexes. What the store can count itself, its
 * reading thread does; for the rest the documents that may matter are described here, in short turns.
 */
export async function searchStore({ body }: Searches): Promise<{ body: { responses: SearchAnswer[] } }> {
  const responses: SearchAnswer[] = [];
  // Searches of one call that ask the same index share a describer, and the next call makes a new
  // one, so nothing a describer remembers outlives the call.
  const describerOf = memoize((name: SearchIndexName) => SOURCES[name].describer());
  let index: SearchIndexName | undefined;
  for (const entry of body) {
    // A header holds for the bodies after it until the next header comes. Responses keep the order
    // of the bodies, and a body before the first header gets none.
    if ("index" in entry) ({ index } = entry);
    else if (index) responses.push(await search(index, entry, describerOf(index)));
  }
  return { body: { responses } };
}
