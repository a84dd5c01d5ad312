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

type Link = Readonly<{ link: NavLinkDefault; feature?: CommunityFeature }>;

const { GAMIFICATION, MEETINGS, ORGANIZATIONS } = COMMUNITY_FEATURES;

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
}>;

/** Lets a new menu lead to the pages of what the community has switched on. One that has links keeps them. */
export function fillMenu(community: Community, { siteId, widgetConfigId, hasAccount = false }: Menu): void {
  const { _id: communityId } = community;
  const present = { communityId, widgetConfigId };
  if (getCollection(COLLECTIONS_NAMES.NAV_LINKS).findOne(present)) return;
  const links = community.isAccountContainer() ? OF_CONTAINER : OF_EVENT;
  const navLinkDefaults = links.flatMap(({ link, feature }) =>
    !feature || community.isSomeFeatureEnabled(feature) ? [link] : [],
  );
  if (hasAccount) navLinkDefaults.push(ACCOUNT_GROUP);
  createNavLinkDefaults({ navLinkDefaults, widgetConfig: { _id: widgetConfigId }, siteId, community });
}
