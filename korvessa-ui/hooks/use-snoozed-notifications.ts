/*
 * Turns events of a channel into timers that show notifications. Events add to or remove from a
 * map in state, and each new map goes through a debounced call to a function that subscribes to
 * the notifications not yet shown, reads them and sets one timer for each. The ids already shown
 * are shared by the whole module, so they outlast the component.
 */
import { defaultConnection } from "korvessa-platform/client/default";
import { getCollection } from "korvessa-platform/collection/registry";
import { isFields } from "korvessa-platform/ejson";
import { showFlashNotification } from "korvessa-ui/actions/flashes";
import {
  addToStateMap,
  isTimely,
  removeFromStateMap,
  subscribeToNotificationMethod,
} from "korvessa-ui/notifications/utils";
import type { AppDispatch } from "korvessa-ui/store-state";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { withScope } from "korvessa-utilities/lib/scope/client-scope";
import { debounce } from "korvessa-vendor/lodash";
import { useEffect, useMemo, useState } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

const CHANNEL = "notifications/notifications#snoozed";
const WAIT = 1000;

/** By notification, until when it sleeps. */
type Snoozed = ReadonlyMap<string, unknown>;

/**
 * An id enters just before its notification is shown and leaves with an "r" event, so one that is
 * snoozed again later can be shown again.
 */
const shownIds = new Set<string>();

function showWhenDue(snoozed: Snoozed, dispatch: AppDispatch): void {
  const ids = [...snoozed.keys()].filter((id) => !shownIds.has(id));
  if (ids.length === 0) return;
  subscribeToNotificationMethod({ ids }, () => {
    const found = getCollection(COLLECTIONS_NAMES.NOTIFICATIONS)
      .find({ _id: { $in: ids } }, { sort: { createdAt: -1 } })
      .fetch();
    for (const notification of found) {
      const show = async (): Promise<void> => {
        // Another change may have set a second timer for it, or it sleeps longer by now.
        const latest = getCollection(COLLECTIONS_NAMES.NOTIFICATIONS).findOne(notification._id);
        // The document is read afresh when the timer fires, because the time in the map may be
        // outdated by then. A missing document or time counts as 0, which is due.
        if (shownIds.has(notification._id) || Number(latest?.snoozedUntil ?? 0) > Date.now()) return;
        // Marked before the await: a second timer that fires while isTimely is still pending finds
        // the id and stops.
        shownIds.add(notification._id);
        if (await isTimely(notification._id)) dispatch(showFlashNotification({ notification }));
      };
      // A time already past gives a negative wait, raised to 0: due at 10,000 and now 12,000 makes
      // -2,000, so it is shown at once.
      const wait = Number(snoozed.get(notification._id) ?? 0) - Date.now();
      setTimeout(() => void show(), Math.max(0, wait));
    }
  });
}

/** Shows the signed-in person's snoozed notifications when their time has come. */
export function useSnoozedNotifications(): void {
  const dispatch = useDispatch<AppDispatch>();
  const [snoozed, setSnoozed] = useState<Snoozed>(new Map());

  useEffect(() => {
    const onEvent = (event: unknown): void => {
      if (!isFields(event) || !isFields(event["doc"])) return;
      const { _id, snoozedUntil } = event["doc"];
      if (typeof _id !== "string") return;
      if (event["e"] === "i") setSnoozed((present) => addToStateMap(present, [_id, snoozedUntil]));
      if (event["e"] === "r") {
        shownIds.delete(_id);
        setSnoozed((present) => removeFromStateMap(present, _id));
      }
    };
    const subscription = defaultConnection().subscribe(CHANNEL, withScope({}), { onEvent });
    return () => subscription.stop();
  }, []);

  // Memoised so that successive renders share one debounce timer; a fresh function each time would
  // delay every map separately instead of keeping only the last of a burst.
  const process = useMemo(
    () => debounce((present: Snoozed) => showWhenDue(present, dispatch), WAIT),
    [dispatch],
  );
  useEffect(() => {
    process(snoozed);
  }, [snoozed, process]);
}
