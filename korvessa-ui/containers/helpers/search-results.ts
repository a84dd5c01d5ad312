import { DocumentCollection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { stringify } from "korvessa-platform/ejson";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import { ManagedHandle } from "korvessa-utilities/lib/ddp/subscription-manager";
import type Subscriber from "korvessa-utilities/lib/ddp/subscriber";
import { SEARCH_RESULTS, type SearchResult } from "korvessa-utilities/lib/search-result";
import { partition } from "korvessa-vendor/lodash";
import { md5 } from "korvessa-vendor/js-md5";

const SearchResults = new DocumentCollection<SearchResult>(SEARCH_RESULTS);

/** The id that the answer to a list's question is to have. Equal questions share it. */
export const resultIdOf = (publicationName: string, terms: object): string =>
  md5(stringify([publicationName, terms]));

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

/** What the server has found; nothing while that is not known. */
export function findResult(
  resultId: string | undefined,
  collections: readonly CollectionName[],
): unknown[] | undefined {
  const ids = resultId === undefined ? undefined : SearchResults.findOne(resultId)?.ids;
  return ids && findInOrder(ids, collections);
}

export type Search = Readonly<{
  resultId: string;
  /** Tells searches apart whatever page is open. */
  filter: string;
  limit: unknown;
  subscriber: Subscriber;
}>;

/** Ends a search at once, unless somebody else has the same. */
function end({ subscriber }: Search): void {
  subscriber.stop();
  for (const subscription of subscriber.subscriptions)
    if (subscription instanceof ManagedHandle && subscription.shared.isUnused) subscription.stopNow();
}

/** The searches that one list has begun. Those that are not ended here are kept for a while. */
export class Searches {
  #begun: readonly Search[] = [];

  /** Answers the search before this one, if that goes on. */
  begin(search: Search, isOver: (earlier: Search) => boolean): Search | undefined {
    const earlier = this.#begun.filter(({ resultId }) => resultId !== search.resultId);
    const [over, going] = partition(earlier, isOver);
    over.forEach(end);
    this.#begun = [...going, search];
    return going.at(-1);
  }

  end(): void {
    this.#begun.forEach(end);
    this.#begun = [];
  }
}
