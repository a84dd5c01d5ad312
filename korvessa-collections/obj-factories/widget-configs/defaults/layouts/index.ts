/*
 * Makes the root of a site's layouts and one factory for each type of page layout. The root begins
 * with a single plain group and takes its `siteId` from the caller. The page layouts all extend
 * `LayoutType`, so they share its sections and the ids of these.
 */
import { same } from "korvessa-collections/obj-factories/helpers/entity";
import Group, { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import { LayoutType } from "korvessa-collections/obj-factories/widget-configs/defaults/layouts/layout-type";
import { defineFactory } from "korvessa-utilities/common/factories";
import WIDGETS, { type WidgetType } from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

/** The root of a site's layouts. */
export const Layouts = groupOf(Group).attr("widgetType", WIDGETS.LAYOUTS).attr("siteId", ["siteId"], same);

const layout = (widgetType: WidgetType): Factory => defineFactory(LayoutType).attr("widgetType", widgetType);

export const PageLayout = layout(WIDGETS.PAGE_LAYOUT);
export const PageLayoutStickyFooter = layout(WIDGETS.PAGE_LAYOUT_STICKY_FOOTER);
export const PageLayoutDoubleFooter = layout(WIDGETS.PAGE_LAYOUT_DOUBLE_FOOTER);
export const ListLayout = layout(WIDGETS.LIST_LAYOUT);
/**
 * Still builds a header, a sidebar and both footers, as `LayoutType` does; only the type differs.
 */
export const ContentOnlyLayout = layout(WIDGETS.CONTENT_ONLY_LAYOUT);
