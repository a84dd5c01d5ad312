import { useCurrentPage } from "imports/ui/page/use-current-page";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Collections } from "korvessa-platform/collection/registry";
import type { Community } from "korvessa-ui/contexts/community";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { StoreState } from "korvessa-ui/store-state";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { useSelector } from "korvessa-vendor/react-redux";

export type StoredPage = Readonly<{
  community: Community;
  page: Collections["pages"]["record"];
  /** The root of the widgets that are shown with the page. */
  layoutId: string;
}>;

const selectPlace = ({ routing }: StoreState): string =>
  routing.locationBeforeTransitions?.pathname ?? window.location.pathname;
const selectSiteId = ({ auth }: StoreState) => auth.get("siteId");

/** The page that a community has for the current address; nothing when its site has no layout for it. */
export function useStoredPage(): StoredPage | undefined {
  const community = useCommunity();
  const siteId = useSelector(selectSiteId);
  const page = useCurrentPage(community?._id, useSelector(selectPlace));
  const layoutId = useTracker(() => {
    if (!community || !page?.contentId) return undefined;
    const sites = getCollection(COLLECTIONS_NAMES.SITES);
    return (siteId ? sites.findOne(siteId) : sites.findDefault(community))?.getPageLayoutId(page._id);
  }, [community, page, siteId]);
  return community && page && layoutId ? { community, page, layoutId } : undefined;
}
