/*
 * Builds side-by-side groups and the named sections of a page from the same kind of group. A row
 * begins with two columns of half the width, while a section begins with the one plain group of
 * `LayoutGroupColumns` and then sets its own type and name.
 */
import { styled } from "korvessa-collections/obj-factories/style-settings/defaults/style-settings";
import Group, { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import { defineFactory } from "korvessa-utilities/common/factories";
import WIDGETS, { type WidgetType } from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

const column = defineFactory(Group).option("styleSetting", styled({ widgetWidth: "50%" }));

/** Groups side by side. */
const GroupColumns = groupOf(column, column)
  .attr("widgetType", WIDGETS.GROUP_COLUMNS)
  .attr("widgetName", "Group");

export default GroupColumns;

/** A part of every page that has the same layout: one column to begin with. */
export const LayoutGroupColumns = groupOf(Group).attr("widgetType", WIDGETS.GROUP_COLUMNS);

/**
 * The type set here replaces the GROUP_COLUMNS that `LayoutGroupColumns` brings along; only the
 * sidebar passes that same type again.
 */
const section = (name: string, widgetType: WidgetType): Factory =>
  defineFactory(LayoutGroupColumns).attr("widgetType", widgetType).attr("name", name);

export const Header = section("header", WIDGETS.GROUP_HEADER);
export const Sidebar = section("sidebar", WIDGETS.GROUP_COLUMNS);
export const Content = section("main content", WIDGETS.GROUP_CONTENT);
export const Footer = section("footer", WIDGETS.GROUP_FOOTER);
export const StickyFooter = section("sticky footer", WIDGETS.GROUP_STICKY_FOOTER);
/**
 * Has the same name as `Content`, so only the type tells the two apart.
 */
export const GroupAgenda = section("main content", WIDGETS.GROUP_AGENDA);
