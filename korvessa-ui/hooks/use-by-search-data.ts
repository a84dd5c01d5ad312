import { stringify } from "korvessa-platform/ejson";
import { type RecordIn, queryable } from "korvessa-ui/containers/helpers/container";
import { OpenedPages, type Page } from "korvessa-ui/containers/helpers/opened-pages";
import {
  answeredOrOwn,
  findResults,
  placesOf,
  resultIdOf,
} from "korvessa-ui/containers/helpers/search-results";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import { subscribeMethodWithSubscriber } from "korvessa-utilities/lib/ddp/method-poll-data/subscribe-with-method";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { subscribeExpireIn } from "korvessa-utilities/lib/ddp/subscribe-expire-in";
import { isEmpty, omit } from "korvessa-vendor/lodash";
import { useState } from "korvessa-vendor/react";

type SomeTerms = Readonly<Record<string, unknown>>;
type GetTerms = () => SomeTerms | null | undefined | void;

export type BySearchOptions<Name extends CollectionName> = Readonly<{
  collection: Name;
  subscriptionName: string;
  getDefaultTerms?: GetTerms;
  getFilterTerms?: GetTerms;
  getSearchTerms?: GetTerms;
  getPaginationTerms?: GetTerms;
  /** The named query by which the browser finds what it has itself. */
  findBy?: string;
  /** Where the publication leaves what a search finds, if that is apart from the other documents. */
  searchCollection?: CollectionName;
  /** Finds there by the named query too, instead of taking all. */
  searchFindBy?: boolean;
  /** Minutes for which an unused subscription is kept. */
  expiresIn?: number;
  /** Fetches with a method instead of subscribing. */
  useSubAsMethod?: boolean;
  /** Terms that count more than all others. */
  options?: SomeTerms;
  /** Nothing is brought while this answers false. */
  shouldRun?: () => boolean;
}>;

type Fetched<Name extends CollectionName> = Readonly<{
  isLoading?: boolean;
  dataFetched?: RecordIn<Name>[];
}>;

const none: GetTerms = () => undefined;

/**
 * What a list shows, in the server's order: all pages that were opened since the last search. A search ends when
 * another one begins.
 */
export function useBySearchData<const Name extends CollectionName>(
  options: BySearchOptions<Name>,
): Fetched<Name>;
export function useBySearchData({
  collection,
  subscriptionName,
  getDefaultTerms = none,
  getFilterTerms = none,
  getSearchTerms = none,
  getPaginationTerms = none,
  findBy = "search",
  searchCollection,
  searchFindBy = false,
  expiresIn,
  useSubAsMethod: isFetched = false,
  options,
  shouldRun = () => true,
}: BySearchOptions<CollectionName>): Readonly<{ isLoading?: boolean; dataFetched?: unknown[] }> {
  const [opened] = useState(() => new OpenedPages());
  const paging = getPaginationTerms() ?? {};
  const search = getSearchTerms() ?? {};
  const terms: SomeTerms = { ...getDefaultTerms(), ...getFilterTerms(), ...paging, ...search, ...options };
  const isWanted = shouldRun();

  const subscribeTo = (page: Page) => {
    if (isFetched) return subscribeMethodWithSubscriber(subscriptionName, page.terms);
    const wanted = { ...page.terms, resultId: page.resultId };
    return expiresIn === undefined
      ? subscribe(subscriptionName, wanted)
      : subscribeExpireIn(expiresIn, subscriptionName, wanted);
  };

  return useTracker(() => {
    if (!isWanted) return {};
    const isSearch = !isEmpty(search["searchBy"]);
    const skip = Number(terms["skip"] ?? 0);
    const page: Page = {
      filterId: stringify(omit(terms, ["skip", "limit"])),
      limit: terms["limit"],
      skip,
      terms,
      resultId: resultIdOf(subscriptionName, terms),
    };
    const isSameSearch = ({ filterId }: Page): boolean => filterId === page.filterId;
    const pages = opened.open(page, isSameSearch, (other) => isSearch && !isSameSearch(other));
    const subscribers = pages.map(subscribeTo);
    opened.follow(subscribers);
    opened.replaceEarlier();

    const isApart = isSearch && searchCollection !== undefined;
    const findHere = (): unknown[] => {
      const source = queryable(isApart ? searchCollection : collection);
      if (isApart && !searchFindBy) return source.find({}).fetch();
      return source.findBy(findBy, skip > 0 ? omit(terms, ["skip", "limit"]) : terms).fetch();
    };
    const ids = isFetched ? undefined : findResults(opened.resultIds);
    const sources = [searchCollection ?? collection, ...placesOf(collection)];
    return {
      // Further pages join a list that is there already.
      isLoading: skip === 0 && (subscribers[pages.indexOf(page)]?.isLoading() ?? false),
      dataFetched: answeredOrOwn(ids, sources, findHere),
    };
  }, [stringify(terms), isWanted]);
}
