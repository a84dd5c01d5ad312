/*
 * Reads the community and site ids from the store, then resolves them to a site record in the
 * browser's collections. A site found by its id wins; otherwise the community's record is looked
 * up and its default site taken. The two composers must stand in this order, because the second
 * works on the properties that the first adds.
 */
import type { Collections } from "korvessa-platform/collection/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Where = Readonly<{ communityId: string | null | undefined; siteId: string | null | undefined }>;
type Found = Readonly<{
  site: Collections["sites"]["record"] | undefined;
  siteId: string | null | undefined;
}>;

const mapState = ({ auth, preview }: StoreState): Where => ({
  communityId: auth.get("communityId"),
  siteId: auth.get("siteId") ?? preview?.siteId,
});

/** Adds the current site: the one that is open, else the community's event app. */
const siteAware = () =>
  compose(
    withReduxConnect(mapState),
    composeWhileDrawn(
      ({ communityId, siteId }: Where, onData: OnData<Found>) => {
        const sites = getCollection(COLLECTIONS_NAMES.SITES);
        const current = siteId ? sites.findOne(siteId) : undefined;
        if (current) return onData(null, { site: current, siteId });
        const community = communityId && getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
        const site = community ? sites.findDefault(community) : undefined;
        // The id follows the site that is handed on: with "s1" not found and "s2" as the default,
        // the view gets "s2". With no default either, it keeps "s1" beside an undefined `site`.
        onData(null, { site, siteId: site?._id ?? siteId });
      },
      { propsToWatch: ["communityId", "siteId"] },
      { composerName: "siteAwareTrackerMapper" },
    ),
  );

export default siteAware;
