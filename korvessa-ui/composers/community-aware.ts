/*
 * Gives a view the community whose id stands in the store's auth state. The store part comes first
 * in the chain, because the lookup needs its communityId and runs again when that changes. The
 * view is held back by not calling onData, and a warning says who is waiting.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { Community } from "korvessa-ui/contexts/community";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Where = Readonly<{ communityId: string | null | undefined; accountId: string | null | undefined }>;

/**
 * The id from the store wins over a communityId passed by the parent.
 */
const mapState = ({ auth }: StoreState): Where => ({
  communityId: auth.get("communityId"),
  accountId: auth.get("accountId"),
});

/** Adds the current community. Until it has arrived, nothing is rendered. */
export const communityAware = ({ callerName }: Readonly<{ callerName?: string }> = {}) =>
  compose(
    withReduxConnect(mapState),
    composeWhileDrawn(
      ({ communityId }: Where, onData: OnData<{ community: Community }>) => {
        // Without an id the collection is not asked, and the view waits just as for a community
        // that has not arrived.
        const community = communityId && getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
        if (community) return onData(null, { community });
        const caller = callerName ? `from ${callerName} ` : "";
        // With callerName "Header" the text begins "communityAware from Header is blocking";
        // without one the "from" part is left out.
        _console.warn(
          `communityAware ${caller}is blocking the render because it does not have a community ${communityId} yet`,
        );
      },
      { propsToWatch: ["communityId"] },
      { composerName: "communityAwareTrackerMapper" },
    ),
  );
