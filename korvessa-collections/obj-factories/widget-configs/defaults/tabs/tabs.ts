import { styled } from "korvessa-collections/obj-factories/style-settings/defaults/style-settings";
import Group, { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import { defineFactory } from "korvessa-utilities/common/factories";
import WIDGETS from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

/** A group that is shown as a tab with this number. */
export const buildWidgetTab = (number: number): Factory =>
  defineFactory(Group)
    .attr("widgetName", `Tab ${number}`)
    .attr("hasCustomWidgetName", true)
    .option("styleSetting", styled({ widgetWidth: "auto" }));

/** Groups of which one is shown at a time. */
const Tabs = groupOf(buildWidgetTab(1), buildWidgetTab(2))
  .attr("widgetType", WIDGETS.TABS)
  .attr("widgetName", "Tabs")
  .attr("hasCustomWidgetName", true);

export default Tabs;
