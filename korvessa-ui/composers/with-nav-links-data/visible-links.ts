import type NavLink from "korvessa-collections/models/nav-link";
import type PageRoute from "korvessa-collections/models/page-route";
import type { Collections } from "korvessa-platform/collection/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type { Community } from "korvessa-ui/contexts/community";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { isSuperStaff } from "korvessa-utilities/common/scanner";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD } from "korvessa-utilities/constants/permissions";
import { isPageOffered } from "korvessa-utilities/constants/system-pages";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { keyBy } from "korvessa-vendor/lodash";

export type Reader = Readonly<{
  community: Community | undefined;
  profile: CurrentProfile | undefined;
  /** Also somebody who does not take part in the community. */
  isSignedIn: boolean;
  /** How the organisation takes part for which they work. */
  organizationProfile: Collections["organizations-profiles"]["record"] | undefined;
  siteId: string | null | undefined;
  isMobile: boolean;
  isConnected: boolean;
}>;

type Prepared = Readonly<{
  pageRoute: PageRoute | undefined;
  page: Collections["pages"]["record"] | undefined;
  roles: Readonly<Record<string, { _id: string }>>;
}>;

/**
 * Who may see a link's page may see the link. A group, and a link to another address, have no page: they are for those
 * who may see pages at all.
 */
function prepare(links: readonly NavLink[]): Readonly<Record<string, Prepared>> {
  const routes = keyBy(getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).find({}).fetch(), "_id");
  const pages = keyBy(getCollection(COLLECTIONS_NAMES.PAGES).find({}).fetch(), "_id");
  const roles = keyBy(getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES).find({}).fetch(), "_id");
  return Object.fromEntries(
    links.map((link) => {
      const pageRouteId = link.route?.pageRouteId;
      const pageRoute = pageRouteId ? routes[pageRouteId] : undefined;
      const page = pageRoute && pages[pageRoute.pageId];
      const found = pageRouteId ? (page?.rolesIds ?? []).flatMap((id) => roles[id] ?? []) : link.getRoles();
      return [link._id, { pageRoute, page, roles: keyBy(found ?? [], "_id") }];
    }),
  );
}

/** What a link says of those who are not to see it. */
function isMeantFor(
  link: NavLink,
  { profile, community, organizationProfile, isConnected }: Reader,
): boolean {
  const member = memberProfile(profile);
  const isStaff = Boolean(member?.staffOrganizationId);
  const isHidden =
    (link.hiddenWhenLoggedOut && !member) ||
    (link.hiddenWhenOffline && !isConnected) ||
    (link.hideFromOrganizationStaff && isStaff) ||
    (link.showOnlyForOrganizationStaff && !isStaff) ||
    (link.showOnlyInCordova && !isCordova()) ||
    (link.showOnlyForSuperStaff && !isSuperStaff({ personProfile: member, community, organizationProfile }));
  return !isHidden;
}

const isOnSite = (pageRoute: PageRoute | undefined, siteId: string | null | undefined): boolean =>
  !siteId || !pageRoute || pageRoute.siteIds.length === 0 || pageRoute.siteIds.includes(siteId);

/**
 * Whoever is signed in without taking part in the event, or no longer, gets no menu of their own. The way to sign out
 * is left to them, with its group.
 */
function findWaysOut(links: readonly NavLink[], prepared: ReturnType<typeof prepare>, reader: Reader) {
  if (!reader.isSignedIn || memberProfile(reader.profile)) return new Set<string>();
  const ways = links.filter(({ _id }) => prepared[_id]?.page?.systemPageType === "LOGOUT");
  return new Set(ways.flatMap(({ _id, parentId }) => [_id, parentId ?? _id]));
}

/** All links of the community's menus that somebody may see on their device, in their order. A reactive source. */
export function findVisibleLinks(reader: Reader): NavLink[] {
  const { community, profile, siteId, isMobile } = reader;
  const links = getCollection(COLLECTIONS_NAMES.NAV_LINKS)
    .find({ [isMobile ? "showOnMobile" : "showOnDesktop"]: true }, { sort: { position: 1 } })
    .fetch();
  const prepared = prepare(links);
  const isAllowed = getCollection(COLLECTIONS_NAMES.PERMISSIONS).canForNavLinks({
    community,
    source: profile,
    action: CRUD.READ,
    preparedNavLinkRoles: prepared,
  });
  const leadsSomewhere = ({ _id }: NavLink): boolean =>
    isOnSite(prepared[_id]?.pageRoute, siteId) &&
    (!community || isPageOffered(community, prepared[_id]?.page));
  const visible = links.filter((link) => isMeantFor(link, reader) && leadsSomewhere(link) && isAllowed(link));
  // A link goes with its group, and a group without links leads nowhere.
  const ids = new Set(visible.map(({ _id }) => _id));
  const groups = new Set(visible.map(({ parentId }) => parentId));
  const shown = visible.filter(
    ({ _id, parentId, isParent }) => (!parentId || ids.has(parentId)) && (!isParent || groups.has(_id)),
  );
  const waysOut = findWaysOut(links, prepared, reader);
  return waysOut.size > 0 ? links.filter((link) => shown.includes(link) || waysOut.has(link._id)) : shown;
}
