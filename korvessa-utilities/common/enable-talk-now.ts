import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Selector } from "korvessa-platform/documents/types";
import { isClient } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { randomId } from "korvessa-platform/random";
import { textOf } from "korvessa-utilities/common/operation";
import { Provided } from "korvessa-utilities/common/provided";
import {
  getDesktopNavigationWidgetWithNavLinks,
  getWidgetConfigWithAncestors,
} from "korvessa-utilities/common/widgets-utils";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import WIDGETS from "korvessa-utilities/constants/widgets";

type HeaderConfig = Readonly<{
  communityId: string;
  widgetType: string;
  accountWidgetConfigId: string;
}>;

/** Gives a new desktop header its account menu; the widget collection hands it in. */
export const desktopHeaderLinks = new Provided<(widgetConfigId: string, header: HeaderConfig) => void>(
  "the default links of a desktop header",
);

/** Puts a system page back into its default form; the page templates hand it in. */
export const systemPageReset = new Provided<(pageId: string, communityId: string) => void>(
  "the reset of system pages",
);

const has = (collectionName: string, selector: Selector): boolean =>
  getCollection(collectionName).findOne(selector, { fields: { _id: 1 } }) !== undefined;

export const isDesktopHeaderEnabled = (communityId: string): boolean =>
  has(COLLECTIONS_NAMES.WIDGET_CONFIGS, { communityId, widgetType: WIDGETS.DESKTOP_HEADER });

export function isTalkNowFlagEnabled(communityId: string): boolean {
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  return community?.isSomeFeatureEnabled(COMMUNITY_FEATURES.TALK_NOW) ?? false;
}

/** Whether people can call the staff of organizations: they need a place from which to do it. */
export const isTalkNowEnabled = (communityId: string): boolean =>
  isTalkNowFlagEnabled(communityId) &&
  (isDesktopHeaderEnabled(communityId) || has(COLLECTIONS_NAMES.MEETINGS, { communityId, isTalkNow: true }));

/** The menu of a community's layout, the row in which it stands, and the group around that row. */
function findNavigation(communityId: string) {
  const [navigation] = getWidgetConfigWithAncestors(communityId, { widgetType: WIDGETS.NAVIGATION });
  const around = navigation?.ancestors ?? [];
  const columns = around.find(({ widgetType }) => widgetType === WIDGETS.GROUP_COLUMNS);
  const group = around.find(
    ({ widgetType, childrenIds }) =>
      widgetType === WIDGETS.GROUP && columns !== undefined && childrenIds.includes(columns._id),
  );
  if (navigation && columns && group) return { navigation, columns, group };
  throw new MethodError(
    NOT_FOUND_ERROR,
    `The layout of community "${communityId}" has no navigation in a row of a group, whose place the desktop header could take`,
  );
}

function replaceNavigation(communityId: string): string {
  const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  const navLinks = getCollection(COLLECTIONS_NAMES.NAV_LINKS);
  const { navigation, columns, group } = findNavigation(communityId);
  const header = {
    widgetType: WIDGETS.DESKTOP_HEADER,
    widgetName: "Desktop Header",
    accountWidgetConfigId: randomId(),
    communityId,
  };
  const headerId = widgets.addToGroup({ widgetGroup: group, widgetConfig: header });

  const moved = { $set: { widgetConfigId: headerId } };
  navLinks.update({ widgetConfigId: navigation._id }, moved, { multi: true });
  // The header has an account menu of its own.
  navLinks.remove({ communityId, widgetConfigId: headerId, name: "Account" });
  desktopHeaderLinks.get()(headerId, header);

  widgets.remove(columns._id, { recursive: true });
  const [first] = getDesktopNavigationWidgetWithNavLinks(communityId);
  if (textOf(first, "widgetType") === WIDGETS.DESKTOP_HEADER)
    widgets.remove(navigation._id, { noHooks: true });
  return headerId;
}

/**
 * Puts a desktop header with the same links in the place of a community's menu. Answers the header's id, or
 * nothing when there is one already. Server only.
 */
export function enableDesktopHeader(communityId: string): string | undefined {
  if (isClient || isDesktopHeaderEnabled(communityId)) return undefined;
  return atomic(() => replaceNavigation(communityId));
}

function resetOrganizationDetails(communityId: string): void {
  const selector = { communityId, systemPageType: TYPES.ORGANIZATION_DETAILS };
  const pageId = getCollection(COLLECTIONS_NAMES.PAGES).findOne(selector)?._id;
  if (pageId === undefined)
    throw new MethodError(
      NOT_FOUND_ERROR,
      `Community "${communityId}" has no page for organization details, on which talk now would be shown`,
    );
  systemPageReset.get()(pageId, communityId);
}

/** Those who have been asked already keep what was said. */
export function markStaff(among: Selector & Readonly<{ communityId: string }>): void {
  getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).update(
    { ...among, staffOrganizationId: { $ne: null }, "membership.isTalkNowStaff": null },
    { $set: { "membership.isTalkNowStaff": true } },
    { multi: true },
  );
}

/** Lets people call the staff of organizations at once. All of it happens or nothing. Server only. */
export function enableTalkNow(communityId: string): void {
  atomic(() => {
    enableDesktopHeader(communityId);
    resetOrganizationDetails(communityId);
    markStaff({ communityId });
  });
}
