import { useCurrentPage } from "imports/ui/page/use-current-page";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Collections } from "korvessa-platform/collection/registry";
import type { Community } from "korvessa-ui/contexts/community";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { findRoute } from "korvessa-ui/router/routes";
import type { StoreState } from "korvessa-ui/store-state";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { useSelector } from "korvessa-vendor/react-redux";

export type StoredPage = Readonly<{
  community: Community;
  /** Nothing when the address leads nowhere. */
  page: Collections["pages"]["record"] | undefined;
  /** The root of the widgets that are shown with the page. */
  layoutId: string;
  pathname: string;
  /** The part of the page that the address means. */
  active: string | undefined;
}>;

const selectSiteId = ({ auth }: StoreState) => auth.get("siteId");

/** What a community has for an address; nothing when its site has no layouts. */
export function useStoredPage(pathname: string): StoredPage | undefined {
  const community = useCommunity();
  const siteId = useSelector(selectSiteId);
  const routes = useAppRouter()?.routes;
  const page = useCurrentPage(community?._id, pathname);
  const layoutId = useTracker(() => {
    if (!community) return undefined;
    const sites = getCollection(COLLECTIONS_NAMES.SITES);
    return (siteId ? sites.findOne(siteId) : sites.findDefault(community))?.getPageLayoutId(page?._id ?? "");
  }, [community, page, siteId]);
  const active = routes && findRoute(routes, pathname)?.branch.at(-1)?.active;
  return community && layoutId ? { community, page, layoutId, pathname, active } : undefined;
}
