/*
 * Gives a new navigation menu its first links. The candidates stand in two fixed lists, and the
 * kind of community decides which one is used. Links whose feature is switched off fall out, the
 * rest may be cut into rows, and the account's group may follow at the end. The result goes to
 * createNavLinkDefaults together with the id of the menu's widget, so that widget's id has to be
 * known before the menu can be filled.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type Community from "korvessa-collections/models/communities/community";
import {
  ACCOUNT_GROUP,
  createNavLinkDefaults,
  type NavLinkDefault,
} from "korvessa-collections/obj-factories/nav-links/defaults";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES, type CommunityFeature } from "korvessa-utilities/constants/community-features";
import { PRESET_PAGES_TYPES } from "korvessa-utilities/constants/preset-pages";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { chunk } from "korvessa-vendor/lodash";

/**
 * A link without a feature is offered wherever its list is used; one with a feature depends on the
 * community.
 */
type Link = Readonly<{ link: NavLinkDefault; feature?: CommunityFeature }>;

const { GAMIFICATION, MEETINGS, ORGANIZATIONS } = COMMUNITY_FEATURES;

/**
 * The order counts: links are passed on as they stand here, and rows are cut from this order after
 * the filter.
 */
const OF_EVENT: readonly Link[] = [
  { link: { name: "Agenda", icon: "far fa-calendar", pageType: TYPES.MEETINGS }, feature: MEETINGS },
  { link: { name: "Speakers", icon: "far fa-microphone", pageType: PRESET_PAGES_TYPES.SPEAKERS } },
  { link: { name: "Attendees", icon: "far fa-users", pageType: TYPES.ATTENDEES } },
  {
    link: { name: "Organizations", icon: "far fa-building", pageType: TYPES.ORGANIZATIONS },
    feature: ORGANIZATIONS,
  },
  { link: { name: "Maps", icon: "far fa-map", pageType: TYPES.MAPS } },
  { link: { name: "Discussions", icon: "far fa-comments", pageType: TYPES.MESSAGES_PUBLIC } },
  { link: { name: "Inbox", icon: "far fa-envelope", pageType: TYPES.MESSAGES_PRIVATE } },
  { link: { name: "Game", icon: "far fa-trophy", pageType: TYPES.GAMIFICATION }, feature: GAMIFICATION },
];

const OF_CONTAINER: readonly Link[] = [
  { link: { name: "Events", icon: "far fa-calendar", pageType: TYPES.UPCOMING_EVENTS } },
];

type Menu = Readonly<{
  siteId: string;
  widgetConfigId: string;
  /** On phones the account's links stand in the same menu. */
  hasAccount?: boolean;
  /** Large buttons stand side by side: so many in a row. */
  perRow?: number;
}>;

/** Lets a new menu lead to the pages of what the community has switched on. One that has links keeps them. */
export function fillMenu(
  community: Community,
  { siteId, widgetConfigId, hasAccount = false, perRow = 1 }: Menu,
): void {
  const { _id: communityId } = community;
  const present = { communityId, widgetConfigId };
  // A single link is enough to leave the menu as it is, so a second call adds no duplicates, but
  // it adds no links for features switched on since either.
  if (getCollection(COLLECTIONS_NAMES.NAV_LINKS).findOne(present)) return;
  const links = community.isAccountContainer() ? OF_CONTAINER : OF_EVENT;
  const offered: readonly NavLinkDefault[] = links.flatMap(({ link, feature }) =>
    !feature || community.isSomeFeatureEnabled(feature) ? [link] : [],
  );
  // With perRow 3 and all eight event links this gives "Row 1" and "Row 2" with three links each
  // and "Row 3" with two. With the default of 1 the links stay a flat list.
  const rows =
    perRow > 1
      ? chunk(offered, perRow).map((children, index) => ({ name: `Row ${index + 1}`, children }))
      : offered;
  // Added after the rows are cut, so the account's group is an entry of its own and takes no place
  // in a row.
  const navLinkDefaults = hasAccount ? [...rows, ACCOUNT_GROUP] : rows;
  createNavLinkDefaults({ navLinkDefaults, widgetConfig: { _id: widgetConfigId }, siteId, community });
}
