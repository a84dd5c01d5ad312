/*
 * Creates the default account links for a desktop header and stores the id of their parent link on
 * the header widget. The links belong to `accountWidgetConfigId`, not to the header's own id, and
 * that same id serves to find the parent link afterwards.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { widgets } from "korvessa-collections/collections/widget-configs/tree";
import { ACCOUNT_GROUP, createNavLinkDefaults } from "korvessa-collections/obj-factories/nav-links/defaults";
import { desktopHeaderLinks } from "korvessa-utilities/common/enable-talk-now";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import WIDGETS from "korvessa-utilities/constants/widgets";

type Header = Readonly<{
  communityId: string;
  widgetType: string;
  accountWidgetConfigId: string;
  accountGroupNavLinkId?: string | null;
}>;

/** Gives a new desktop header its account menu. */
export function createDefaultNavLinksDesktopHeader(widgetId: string, header: Header): void {
  const { communityId, widgetType, accountWidgetConfigId, accountGroupNavLinkId } = header;
  // A header that already has its group is left alone, so no second set of links is made for it.
  if (widgetType !== WIDGETS.DESKTOP_HEADER || accountGroupNavLinkId) return;
  const site = getCollection(COLLECTIONS_NAMES.SITES).findOne({ communityId });
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  if (!site || !community) return;
  createNavLinkDefaults({
    navLinkDefaults: [ACCOUNT_GROUP],
    widgetConfig: { _id: accountWidgetConfigId },
    siteId: site._id,
    community,
  });
  const group = getCollection(COLLECTIONS_NAMES.NAV_LINKS).findOne({
    communityId,
    widgetConfigId: accountWidgetConfigId,
    name: ACCOUNT_GROUP.name,
    isParent: true,
  });
  if (group) widgets().update(widgetId, { $set: { accountGroupNavLinkId: group._id } }, { communityId });
}

// Runs on load: the function is provided only once this module has been imported.
desktopHeaderLinks.provide(createDefaultNavLinksDesktopHeader);
