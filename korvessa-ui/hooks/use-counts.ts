import { getCollection } from "korvessa-platform/collection/registry";
import { queryable } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import { SUBSCRIBE_COUNTS_EXPIRES } from "korvessa-utilities/constants/performance";
import { subscribeMethodWithSubscriber } from "korvessa-utilities/lib/ddp/method-poll-data/subscribe-with-method";
import { subscribeExpireIn } from "korvessa-utilities/lib/ddp/subscribe-expire-in";
import { omit } from "korvessa-vendor/lodash";
import { useContext } from "korvessa-vendor/react";

const COUNTS = "meta/counts";

type Options = Readonly<{
  collection: CollectionName;
  /** The named query that is counted without a connection. */
  findByName?: string;
  getDefaultTerms?: () => object;
  /** Whether the count follows every change; else it is fetched. */
  reactiveCounts?: boolean;
  /** Minutes for which an unused count is kept. */
  expiry?: number;
}>;

/** How many documents of a collection match, all pages together. */
export function useCounts({
  collection,
  findByName = "search",
  getDefaultTerms = () => ({}),
  reactiveCounts = false,
  expiry = SUBSCRIBE_COUNTS_EXPIRES,
}: Options) {
  const isConnected = useContext(OfflineContext);
  return useTracker(() => {
    if (!collection) throw new Error("collection is required on counts#bySearchData");
    const terms = { ...getDefaultTerms(), collectionName: collection };
    const wanted = { ...terms, reactiveCounts };
    const subscriber = reactiveCounts
      ? subscribeExpireIn(expiry, COUNTS, wanted)
      : subscribeMethodWithSubscriber(COUNTS, wanted);
    const counts = getCollection("counts");
    const count = isConnected
      ? counts.findOneByTerms(wanted)
      : counts.buildFromTerms(queryable(collection), findByName, omit(terms, "collectionName"));
    return {
      totalCount: count?.totalCount ?? 0,
      /** Those that the terms' search finds. */
      filterCount: count?.filterCount ?? 0,
      isLoading: subscriber.isLoading(),
    };
  });
}
