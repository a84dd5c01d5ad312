import { isFields } from "korvessa-platform/ejson";
import { dataComposer, queryable } from "korvessa-ui/containers/helpers/container";
import type {
  CommunityProps,
  FromProps,
  May,
  Props,
  RecordIn,
} from "korvessa-ui/containers/helpers/container";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { logTrackers } from "korvessa-utilities/common/logs/trackers";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { omit, pick } from "korvessa-vendor/lodash";

type MoreTerms<Needed> = FromProps<Needed, object | null | undefined | void>;

type FactoryOptions<Name, Prop, Singular, Blocks, Filters, Needed> = Readonly<{
  collection: Name;
  /** The property that the view gets; the collection's name without one. */
  propName?: Prop;
  publicationName?: string;
  /** The named query by which the browser's documents are read. */
  queryBuilder?: string;
  /** The view waits for the community and for the subscription. */
  shouldBlock?: Blocks;
  /** One document instead of a list. */
  singular?: Singular;
  enableLogging?: boolean;
  /** Properties that are terms too, under their own names. */
  filterProps?: readonly Filters[];
  filterBy?: MoreTerms<Needed>;
  /** Another composer subscribes. */
  noSubscribe?: boolean | undefined;
  /** The publication wants to know the collection; the query does not. */
  addCollectionNameToSubscription?: boolean;
}>;

type CallOptions<Filters, Needed> = Readonly<{
  /** Terms that are always the same. */
  filter?: object;
  filterProps?: readonly Filters[];
  filterBy?: MoreTerms<Needed>;
  /** What `filterBy` reads must be watched, or a change of it alone changes nothing. */
  propsToWatch?: readonly string[];
}>;

type Found<Name extends CollectionName, Singular> = Singular extends true
  ? RecordIn<Name> | undefined
  : RecordIn<Name>[];

type Added<Name extends CollectionName, Prop extends string, Singular, Blocks> = Blocks extends true
  ? Readonly<Record<Prop, Found<Name, Singular>>>
  : Readonly<Partial<Record<Prop, Found<Name, Singular>>>>;

type Sorted = Readonly<{ sortBy?: unknown }>;

/** Makes the composer of one screen, with terms of its own. */
export type CommunityDataMaker<AddedProps extends object, Needed extends object> = <
  const Filters extends string = never,
  More extends object = object,
>(
  call?: CallOptions<Filters, More>,
) => Composer<AddedProps, CommunityProps & Sorted & Needed & May<Filters> & More>;

/** The `sortBy` property decides the order; as a record of its own it may bring the order's further terms along. */
const sortTerms = ({ sortBy }: Props): object => {
  if (sortBy === undefined) return {};
  return isFields(sortBy) && "sortBy" in sortBy ? sortBy : { sortBy };
};

/** Brings documents of the current community that a named query finds. */
export default function byCurrentCommunityData<
  const Name extends CollectionName,
  const Prop extends string = Name,
  const Singular extends boolean = false,
  const Blocks extends boolean = false,
  const Filters extends string = never,
  Needed extends object = object,
>(
  options: FactoryOptions<Name, Prop, Singular, Blocks, Filters, Needed>,
): CommunityDataMaker<Added<Name, Prop, Singular, Blocks>, May<Filters> & Needed>;
export default function byCurrentCommunityData({
  collection,
  propName = collection,
  publicationName,
  queryBuilder = "community",
  shouldBlock = false,
  singular = false,
  enableLogging = false,
  filterProps = [],
  filterBy = () => undefined,
  noSubscribe = false,
  addCollectionNameToSubscription = false,
}: FactoryOptions<CollectionName, string, boolean, boolean, string, Props>) {
  if (!collection) throw new Error("collection cannot be null");
  const displayName = `${propName}By${queryBuilder}Data`;
  return (call: CallOptions<string, Props> = {}) => {
    const copied = [...filterProps, ...(call.filterProps ?? [])];
    const termsFor = (props: Props): Props => ({
      ...omit(
        {
          communityId: props["communityId"],
          ...call.filter,
          ...pick(props, copied),
          ...filterBy(props),
          ...call.filterBy?.(props),
        },
        "sortBy",
      ),
      ...sortTerms(props),
    });
    return dataComposer(
      (props, onData) => {
        if (!props["communityId"]) return shouldBlock ? undefined : onData(null, {});
        const terms = termsFor(props);
        const parameters = addCollectionNameToSubscription
          ? { ...terms, _collectionName: collection }
          : terms;
        const isLoading =
          !noSubscribe && publicationName && subscribe(publicationName, parameters).isLoading();
        if (shouldBlock && isLoading) return;
        const found = queryable(collection)
          .findBy(queryBuilder, terms, singular ? { limit: 1 } : {})
          .fetch();
        const results = singular ? found[0] : found;
        if (enableLogging)
          logTrackers(`[${displayName}]`, { results, publicationName, shouldBlock, collection, terms });
        onData(null, { [propName]: results });
      },
      {
        displayName,
        composerName: "byCurrentCommunityDataTrackerMapper",
        propsToWatch: ["communityId", "personId", "sortBy", ...copied, ...(call.propsToWatch ?? [])],
      },
    );
  };
}
