/*
 * Turns a container's properties into subscriptions and one joined list. The properties become a
 * page: its terms, and hashes that tell which other pages belong to the same search or list. On
 * each run the mapper gives that page to the OpenedPages kept for its container, subscribes to all
 * pages it gets back, and hands over the subscribers before it asks whether they are loading. The
 * answers' ids then decide what is shown, with a query of the browser's own documents to fall back
 * on.
 */
import { stringify } from "korvessa-platform/ejson";
import { dataComposer, queryable } from "korvessa-ui/containers/helpers/container";
import type { May, Props } from "korvessa-ui/containers/helpers/container";
import { blankTerms, leavesOutBlanks, present } from "korvessa-ui/containers/helpers/list-terms";
import type { ListProps } from "korvessa-ui/containers/helpers/list-terms";
import { OpenedPages, type Page } from "korvessa-ui/containers/helpers/opened-pages";
import type {
  CallOptions,
  FactoryOptions,
  SearchAdded,
  SearchDataMaker,
} from "korvessa-ui/containers/helpers/search-options";
import { answeredOrOwn, findResults, resultIdOf } from "korvessa-ui/containers/helpers/search-results";
import { withLoadingBar } from "korvessa-ui/containers/helpers/with-loading-bar";
import { compose } from "korvessa-ui/util/compose/composer";
import type { Mapper } from "korvessa-ui/util/compose/compose-with-tracker";
import { logTrackers } from "korvessa-utilities/common/logs/trackers";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import { isOnline } from "korvessa-utilities/lib/offline/offline";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { subscribeExpireIn } from "korvessa-utilities/lib/ddp/subscribe-expire-in";
import { omit, pick } from "korvessa-vendor/lodash";
import { md5 } from "korvessa-vendor/js-md5";

/**
 * These are both sent as terms and watched for changes, so a name added here takes part in both.
 */
const LIST_STATE = ["searchBy", "sortBy", "limit", "skip"];

type Factory = FactoryOptions<CollectionName, string, string, object, Props>;
type Call = CallOptions<string, Props>;

/** By the list's container. */
const openedPages = new WeakMap<object, OpenedPages>();

/** Answers a function that makes of a container's properties the question for the page that is open. */
function pageMaker(
  {
    collection,
    publicationName,
    getOverrideTerms = () => undefined,
    termsToOmitForFilterId = [],
    termsOfSameList = [],
    excludeBlankMatchingSort = leavesOutBlanks(collection),
  }: Factory,
  { filter, filterProps = [], getDefaultTerms = () => undefined }: Call,
) {
  // Later entries win: the list's state overrides the defaults, and getOverrideTerms overrides
  // everything. What present leaves out of the list's state cannot overwrite a default.
  const termsFor = (props: Props): Props => {
    const terms: Props & ListProps = {
      communityId: props["communityId"],
      ...filter,
      ...pick(props, filterProps),
      ...getDefaultTerms(props),
      ...present(pick(props, LIST_STATE)),
      ...getOverrideTerms(props),
    };
    // Made from the finished terms, since the sort may come from a default, but spread first so
    // that a term given explicitly wins.
    return present({ ...(excludeBlankMatchingSort && blankTerms(terms)), ...terms });
  };

  return (props: Props): Page => {
    const terms = termsFor(props);
    // Without limit and skip, all pages of one search share a filterId: skip 0 and skip 6 give the
    // same hash. The listId also ignores termsOfSameList, and equals the filterId when there are
    // none.
    const search = omit(terms, ["limit", "skip", ...termsToOmitForFilterId]);
    return {
      filterId: md5(stringify(search)),
      listId: md5(stringify(omit(search, termsOfSameList))),
      limit: terms["limit"],
      skip: Number(terms["skip"] ?? 0),
      terms,
      resultId: resultIdOf(publicationName, terms),
    };
  };
}

/** What the browser finds itself, in the first collection that has something. */
function findHere(
  {
    filterType,
    getFilterType = () => filterType,
    defaultFilterType = "search",
    usePermissions = true,
    onlyOpenPage = false,
  }: Factory,
  sources: readonly CollectionName[],
  props: Props,
  page: Page,
  pages: readonly Page[],
): unknown[] {
  const type = getFilterType(props) ?? defaultFilterType;
  // Left undefined for a single page or a missing limit; the query then uses the page's terms as
  // they are.
  const limit = !onlyOpenPage && typeof page.limit === "number" ? page.limit : undefined;
  // A limit of 0 must not count as away, because slice(-0) below would return the whole list.
  const isAway = limit !== undefined && limit > 0 && !isOnline({ reactive: true, callerName: "lists" });
  const last = isAway ? Math.max(...pages.map(({ skip }) => skip)) : page.skip;
  // Asks from the start of the list. With pages at skip 0 and 6 and a limit of 3, the query covers
  // places 0 to 8; without a connection only 0 to 2 and 6 to 8 are kept.
  const terms = { ...page.terms, ...(limit !== undefined && { skip: 0, limit: last + limit }) };
  for (const name of sources) {
    const own = queryable(name).findBy(type, terms, { disablePermissionCheck: !usePermissions }).fetch();
    if (own.length === 0) continue;
    if (!isAway) return own;
    // Only the open pages, as the server would answer them: the list stays where it is.
    const open = own.filter((_, place) => pages.some(({ skip }) => skip <= place && place < skip + limit));
    // Where the browser has only a part of the list, they may begin beyond its end.
    return open.length > 0 ? open : own.slice(-limit);
  }
  return [];
}

/**
 * Brings what a list shows: the records that the server has found, in its order, of all pages that were opened since
 * the last search. While a page is on its way the list stays as it is. Without a connection, and at first, it is what
 * the browser finds among its own documents.
 */
export default function bySearchData<
  const Name extends CollectionName,
  const Prop extends string = Name,
  const Filters extends string = never,
  More extends object = object,
  Needed extends object = object,
>(
  options: FactoryOptions<Name, Prop, Filters, More, Needed>,
): SearchDataMaker<SearchAdded<Name, Prop, More>, May<Filters> & Needed>;
export default function bySearchData(options: Factory) {
  const {
    collection,
    propName = collection,
    publicationName,
    searchCollection = collection,
    shouldBlock = false,
    setIsLoading = true,
    enableLogging = false,
    shouldUnsubscribeOnChangeFilter = () => true,
    unsubscribeOnChangeLimit = false,
    moreResults = () => ({}),
    shouldRun = () => true,
    expireIn,
    communityRequired = true,
    onlyOpenPage = false,
  } = options;
  const displayName = `${propName}BySearchData`;
  // The search collection is asked first; the set drops the second name when both are the same.
  const sources = [...new Set([searchCollection, collection])];

  const subscribeTo = ({ terms, resultId }: Page) => {
    const wanted = [publicationName, { ...terms, resultId }] as const;
    // Only null and undefined mean no expiry; 0 is passed on as a time.
    return expireIn == null ? subscribe(...wanted) : subscribeExpireIn(expireIn, ...wanted);
  };

  return (call: Call = {}) => {
    // What a screen says overrides the factory's options, but only for the settings read from
    // here. The others, such as termsOfSameList and shouldBlock, are read from the factory's
    // options alone.
    const said: Call = { ...options, ...call };
    const { filterProps = [], additionalPropsToWatch = [], unsubscribeOnChangeFilter = false } = said;
    const pageFor = pageMaker(options, said);

    // Has to be a function with its own this, which is the container and the key to its opened
    // pages. Without one, each run starts with no pages.
    const mapper: Mapper<Props, Props> = function (props, onData) {
      // Only an explicit false stops the run; undefined lets it go on.
      if (shouldRun(props) === false || (communityRequired && !props["communityId"])) return onData(null, {});
      const container = this ?? {};
      const opened = openedPages.get(container) ?? new OpenedPages();
      openedPages.set(container, opened);

      const page = pageFor(props);
      const { filterId, listId, limit, skip, resultId } = page;
      const endsWithFilter = unsubscribeOnChangeFilter && shouldUnsubscribeOnChangeFilter(props);
      // The first test finds pages of the same search and limit, the second those that a changed
      // filter or limit ends. The third turns a page of the same list under other terms into the
      // page at the same skip under the new ones.
      const pages = opened.open(
        page,
        (other) =>
          other.filterId === filterId && other.limit === limit && (!onlyOpenPage || other.skip === skip),
        (other) =>
          (endsWithFilter && other.filterId !== filterId) ||
          (unsubscribeOnChangeLimit && other.limit !== limit),
        (other) =>
          other.listId === listId && other.filterId !== filterId && other.limit === limit
            ? [pageFor({ ...props, skip: other.skip })]
            : [],
      );
      const subscribers = pages.map(subscribeTo);
      opened.follow(subscribers);

      const isLoading = subscribers.some((subscriber) => subscriber.isLoading());
      // Waits until all pages have answered, so that the earlier answers can still be shown while
      // one is loading.
      if (!isLoading) opened.replaceEarlier();
      if (!isLoading || !shouldBlock) {
        // Once loading is over, a missing result for the open page rules out the other answers
        // too, and the browser's own documents are used.
        const isKnown = isLoading || findResults([resultId]) !== undefined;
        const ids = isKnown ? opened.answers.map(findResults).find(Boolean) : undefined;
        const found = answeredOrOwn(ids, sources, () => findHere(options, sources, props, page, pages));
        if (enableLogging) logTrackers(`[${displayName}]`, { found, terms: page.terms, isLoading });
        // The view gets the listId as filterId, so it sees no new filter when only termsOfSameList
        // change. Entries of moreResults come last and win.
        onData(null, { [propName]: found, isLoading, filterId: listId, ...moreResults(found) });
      }
    };

    // Other properties that the term functions read must be named in additionalPropsToWatch, or
    // their changes go unnoticed.
    const composer = dataComposer(mapper, {
      displayName,
      composerName: "bySearchDataTrackerMapper",
      propsToWatch: ["communityId", ...LIST_STATE, ...filterProps, ...additionalPropsToWatch],
    });
    return setIsLoading ? compose(composer, withLoadingBar) : composer;
  };
}
