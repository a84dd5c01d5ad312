import type { Candidate } from "imports/startup/client/initial-data/should-update";
import { shouldUpdate } from "imports/startup/client/initial-data/should-update";
import { setScope } from "imports/ui/actions/auth";
import store from "imports/ui/store";
import { getCollection } from "korvessa-platform/collection/registry";
import { autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { showFlashNotification } from "korvessa-ui/actions/flashes";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { adds } from "korvessa-ui/util/compose/composer";
import { subscribeInitialData } from "korvessa-ui/util/subscribe-initial-data";
import type { Scope } from "korvessa-utilities/common/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { startListeningToChanges } from "korvessa-utilities/lib/fast-methods/client";
import { dropPreloaded } from "korvessa-utilities/lib/fast-methods/preloaded";
import { enableFeaturesOf } from "korvessa-utilities/lib/offline/enabled-features";
import { useEffect } from "korvessa-vendor/react";

export const ONE_MINUTE = 60_000;

type SetLoading = (loading: boolean, caller?: Readonly<{ callerName?: string }>) => void;

/** The step that finds out where the page is, and brings what all of its screens need. */
export type InitialData = Composer<object, Readonly<{ setLoading: SetLoading }>>;

type Options = Readonly<{
  /** Where the device believes to be. A reactive source. */
  read: () => Candidate;
  /** Hears of each scope that is confirmed by its community. */
  remember: (scope: Scope) => void;
}>;

const currentScope = (): Scope => {
  const { auth } = store.getState();
  return {
    accountId: auth.get("accountId"),
    communityId: auth.get("communityId"),
    siteId: auth.get("siteId"),
  };
};

/** Says in which community the page is, unless the store knows it. */
export function enter(next: Candidate): void {
  if (next.communityId && shouldUpdate(currentScope(), next)) store.dispatch(setScope(next));
}

/** The community that the data are of: the one in the scope, else the only one that has come. */
function findCommunity(communityId: string | null | undefined) {
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  return communityId ? communities.findOne(communityId) : communities.findOne({});
}

const warnOfWait = (): void =>
  store.dispatch(
    showFlashNotification({
      type: FLASH_WARNING,
      message: "This takes longer than usual. Check your connection, or load the page again.",
    }),
  );

/** Brings the initial data of the scope, and of each one that takes its place. Answers what ends it. */
function bring({ read, remember }: Options, setLoading: SetLoading): () => void {
  const callerName = "setInitialData";
  const patience = setTimeout(warnOfWait, ONE_MINUTE);
  let wasOpen = false;
  const computation = autorun((run) => {
    const candidate = read();
    enter(candidate);
    const { communityId } = candidate;
    const { subscriber, feed } = nonreactive(() => ({
      subscriber: subscribeInitialData(),
      feed: communityId ? startListeningToChanges({ namespace: communityId }) : undefined,
    }));
    run.onInvalidate(() => {
      feed?.stop();
      for (const subscription of subscriber.subscriptions) subscription.stopNow?.();
    });
    autorun(() => {
      const community = findCommunity(communityId);
      if (!community) return nonreactive(() => setLoading(true, { callerName }));
      setLoading(false, { callerName });
      enableFeaturesOf(community);
      clearTimeout(patience);
      // The server knows what to show in the place of an event that is closed. The phone app's page stays as it is.
      if (community.disabledAt && wasOpen && !isCordova()) return window.location.reload();
      wasOpen = !community.disabledAt;
      // Without a connection a subscriber counts as ready, but has brought nothing.
      if (!subscriber.subscriptions.every((subscription) => subscription.ready())) return undefined;
      dropPreloaded();
      const { accountId, _id } = community;
      const scope = { accountId, communityId: _id, siteId: candidate.siteId ?? community.getScope().siteId };
      enter(scope);
      return remember(scope);
    });
  });
  return () => {
    clearTimeout(patience);
    computation.stop();
  };
}

export const setInitialData = (name: string, options: Options): InitialData =>
  adds(name, ({ setLoading }: Readonly<{ setLoading: SetLoading }>) => {
    useEffect(() => bring(options, setLoading), [setLoading]);
    return {};
  });
