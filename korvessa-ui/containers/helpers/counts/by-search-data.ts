import { getCollection } from "korvessa-platform/collection/registry";
import { isFields } from "korvessa-platform/ejson";
import { dataComposer, queryable } from "korvessa-ui/containers/helpers/container";
import type { CommunityProps, FromProps, May, Props } from "korvessa-ui/containers/helpers/container";
import { blankTerms, leavesOutBlanks, present } from "korvessa-ui/containers/helpers/list-terms";
import type { ListProps } from "korvessa-ui/containers/helpers/list-terms";
import { placesOf } from "korvessa-ui/containers/helpers/search-results";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import { SUBSCRIBE_COUNTS_EXPIRES } from "korvessa-utilities/constants/performance";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { subscribeMethod } from "korvessa-utilities/lib/ddp/method-poll-data/subscribe-with-method";
import { subscribeExpireIn } from "korvessa-utilities/lib/ddp/subscribe-expire-in";
import { isOnline } from "korvessa-utilities/lib/offline/offline";
import { maxBy, pick } from "korvessa-vendor/lodash";

const COUNTS = "meta/counts";

/** Says the same for the publication and for the method. */
type Options<Total, Filters, Needed> = Readonly<{
  collection: CollectionName;
  /** One count under this name, instead of `filterCount`, `totalCount` and `beforeCount`. */
  totalPropName?: Total;
  /** Properties that are terms too: the same as those of the search that stands beside. */
  filterProps?: readonly Filters[];
  ignoreSearchBy?: boolean;
  /** Whether the count follows every change; else it is fetched. */
  reactiveCounts?: boolean;
  /** The named query that is counted, if it is not the search. */
  filterType?: string;
  getFilterType?: FromProps<Needed, string | undefined>;
  getDefaultTerms?: FromProps<Needed, object | null | undefined | void>;
  additionalPropsToWatch?: readonly string[];
  excludeBlankMatchingSort?: boolean;
}>;

type Counted<Total extends string> = [Total] extends [never]
  ? Readonly<{
      filterCount: number;
      totalCount: number;
      /** How many come before the place to which the list is to go; nothing while that is not known. */
      beforeCount: number | undefined;
    }>
  : Readonly<Record<Total, number>>;

/** Where a list is to go: to a value in the field by which it is sorted, or in the one that is named. */
function rangeOf({ skipTo, sortBy }: Props & ListProps): readonly object[] | undefined {
  if (!isFields(skipTo) || skipTo["value"] == null) return undefined;
  const [sort] = Array.isArray(sortBy) ? sortBy : [];
  const field = skipTo["field"] ?? memberOf(sort, "field");
  const condition = memberOf(sort, "order") === SORT_ORDER.DESCENDING ? "lte" : "gte";
  return [{ field, [textOf(skipTo, "condition") ?? condition]: skipTo["value"] }];
}

/** Tells a list how many records its filters find, whatever page is open. */
export default function countsBySearchData<
  const Total extends string = never,
  const Filters extends string = never,
  Needed extends object = object,
>(
  options: Options<Total, Filters, Needed>,
): Composer<Counted<Total>, CommunityProps & ListProps & May<Filters> & Needed>;
export default function countsBySearchData({
  collection,
  totalPropName,
  filterProps = [],
  ignoreSearchBy = false,
  reactiveCounts = true,
  filterType,
  getFilterType = () => filterType,
  getDefaultTerms = () => undefined,
  additionalPropsToWatch = [],
  excludeBlankMatchingSort = leavesOutBlanks(collection),
}: Options<string, string, Props>) {
  const termsFor = (props: Props): Props =>
    present({
      ...pick(props, ["communityId"]),
      ...(excludeBlankMatchingSort && blankTerms(props)),
      ...getDefaultTerms(props),
      ...pick(props, filterProps),
      ...(!ignoreSearchBy && pick(props, ["searchBy"])),
      filterType: getFilterType(props),
      collectionName: collection,
    });

  /** Counts what the browser has: a phone the whole list, another one what was searched for before. */
  const countHere = (terms: Props, type = "search") =>
    maxBy(
      placesOf(collection).map((name) =>
        getCollection("counts").buildFromTerms(queryable(name), type, terms),
      ),
      ({ totalCount = 0 }) => totalCount,
    );

  const countFor = (props: Props, terms: Props) => {
    const wanted = { ...terms, reactiveCounts };
    if (reactiveCounts) subscribeExpireIn(SUBSCRIBE_COUNTS_EXPIRES, COUNTS, wanted);
    else subscribeMethod(COUNTS, wanted);
    const answered = getCollection("counts").findOneByTerms(wanted);
    if (isOnline({ reactive: true, callerName: "counts" })) return answered;
    const here = countHere(terms, getFilterType(props));
    // Where the browser has only a part of the list, it reaches as far as the open page, and not to empty ones after it.
    const skip = Number(props["skip"] ?? 0);
    const end = skip && Math.min(skip + Number(props["limit"] ?? 0), answered?.filterCount ?? 0);
    if (end <= (here?.filterCount ?? 0)) return here;
    return { filterCount: end, totalCount: answered?.totalCount, beforeCount: answered?.beforeCount };
  };

  return dataComposer(
    (props, onData) => {
      const terms = termsFor(props);
      const { filterCount = 0, totalCount = 0 } = countFor(props, terms) ?? {};
      const findWithinRange = rangeOf(props);
      const range = { ...terms, findWithinRange, ...present(pick(props, ["sortBy"])) };
      const beforeCount = findWithinRange && countFor(props, range)?.beforeCount;
      onData(
        null,
        totalPropName ? { [totalPropName]: filterCount } : { filterCount, totalCount, beforeCount },
      );
    },
    {
      displayName: `${totalPropName ?? collection}CountsBySearchData`,
      composerName: "countsBySearchDataTrackerMapper",
      propsToWatch: [
        "communityId",
        "searchBy",
        "sortBy",
        "skipTo",
        "skip",
        "limit",
        ...filterProps,
        ...additionalPropsToWatch,
      ],
    },
  );
}
