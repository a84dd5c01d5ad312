import { stringify } from "korvessa-platform/ejson";
import { hideLoading, SEARCH_LOADING_SCOPE, showLoading } from "korvessa-ui/actions/loading-bar";
import { dataComposer, queryable } from "korvessa-ui/containers/helpers/container";
import type {
  CommunityProps,
  FromProps,
  May,
  Props,
  RecordIn,
} from "korvessa-ui/containers/helpers/container";
import { blankTerms, leavesOutBlanks, present } from "korvessa-ui/containers/helpers/list-terms";
import type { ListProps } from "korvessa-ui/containers/helpers/list-terms";
import { OpenedPages, type Page } from "korvessa-ui/containers/helpers/opened-pages";
import { answeredOrOwn, findResults, resultIdOf } from "korvessa-ui/containers/helpers/search-results";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { compose } from "korvessa-ui/util/compose/composer";
import type { Mapper } from "korvessa-ui/util/compose/compose-with-tracker";
import { logTrackers } from "korvessa-utilities/common/logs/trackers";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { subscribeExpireIn } from "korvessa-utilities/lib/ddp/subscribe-expire-in";
import { omit, pick } from "korvessa-vendor/lodash";
import { md5 } from "korvessa-vendor/js-md5";
import { getDisplayName } from "korvessa-vendor/composers";
import { useEffect } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

export { SEARCH_LOADING_SCOPE };

const LIST_STATE = ["searchBy", "sortBy", "limit", "skip"];

type MoreTerms<Needed> = FromProps<Needed, object | null | undefined | void>;

/** What the screen may say as well as the publication's own composer; the screen's word counts. */
type CommonOptions<Filters, Needed> = Readonly<{
  /** Properties that are terms too, under their own names. */
  filterProps?: readonly Filters[];
  /** Terms before the list's own. */
  getDefaultTerms?: MoreTerms<Needed> | undefined;
  /** Further properties that begin a new search when they change. */
  additionalPropsToWatch?: readonly string[];
  /** The earlier search ends when another one begins, rather than a while after. */
  unsubscribeOnChangeFilter?: boolean | undefined;
}>;

export type SearchOptions<Name extends CollectionName, Prop, Filters, More, Needed> = CommonOptions<
  Filters,
  Needed
> &
  Readonly<{
    /** The property that the view gets; the collection's name without one. */
    propName?: Prop;
    /** Where the publication leaves what it finds, if that is apart from the other documents. */
    searchCollection?: CollectionName;
    shouldBlock?: boolean;
    /** Shows the loading bar of searches. */
    setIsLoading?: boolean;
    enableLogging?: boolean;
    /** Terms that count more than all others. */
    getOverrideTerms?: MoreTerms<Needed>;
    /** The named query by which the browser finds what it has itself. */
    filterType?: string;
    getFilterType?: FromProps<Needed, string | undefined>;
    defaultFilterType?: string;
    /** Terms whose change does not make another search. */
    termsToOmitForFilterId?: readonly string[];
    shouldUnsubscribeOnChangeFilter?: FromProps<Needed, boolean> | undefined;
    unsubscribeOnChangeLimit?: boolean | undefined;
    unsubscribeOnUnmount?: boolean;
    /** Leaves out records that are blank where the list is sorted. */
    excludeBlankMatchingSort?: boolean;
    /** The browser, too, finds only what the reader's permissions allow. */
    usePermissions?: boolean;
    /** Further properties, made of the list that was found. */
    moreResults?: (found: RecordIn<Name>[]) => More;
    /** Nothing is brought while this answers false. */
    shouldRun?: FromProps<Needed, unknown> | undefined;
    /** Minutes for which an unused search is kept; null for the usual time. */
    expireIn?: number | null | undefined;
    communityRequired?: boolean | undefined;
    /** For lists that show one page in the place of the other; else the pages opened before stay with it. */
    onlyOpenPage?: boolean | undefined;
  }>;

type FactoryOptions<Name extends CollectionName, Prop, Filters, More, Needed> = SearchOptions<
  Name,
  Prop,
  Filters,
  More,
  Needed
> &
  Readonly<{ collection: Name; publicationName: string }>;

type CallOptions<Filters, Needed> = CommonOptions<Filters, Needed> &
  Readonly<{
    /** Terms that are always the same. */
    filter?: object;
  }>;

/** Makes the composer of one screen. */
export type SearchDataMaker<Added extends object, Needed extends object> = <
  const Filters extends string = never,
  More extends object = object,
>(
  call?: CallOptions<Filters, More>,
) => Composer<Added, CommunityProps & ListProps & Needed & May<Filters> & More>;

/** What searches add: the records, whether the open page is still to come, and what tells one search from another. */
export type SearchAdded<Name extends CollectionName, Prop extends string, More = object> = Readonly<
  Partial<Record<Prop, RecordIn<Name>[]>> & { isLoading?: boolean; filterId?: string }
> &
  More;

/** By the list's container. */
const openedPages = new WeakMap<object, OpenedPages>();

const withLoadingBar = (View: ComponentType<Props>): ComponentType<Props> => {
  const WithLoadingBar = (props: Props) => {
    const dispatch = useDispatch();
    const isLoading = props["isLoading"] === true;
    useEffect(() => {
      if (!isLoading) return undefined;
      dispatch(showLoading(SEARCH_LOADING_SCOPE));
      return () => void dispatch(hideLoading(SEARCH_LOADING_SCOPE));
    }, [dispatch, isLoading]);
    return <View {...props} />;
  };
  WithLoadingBar.displayName = `withLoadingBar(${getDisplayName(View)})`;
  return WithLoadingBar;
};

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
export default function bySearchData(options: FactoryOptions<CollectionName, string, string, object, Props>) {
  const {
    collection,
    propName = collection,
    publicationName,
    searchCollection = collection,
    shouldBlock = false,
    setIsLoading = true,
    enableLogging = false,
    getOverrideTerms = () => undefined,
    filterType,
    getFilterType = () => filterType,
    defaultFilterType = "search",
    termsToOmitForFilterId = [],
    shouldUnsubscribeOnChangeFilter = () => true,
    unsubscribeOnChangeLimit = false,
    unsubscribeOnUnmount = false,
    excludeBlankMatchingSort = leavesOutBlanks(collection),
    usePermissions = true,
    moreResults = () => ({}),
    shouldRun = () => true,
    expireIn,
    communityRequired = true,
    onlyOpenPage = false,
  } = options;
  const displayName = `${propName}BySearchData`;
  const sources = [...new Set([searchCollection, collection])];

  const subscribeTo = ({ terms, resultId }: Page) => {
    const wanted = [publicationName, { ...terms, resultId }] as const;
    return expireIn == null ? subscribe(...wanted) : subscribeExpireIn(expireIn, ...wanted);
  };

  /** What the browser finds itself, in the first collection that has something. */
  const findHere = (props: Props, page: Page): unknown[] => {
    const type = getFilterType(props) ?? defaultFilterType;
    const untilHere = typeof page.limit === "number" ? { skip: 0, limit: page.skip + page.limit } : {};
    const terms = { ...page.terms, ...(!onlyOpenPage && untilHere) };
    for (const name of sources) {
      const own = queryable(name).findBy(type, terms, { disablePermissionCheck: !usePermissions }).fetch();
      if (own.length > 0) return own;
    }
    return [];
  };

  return (call: CallOptions<string, Props> = {}) => {
    const {
      filter,
      filterProps = [],
      getDefaultTerms = () => undefined,
      additionalPropsToWatch = [],
      unsubscribeOnChangeFilter = false,
    }: CallOptions<string, Props> = { ...options, ...call };

    const termsFor = (props: Props): Props => {
      const terms: Props & ListProps = {
        communityId: props["communityId"],
        ...filter,
        ...pick(props, filterProps),
        ...getDefaultTerms(props),
        ...present(pick(props, LIST_STATE)),
        ...getOverrideTerms(props),
      };
      return present({ ...(excludeBlankMatchingSort && blankTerms(terms)), ...terms });
    };

    const pageFor = (props: Props): Page => {
      const terms = termsFor(props);
      return {
        filterId: md5(stringify(omit(terms, ["limit", "skip", ...termsToOmitForFilterId]))),
        limit: terms["limit"],
        skip: Number(terms["skip"] ?? 0),
        terms,
        resultId: resultIdOf(publicationName, terms),
      };
    };

    const mapper: Mapper<Props, Props> = function (props, onData) {
      if (shouldRun(props) === false || (communityRequired && !props["communityId"])) return onData(null, {});
      const container = this ?? {};
      const opened = openedPages.get(container) ?? new OpenedPages();
      openedPages.set(container, opened);

      const page = pageFor(props);
      const { filterId, limit, skip, resultId } = page;
      const endsWithFilter = unsubscribeOnChangeFilter && shouldUnsubscribeOnChangeFilter(props);
      const pages = opened.open(
        page,
        (other) =>
          other.filterId === filterId && other.limit === limit && (!onlyOpenPage || other.skip === skip),
        (other) =>
          (endsWithFilter && other.filterId !== filterId) ||
          (unsubscribeOnChangeLimit && other.limit !== limit),
      );
      const subscribers = pages.map(subscribeTo);
      opened.follow(subscribers);

      const isLoading = subscribers[pages.indexOf(page)]?.isLoading() ?? false;
      if (!isLoading || !shouldBlock) {
        const isKnown = isLoading || findResults([resultId]) !== undefined;
        const ids = isKnown ? (findResults(opened.resultIds) ?? findResults(opened.earlier)) : undefined;
        const found = answeredOrOwn(ids, sources, () => findHere(props, page));
        if (enableLogging) logTrackers(`[${displayName}]`, { found, terms: page.terms, isLoading });
        onData(null, { [propName]: found, isLoading, filterId, ...moreResults(found) });
      }
      return () => {
        if (unsubscribeOnUnmount && container._unmounted) opened.end();
      };
    };

    const composer = dataComposer(mapper, {
      displayName,
      composerName: "bySearchDataTrackerMapper",
      propsToWatch: ["communityId", ...LIST_STATE, ...filterProps, ...additionalPropsToWatch],
    });
    return setIsLoading ? compose(composer, withLoadingBar) : composer;
  };
}
