/*
 * Compares each unread count of a profile with the one before, and turns a rise into flash
 * messages. The tracker supplies the count, an effect pairs it with the last count of the same
 * profile, and a debounced step subscribes to as many of the newest notifications as the count
 * rose by. What has been shown is remembered for the whole module, so components that use the hook
 * share that memory.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { showFlashNotification } from "korvessa-ui/actions/flashes";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { subscribeToNotificationMethod } from "korvessa-ui/notifications/utils";
import type { AppDispatch } from "korvessa-ui/store-state";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { debounce } from "korvessa-vendor/lodash";
import { useEffect, useMemo, useRef } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

type Identified = Readonly<{ _id: string }> | null | undefined;

const WAIT = 600;

/**
 * Ids are added and never removed, so a notification pops up at most once until the page is loaded
 * again.
 */
const shownIds = new Set<string>();

function showNewest(limit: number, dispatch: AppDispatch): void {
  subscribeToNotificationMethod({ limit }, () => {
    const newest = getCollection(COLLECTIONS_NAMES.NOTIFICATIONS)
      .find({}, { sort: { createdAt: -1 }, limit })
      .fetch();
    for (const notification of newest) {
      if (shownIds.has(notification._id)) continue;
      shownIds.add(notification._id);
      dispatch(showFlashNotification({ notification }));
    }
  });
}

/** Pops new notifications up when the number of a profile's unread ones rises. */
export function useFlashNotificationsPopups({
  profile,
  community,
}: Readonly<{ profile: Identified; community: Identified }>): void {
  const dispatch = useDispatch<AppDispatch>();
  const [_id, communityId] = [profile?._id, community?._id];
  // Nothing as long as the profile is not there.
  const count = useTracker(() => {
    if (!_id || !communityId) return undefined;
    const found = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(
      { _id, communityId },
      { fields: { unreadNotificationsCount: 1 } },
    );
    // A profile without a count gives 0, so its first notification is a rise; one that is not
    // found is not compared.
    return found && (found.unreadNotificationsCount ?? 0);
  }, [_id, communityId]);

  const process = useMemo(
    () =>
      debounce((current: number, previous: number) => {
        if (current > previous) showNewest(current - previous, dispatch);
      }, WAIT),
    [dispatch],
  );
  const lastRef = useRef<Readonly<{ _id: string | undefined; count: number | undefined }>>(undefined);
  useEffect(() => {
    // Another profile's count is no baseline: going from one with 5 to one with 9 shows nothing.
    const previous = lastRef.current?._id === _id ? lastRef.current?.count : undefined;
    lastRef.current = { _id, count };
    if (count !== undefined && previous !== undefined) process(count, previous);
  }, [_id, count, process]);
}
