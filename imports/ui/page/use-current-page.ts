import { getCollection } from "korvessa-platform/collection/registry";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { findRoute } from "korvessa-ui/router/routes";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The community's page at an address: that of the route's type, else the one that was given this address. */
export function useCurrentPage(communityId: string | null | undefined, pathname: string) {
  const routes = useAppRouter()?.routes;
  return useTracker(() => {
    if (!communityId || !routes) return undefined;
    const pages = getCollection(COLLECTIONS_NAMES.PAGES);
    const systemPageType = findRoute(routes, pathname)?.branch.at(-1)?.systemPageType;
    if (systemPageType) return pages.findOne({ communityId, systemPageType });
    const found = getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).findOne({ communityId, route: pathname });
    return found ? pages.findOne(found.pageId) : undefined;
  }, [communityId, routes, pathname]);
}
