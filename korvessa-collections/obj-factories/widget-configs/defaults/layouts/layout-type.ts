/*
 * Builds a page frame whose children are fixed sections instead of a free list. It replaces the
 * `_children` option of `Group`, from which `children` and `childrenIds` follow, so the option
 * `children` has no effect here.
 */
import { buildNested, type Scope } from "korvessa-collections/obj-factories/helpers/scopeable";
import Group from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import {
  Footer,
  Header,
  Sidebar,
  StickyFooter,
} from "korvessa-collections/obj-factories/widget-configs/defaults/group-columns/group-columns";
import { defineFactory } from "korvessa-utilities/common/factories";
import SIDEBAR_POSITIONS from "korvessa-utilities/constants/sidebar-positions";
import WIDGETS from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

/**
 * The order of the keys counts: `_children` is built in it and the ids are picked by the same
 * index, so `sidebarId` is `childrenIds[1]`.
 */
const SECTIONS = { header: Header, sidebar: Sidebar, footer: Footer, stickyFooter: StickyFooter };

/** The frame of a page. It has all four sections, whatever it shows, and knows them by name. */
export const LayoutType = defineFactory(Group)
  .attr("widgetType", WIDGETS.PAGE_LAYOUT)
  .attr("sidebarPosition", SIDEBAR_POSITIONS.RIGHT)
  .option("_children", ["scope", ...Object.keys(SECTIONS)], (scope: Scope, ...sections: readonly Factory[]) =>
    sections.map((section) => buildNested(section, scope)),
  );

// Gives each section an option, which `_children` depends on by name, and an attribute for the id
// of what was built.
for (const [index, [name, factory]] of Object.entries(SECTIONS).entries())
  LayoutType.option(name, factory).attr(
    `${name}Id`,
    ["childrenIds"],
    (ids: readonly unknown[]) => ids[index],
  );
