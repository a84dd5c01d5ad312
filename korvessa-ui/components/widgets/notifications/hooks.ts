/*
 * Counts the reader's notifications and then fetches them in pages. Three live counts are kept:
 * the unread ones of both kinds, and the total of the chosen kind. The list waits for all three,
 * and moves on when the caller raises `skip` through `setSkip`.
 */
import { useBySearchData } from "korvessa-ui/hooks/use-by-search-data";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useCounts } from "korvessa-ui/hooks/use-counts";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { SUBSCRIBE_NEVER_EXPIRES } from "korvessa-utilities/constants/performance";
import { useState } from "korvessa-vendor/react";

const { NOTIFICATIONS } = COLLECTIONS_NAMES;

/** How many come at a time. */
export const PAGINATION_VALUES = { SKIP: 10, LIMIT: 10 } as const;

/**
 * `$ne` also matches records that have no `read` field yet, so those count as unread.
 */
const UNREAD = { read: { $ne: true } } as const;
/** What the organisers send stands apart from what other people do. */
const UPDATES = { type: TYPES.CAMPAIGN } as const;
const OTHERS = { type: { $ne: TYPES.CAMPAIGN } } as const;

/** The signed-in person's notifications in the community, page after page, and how many of both kinds are unread. */
export function useNotifications({ isEventUpdate = false }: Readonly<{ isEventUpdate?: boolean }> = {}) {
  const communityId = useCommunity()?._id;
  const { personId: recipientPersonId } = useCurrentUser();
  const [skip, setSkip] = useState(0);
  const kind = isEventUpdate ? UPDATES : OTHERS;
  // Shared by the counts and the list, so that both speak of the same records. A notification that
  // has a `removedAt` field is left out of both.
  const scope = { recipientPersonId, communityId, removedAt: { $exists: false } };

  const counted = {
    collection: NOTIFICATIONS,
    findByName: "search",
    reactiveCounts: true,
    expiry: SUBSCRIBE_NEVER_EXPIRES,
  } as const;
  const others = useCounts({ ...counted, getDefaultTerms: () => ({ ...scope, ...UNREAD, ...OTHERS }) });
  const updates = useCounts({ ...counted, getDefaultTerms: () => ({ ...scope, ...UNREAD, ...UPDATES }) });
  const total = useCounts({ ...counted, getDefaultTerms: () => ({ ...scope, ...kind }) });
  const isCountLoading = others.isLoading || updates.isLoading || total.isLoading;

  const { isLoading: isFetchLoading = false, dataFetched } = useBySearchData({
    collection: NOTIFICATIONS,
    subscriptionName: "notifications/notifications#bySearch",
    getDefaultTerms: () => ({ ...scope, ...kind }),
    getPaginationTerms: () => ({ skip, limit: PAGINATION_VALUES.LIMIT }),
    // Nothing is fetched while a count is loading or when the total is 0; `dataFetched` may then
    // be undefined, and `hasMore` is false.
    shouldRun: () => !isCountLoading && total.totalCount > 0,
  });
  // With a total of 25, a skip of 10 and 20 records fetched there is more to come; once 25 are
  // fetched there isn't.
  return {
    setSkip,
    hasMore: dataFetched !== undefined && total.totalCount > skip && total.totalCount > dataFetched.length,
    isFetchLoading,
    dataFetched,
    notificationsCounts: others.totalCount,
    eventUpdatesCounts: updates.totalCount,
    isCountLoading,
  };
}
