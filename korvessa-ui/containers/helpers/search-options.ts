import type { CommunityProps, FromProps, May, RecordIn } from "korvessa-ui/containers/helpers/container";
import type { ListProps } from "korvessa-ui/containers/helpers/list-terms";
import type { Composer } from "korvessa-ui/util/compose/composer";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";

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
    /** Terms whose change brings the open pages anew: the reader stays at their place. */
    termsOfSameList?: readonly string[];
    shouldUnsubscribeOnChangeFilter?: FromProps<Needed, boolean> | undefined;
    unsubscribeOnChangeLimit?: boolean | undefined;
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

/** What every search has to say, and what it may. */
export type FactoryOptions<Name extends CollectionName, Prop, Filters, More, Needed> = SearchOptions<
  Name,
  Prop,
  Filters,
  More,
  Needed
> &
  Readonly<{ collection: Name; publicationName: string }>;

/** What a screen adds. */
export type CallOptions<Filters, Needed> = CommonOptions<Filters, Needed> &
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
