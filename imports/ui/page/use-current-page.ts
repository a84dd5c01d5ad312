/*
 * Finds the page record for a path in the local collections and follows their changes. The
 * router's match gives a system page type, which leads to a lookup by type; a path without a type
 * is looked up among the stored page routes.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Collections } from "korvessa-platform/collection/registry";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { findRoute } from "korvessa-ui/router/routes";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CONFIGS } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";

type Page = Collections["pages"]["record"];

/** The pages that serve for types without widgets of their own. */
const SERVED_BY: Readonly<Partial<Record<SystemPageType, SystemPageType>>> = {
  COMMUNICATIONS_SETTINGS: "ACCOUNT_SETTINGS",
  TRADE_SHOW_ORGANIZATIONS: "ORGANIZATIONS",
};

function findByAddress(communityId: string, route: string): Page | undefined {
  // Two steps: the route record gives a pageId, and that gives the page. Either one may be absent,
  // which yields undefined.
  const found = getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).findOne({ communityId, route });
  return found && getCollection(COLLECTIONS_NAMES.PAGES).findOne(found.pageId);
}

const findByType = (communityId: string, systemPageType: SystemPageType): Page | undefined =>
  getCollection(COLLECTIONS_NAMES.PAGES).findOne({ communityId, systemPageType });

/** The community's page at an address: that of the route's type, else the one that was given this address. */
export function useCurrentPage(communityId: string | null | undefined, pathname: string): Page | undefined {
  const routes = useAppRouter()?.routes;
  return useTracker(() => {
    if (!communityId || !routes) return undefined;
    // The last entry of the branch is the innermost matching route, so its type counts and not
    // that of a parent.
    const type = findRoute(routes, pathname)?.branch.at(-1)?.systemPageType;
    if (!type) return findByAddress(communityId, pathname);
    const other = SERVED_BY[type];
    const own = findByType(communityId, type);
    // A page of the type itself wins over a substitute.
    if (own || !other) return own;
    // For COMMUNICATIONS_SETTINGS without its own page, the page stored under that type's
    // configured route is tried first, then the ACCOUNT_SETTINGS page.
    return findByAddress(communityId, CONFIGS[type].route) ?? findByType(communityId, other);
  }, [communityId, routes, pathname]);
}
