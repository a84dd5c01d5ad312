import { DocumentCollection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { type Fields, stringify } from "korvessa-platform/ejson";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isOnline } from "korvessa-utilities/lib/offline/offline";
import { ownPersonId } from "korvessa-utilities/lib/scope/client-scope";
import { SEARCH_RESULTS, type SearchResult } from "korvessa-utilities/lib/search-result";
import { uniq } from "korvessa-vendor/lodash";
import { md5 } from "korvessa-vendor/js-md5";

const SearchResults = new DocumentCollection<SearchResult>(SEARCH_RESULTS);

/** Where searches leave what they find. */
const FOUND_IN = new Map<string, CollectionName>([
  [COLLECTIONS_NAMES.MEETINGS, COLLECTIONS_NAMES.MEETINGS_SEARCH],
  [COLLECTIONS_NAMES.MESSAGES, COLLECTIONS_NAMES.MESSAGES_SEARCH],
  [COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES, COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES_SEARCH],
  [COLLECTIONS_NAMES.PEOPLE_PROFILES, COLLECTIONS_NAMES.PEOPLE_PROFILES_SEARCH],
  [COLLECTIONS_NAMES.RESOURCES_LOCATIONS, COLLECTIONS_NAMES.RESOURCES_LOCATIONS_SEARCH],
]);

/** The collections in which a search of one may have left its records. */
export const placesOf = (collection: CollectionName): readonly CollectionName[] => [
  collection,
  FOUND_IN.get(collection) ?? collection,
];

/**
 * The id that the answer to a question is to have. Equal questions share it, also when each asker names themselves: the
 * server works out once what thousands of them have in common.
 */
export function resultIdOf(publicationName: string, terms: Readonly<Fields>): string {
  const { personId } = terms;
  const asked = personId && personId === ownPersonId() ? { ...terms, personId: "own" } : terms;
  return md5(stringify([publicationName, asked]));
}

/** The documents of these ids, in this order. The first collection that has one gives it. */
export function findInOrder<Name extends CollectionName>(
  ids: readonly string[],
  collections: readonly Name[],
): RecordIn<Name>[];
export function findInOrder(ids: readonly string[], collections: readonly CollectionName[]): unknown[] {
  const found = new Map<string, unknown>();
  for (const name of collections) {
    const missing = ids.filter((id) => !found.has(id));
    if (missing.length === 0) break;
    const cursor = getCollection(name).find({ _id: { $in: missing } });
    for (const document of cursor.documents()) found.set(document._id, cursor.transform(document));
  }
  return ids.flatMap((id) => found.get(id) ?? []);
}

/** What the server has found for these questions, one after the other; nothing while it has answered none. */
export function findResults(resultIds: readonly string[]): string[] | undefined {
  const answers = resultIds.flatMap((id) => SearchResults.findOne(id) ?? []);
  return answers.length > 0 ? uniq(answers.flatMap(({ ids }) => ids)) : undefined;
}

/**
 * What a list shows of these ids, or what the browser finds itself while the server has not answered. Without a
 * connection its answer does not know what was written since: then the browser's own find counts, unless it lacks some.
 */
export function answeredOrOwn(
  ids: readonly string[] | undefined,
  collections: readonly CollectionName[],
  findHere: () => unknown[],
): unknown[] {
  if (!ids) return findHere();
  const answered: unknown[] = findInOrder(ids, collections);
  if (isOnline({ reactive: true, callerName: "lists" })) return answered;
  const own = findHere();
  return own.length < answered.length ? answered : own;
}
