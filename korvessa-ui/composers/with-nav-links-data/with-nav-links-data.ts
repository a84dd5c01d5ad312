/*
 * Works out, inside a tracker, which links of a menu the reader gets. Device data, connection and
 * user id are added first because the tracker reads them as properties. One search then finds the
 * visible links of all menus, from which the lists for the wanted menus are picked by id and
 * handed on through `onData`.
 */
import type NavLink from "korvessa-collections/models/nav-link";
import { getCollection } from "korvessa-platform/collection/registry";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { withDeviceData } from "korvessa-ui/composers/with-device-data/with-device-data";
import { withIsConnected } from "korvessa-ui/composers/with-is-connected";
import { adminNavLinksData } from "korvessa-ui/composers/with-nav-links-data/admin-nav-links-data";
import { findVisibleLinks } from "korvessa-ui/composers/with-nav-links-data/visible-links";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { Community } from "korvessa-ui/contexts/community";
import type { RouteParams } from "korvessa-ui/router/routes";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { isEqual } from "korvessa-vendor/lodash";

type Options = Readonly<{
  /** Adds the links by which administrators edit the page. */
  showAdminNavLinks?: boolean;
  /** Also brings the links of the menu that `activeNavWidgetConfigId` names. */
  shouldGetActiveNavLinks?: boolean;
}>;

type Needed = Readonly<{
  /** The menu. */
  widgetConfigId: string;
  activeNavWidgetConfigId?: string | null | undefined;
  community?: Community | undefined;
  profile?: CurrentProfile | undefined;
  siteId?: string | null | undefined;
  pageId?: string | null | undefined;
  routeParams?: RouteParams | undefined;
  isAdmin?: boolean;
  isKorvessaAdmin?: boolean;
}>;

type Around = Readonly<{ userId: string | null | undefined; isMobile: boolean; isConnected: boolean }>;

type Added = Readonly<{ navLinks: NavLink[]; activeNavLinks: NavLink[] }>;

/**
 * These are compared by identity, so a new `community` or `profile` object counts as a change. A
 * further property that the tracker reads has to be named here or compared in `shouldSubscribe`,
 * or a change in it alone goes unnoticed there.
 */
const WATCHED = [
  "isMobile",
  "isConnected",
  "widgetConfigId",
  "siteId",
  "pageId",
  "community",
  "profile",
  "userId",
  "isAdmin",
  "isKorvessaAdmin",
] as const;

/** A visitor works for nobody. */
function findOrganizationProfile(profile: CurrentProfile | undefined, communityId: string | undefined) {
  const organizationId = memberProfile(profile)?.staffOrganizationId;
  // Without an organisation nothing is subscribed to or looked up.
  if (!organizationId) return undefined;
  // One object serves as both the argument of the subscription and the selector, so the lookup
  // asks for the same organisation and community. It can still find nothing, and the reader then
  // counts as having no organisation profile.
  const own = { organizationId, communityId };
  subscribe("organizations/profiles#byOrganizationId", own);
  return getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES).findOne(own);
}

/** Adds the links of a menu that the reader may see on their device. */
export const withNavLinksData = ({
  showAdminNavLinks = false,
  shouldGetActiveNavLinks = false,
}: Options = {}) =>
  compose(
    withDeviceData({ name: "NavLinksData" }),
    withIsConnected({ callerName: "WithNavLinksData" }),
    withReduxConnect(({ auth }: StoreState) => ({ userId: auth.get("userId") })),
    composeWithTracker(
      (props: Needed & Around, onData: OnData<Added>) => {
        const { widgetConfigId, activeNavWidgetConfigId, community, profile, pageId, routeParams } = props;
        const { siteId, userId, isMobile, isConnected } = props;
        const organizationProfile = findOrganizationProfile(profile, community?._id);
        const isSignedIn = Boolean(userId);
        const reader = { community, profile, isSignedIn, organizationProfile, siteId, isMobile, isConnected };
        const visible = findVisibleLinks(reader);
        // `filter` gives a new array at each call, so the admin links pushed below do not end up
        // in `visible` or in another menu's list.
        const linksOf = (menu: string) => visible.filter((link) => link.widgetConfigId === menu);

        const navLinks = linksOf(widgetConfigId);
        // The option alone is not enough: there must be a community and one of the two flags,
        // which the caller has to supply because no composer here adds them.
        if (showAdminNavLinks && community && (props.isAdmin || props.isKorvessaAdmin)) {
          const page = pageId ? getCollection(COLLECTIONS_NAMES.PAGES).findOne(pageId) : undefined;
          const own = Object.values(adminNavLinksData(community, page, routeParams));
          navLinks.push(...own.filter(({ isVisible }) => isVisible));
        }
        // A missing id, or the id of the same menu, means that there is no other menu to pick.
        const isOther = activeNavWidgetConfigId && activeNavWidgetConfigId !== widgetConfigId;
        // With menu `main` and active menu `side`, this holds the links of `side`, without admin
        // links. With `main` for both, or with the option off, it is the very same array as
        // `navLinks`, admin links included.
        const activeNavLinks =
          shouldGetActiveNavLinks && isOther ? linksOf(activeNavWidgetConfigId) : navLinks;
        onData(null, { navLinks, activeNavLinks });
      },
      {
        // `routeParams` is compared by content, so a new object with the same parameters is no
        // change. The active menu's id counts only where the option makes use of it.
        shouldSubscribe: (props, next) =>
          WATCHED.some((name) => props[name] !== next[name]) ||
          !isEqual(props.routeParams, next.routeParams) ||
          (shouldGetActiveNavLinks && props.activeNavWidgetConfigId !== next.activeNavWidgetConfigId),
      },
      { composerName: "withNavLinksDataTrackerMapper" },
    ),
  );
