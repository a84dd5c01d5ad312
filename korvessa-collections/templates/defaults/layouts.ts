import { getCollection } from "korvessa-platform/collection/registry";
import type Site from "korvessa-collections/models/site";
import type { Scope } from "korvessa-collections/obj-factories/helpers/scopeable";
import { EventApp as EmptyEventApp, Website as EmptyWebsite } from "korvessa-collections/obj-factories/sites";
import * as widgets from "korvessa-collections/obj-factories/widget-configs/defaults";
import { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import { defineFactory } from "korvessa-utilities/common/factories";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import DEVICES from "korvessa-utilities/constants/devices";
import WIDGETS from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

const { ContentOnlyLayout, GroupColumns, Header, Layouts, ListLayout, Logo, PageLayout } = widgets;

/** The root of a site's layouts shows all that it holds, so each layout has a root of its own. */
const rootOf = (layout: Factory): Factory => defineFactory(Layouts).option("children", [layout]);

const DesktopHeader = defineFactory(widgets.DesktopHeader).attr("onlyForDevice", DEVICES.LAPTOP);
const MobileHeader = defineFactory(widgets.MobileHeader).attr("onlyForDevice", DEVICES.MOBILE);

const withHeader = (layout: Factory, ...shown: readonly Factory[]): Factory => {
  const row = defineFactory(GroupColumns).option("children", [groupOf(...shown)]);
  return defineFactory(layout).option("header", defineFactory(Header).option("children", [groupOf(row)]));
};

const mainLayout = rootOf(withHeader(PageLayout, DesktopHeader, MobileHeader));

/** The app of an event, whose pages have its name, its menu and the way to one's account above them. */
export const EventApp = defineFactory(EmptyEventApp).option("mainLayout", mainLayout);
/** The same pages at an address of their own. */
export const Website = defineFactory(EmptyWebsite).option("mainLayout", mainLayout);

/** The layouts that single pages have instead, by their type. */
const OTHERS = new Map<unknown, Factory>([
  [WIDGETS.LIST_LAYOUT, rootOf(withHeader(ListLayout, Logo))],
  [WIDGETS.CONTENT_ONLY_LAYOUT, rootOf(ContentOnlyLayout)],
]);

/** Has the site show a page in the layout of this type, which all such pages share. */
export function giveLayout(site: Site, pageId: string, layoutType: unknown, scope: Scope): void {
  const layout = OTHERS.get(layoutType);
  if (!layout) throw new Error(`There is no layout of type "${String(layoutType)}"`);
  const { communityId, _id: siteId } = site;
  const configs = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  const present = configs
    .find({ communityId, widgetType: WIDGETS.LAYOUTS, siteId })
    .fetch()
    .find((root) => root.getChildren().some(({ widgetType }) => widgetType === layoutType));
  const layoutId = present?._id ?? configs.insert(layout.build({}, { scope: { ...scope, siteId } }));
  getCollection(COLLECTIONS_NAMES.SITES).update(
    siteId,
    { $push: { pageLayouts: { pageId, layoutId } } },
    { communityId },
  );
}
