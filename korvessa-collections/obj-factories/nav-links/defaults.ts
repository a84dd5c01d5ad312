import { getCollection } from "korvessa-platform/collection/registry";
import { isClient } from "korvessa-platform/environment";
import type Community from "korvessa-collections/models/communities/community";
import type PageRoute from "korvessa-collections/models/page-route";
import type { NavLink } from "korvessa-schema/models/nav-links/nav-link";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  COMMUNITY_FEATURES,
  type CommunityFeature,
  FEATURE_BY_TARGET,
} from "korvessa-utilities/constants/community-features";
import { CONFIGS as PRESET_PAGES, type PresetPageType } from "korvessa-utilities/constants/preset-pages";
import { ROUTE_TYPES } from "korvessa-utilities/constants/routes";
import {
  CONFIGS as SYSTEM_PAGES,
  type SystemPageType,
  TYPES,
} from "korvessa-utilities/constants/system-pages";

/** A link as lists of them write it: it leads to the page that the community has of a type, or to an address. */
export type NavLinkDefault = Readonly<Partial<Omit<NavLink, "children" | "systemPageType">>> &
  Readonly<{
    pageType?: SystemPageType | PresetPageType;
    redirectUrl?: string;
    /** The link is left out where a community has switched on none of these. */
    features?: readonly CommunityFeature[];
    /** Makes the link a group of these. */
    children?: readonly NavLinkDefault[];
  }>;

type Menu = Readonly<{ widgetConfig: Readonly<{ _id: string }>; siteId: string; community: Community }>;

/** What people find under their own name in the head of a page. */
export const ACCOUNT_GROUP = {
  name: "Account",
  icon: "far fa-user",
  hiddenWhenLoggedOut: true,
  children: [
    { name: "My Profile", pageType: TYPES.ACCOUNT_SETTINGS },
    {
      name: "My Agenda",
      pageType: TYPES.MY_AGENDA,
      features: [COMMUNITY_FEATURES.MEETINGS, COMMUNITY_FEATURES.MEETINGS_PRIVATE],
    },
    { name: "My QR Code", pageType: TYPES.MY_QR_CODE },
    // A part of the profile's page.
    { name: "Notification Settings", redirectUrl: SYSTEM_PAGES.NOTIFICATION_SETTINGS.route },
    {
      name: "My Organization",
      pageType: TYPES.ORGANIZATION_SETTINGS,
      showOnlyForOrganizationStaff: true,
    },
    { name: "Sign Out", pageType: TYPES.LOGOUT },
  ],
} as const satisfies NavLinkDefault;

const isSystemPage = (type: SystemPageType | PresetPageType): type is SystemPageType => type in TYPES;

/** Pages of features that a community has switched off may be missing. */
function isExpected(type: SystemPageType | PresetPageType, community: Community): boolean {
  const { roles } = isSystemPage(type) ? SYSTEM_PAGES[type] : PRESET_PAGES[type];
  const features = roles.flatMap((role) => (typeof role === "string" && FEATURE_BY_TARGET[role]) || []);
  return features.length === 0 || community.isSomeFeatureEnabled(...features);
}

function findPageRoute(navLink: NavLinkDefault, { siteId, community }: Menu): PageRoute | undefined {
  const { pageType, singleSite = false } = navLink;
  if (!pageType) return undefined;
  const { _id: communityId } = community;
  const subject = `${community.name}:${communityId}::No page`;
  const page = getCollection(COLLECTIONS_NAMES.PAGES).findOne({
    communityId,
    $or: [{ systemPageType: pageType }, { presetPageType: pageType }],
  });
  if (!page) {
    if (!singleSite && isExpected(pageType, community))
      _console.error(`${subject} for page type ${pageType}`, navLink);
    return undefined;
  }
  const pageRoute = getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).findOne({
    pageId: page._id,
    communityId,
    siteIds: siteId,
  });
  if (!pageRoute && !singleSite)
    _console.error(
      `${subject} route for page ${page._id} and siteId ${siteId} for page type ${pageType}`,
      navLink,
    );
  return pageRoute;
}

function routeOf(navLink: NavLinkDefault, menu: Menu): NavLink["route"] {
  const pageRoute = findPageRoute(navLink, menu);
  if (pageRoute) return { ...navLink.route, type: ROUTE_TYPES.ROUTE, pageRouteId: pageRoute._id };
  const customUrl = navLink.redirectUrl ?? navLink.route?.customUrl;
  return customUrl ? { ...navLink.route, type: ROUTE_TYPES.CUSTOM_URL, customUrl } : undefined;
}

/** Those that lead nowhere are left out. Groups stay, also when nothing is left in them. */
function insertAll(navLinks: readonly NavLinkDefault[], menu: Menu, parentId?: string): void {
  const { widgetConfig, community } = menu;
  let position = 0;
  for (const navLink of navLinks) {
    const { children, pageType, redirectUrl: _address, features, ...fields } = navLink;
    if (features && !community.isSomeFeatureEnabled(...features)) continue;
    const route = routeOf(navLink, menu);
    if (!route && !children) continue;
    const place = { widgetConfigId: widgetConfig._id, communityId: community._id, position: position++ };
    const kind = children
      ? { isParent: true, showOnDesktop: true, showOnMobile: true, route: undefined }
      : { route, parentId, systemPageType: pageType && isSystemPage(pageType) ? pageType : undefined };
    const id = getCollection(COLLECTIONS_NAMES.NAV_LINKS).insert(
      { ...fields, ...place, ...kind },
      { skipMove: true },
    );
    if (children) insertAll(children, menu, id);
  }
}

/** Stores the links that a new menu begins with. Server only. */
export function createNavLinkDefaults({
  navLinkDefaults,
  ...menu
}: Menu & Readonly<{ navLinkDefaults: readonly NavLinkDefault[] | undefined }>): void {
  if (isClient) return;
  if (navLinkDefaults) insertAll(navLinkDefaults, menu);
  else _console.error(`Wrong defaults setup for ${String(navLinkDefaults)}`);
}
