import { bringAllCollections } from "korvessa-collections/collections/on-demand";
import { userId as signedInUserId } from "korvessa-platform/accounts/current-user";
import { defaultConnection } from "korvessa-platform/client/default";
import { loadAtLast } from "korvessa-ui/components/shared/kit/lazy-part";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import { loadAfterStart } from "korvessa-utilities/common/app-ready";
import { _console } from "korvessa-utilities/common/console";
import type { OfflineDatabase } from "korvessa-utilities/lib/offline/database/offline-database";
import { openMethodsStore } from "korvessa-utilities/lib/ddp/methods-store";
import { noteNoDatabase } from "korvessa-utilities/lib/offline/enabled-features";
import { isOfflineEnabled, noteDeviceRead } from "korvessa-utilities/lib/offline/offline";
import { useEffect, useState } from "korvessa-vendor/react";
import { shallowEqual, useDispatch, useSelector } from "korvessa-vendor/react-redux";

const selectPlace = ({ auth }: StoreState) => ({
  communityId: auth.get("communityId"),
  accountId: auth.get("accountId"),
  personId: auth.get("personId"),
});

const report = (error: unknown): void => _console.error("Working offline is not possible", error);

/** What members do without a connection: each action brings its method, which needs its collections. */
const loadActions = (): Promise<unknown> =>
  Promise.all([
    import("imports/ui/actions/meetings/memberships"),
    import("imports/ui/actions/messages/messages"),
    import("imports/ui/actions/messages/statuses"),
    import("imports/ui/actions/people"),
    import("imports/ui/actions/files"),
    import("korvessa-ui/notifications/screen-notices"),
    bringAllCollections(),
  ]);

async function openDatabase(communityId: string): Promise<OfflineDatabase | null> {
  const [{ offlineDatabaseInit }, { loadMethodsBy }] = await loadAtLast(() =>
    Promise.all([
      import("korvessa-utilities/lib/offline/database/offline-database-init"),
      import("korvessa-utilities/lib/offline/database/queued-calls"),
    ]),
  );
  loadMethodsBy(loadActions);
  // Who loses the connection has no time to fetch them.
  loadActions().catch(report);
  return offlineDatabaseInit({ communityId });
}

const isAway = (): boolean => {
  const { status } = defaultConnection().status();
  return status !== "connected" && status !== "connecting";
};

/** True from the moment when the device's documents matter: without a connection at once, else after the first page. */
function useTimeForDevice(): boolean {
  const isNeeded = useTracker(isAway, []);
  const [isTime, setIsTime] = useState(false);
  useEffect(() => loadAfterStart(async () => setIsTime(true)), []);
  if (isNeeded && !isTime) setIsTime(true);
  return isTime;
}

/** Keeps what a member needs without a connection on the device, where the community wants that. */
export function useOfflineWork(): void {
  const { communityId, accountId, personId } = useSelector(selectPlace, shallowEqual);
  const userId = useTracker(signedInUserId, []);
  const dispatch: AppDispatch = useDispatch();
  const isTime = useTimeForDevice();
  const isWanted = useTracker(isOfflineEnabled, []);
  const [database, setDatabase] = useState<OfflineDatabase | null>(null);

  useEffect(() => {
    // The device's documents have time; a tap may be the last before the phone is put away.
    if (communityId && isWanted && typeof indexedDB !== "undefined")
      globalThis.methodsStore = openMethodsStore(communityId);
  }, [communityId, isWanted]);

  useEffect(() => {
    if (!isTime || !communityId || !isWanted) return;
    openDatabase(communityId)
      .then((opened) => {
        setDatabase(opened);
        if (opened) return;
        noteNoDatabase();
        noteDeviceRead();
      })
      .catch((error: unknown) => {
        report(error);
        noteDeviceRead();
      });
  }, [isTime, communityId, isWanted]);

  useEffect(() => {
    if (!database) return undefined;
    const onRefused = (): void => {
      import("imports/startup/client/refused-work")
        .then(({ showRefusedWork }) => dispatch(showRefusedWork()))
        .catch(report);
    };
    let stop: (() => void) | undefined;
    let isOver = false;
    const begin = async (): Promise<void> => {
      const [{ syncOffline }] = await Promise.all([
        // Without it nobody sends what the device keeps, however long the connection is back.
        loadAtLast(() => import("korvessa-utilities/lib/offline/database/sync-offline")),
        database.changeUser(userId),
      ]);
      if (isOver) return;
      stop = syncOffline({ database, communityId, accountId, personId, onRefused });
      onRefused();
    };
    begin().catch(report);
    return () => {
      isOver = true;
      stop?.();
    };
  }, [database, communityId, accountId, personId, userId, dispatch]);
}
