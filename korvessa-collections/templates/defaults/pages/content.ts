/** The pieces of which the contents of default pages are put together. */
import { styled } from "korvessa-collections/obj-factories/style-settings/defaults/style-settings";
import { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import GroupColumns, {
  Content,
} from "korvessa-collections/obj-factories/widget-configs/defaults/group-columns/group-columns";
import { PageHeader } from "korvessa-collections/obj-factories/widget-configs/samples";
import type { StyleAttributes } from "korvessa-schema/models/style-setting";
import { defineFactory } from "korvessa-utilities/common/factories";
import type { Factory } from "korvessa-vendor/factory";

type Styles = Readonly<Partial<StyleAttributes>>;

export const inStyle = (widget: Factory, styles: Styles): Factory =>
  defineFactory(widget).option("styleSetting", styled(styles));

/** Administrators find the widget under this name. */
export const named = (widgetName: string, widget: Factory): Factory =>
  defineFactory(widget).attr("widgetName", widgetName).attr("hasCustomWidgetName", true);

/** Groups side by side. */
export const row = (name: string, styles: Styles, ...columns: readonly Factory[]): Factory =>
  named(name, inStyle(defineFactory(GroupColumns).option("children", columns), styles));

export const around = (group: Factory): Factory => defineFactory(Content).option("children", [group]);

/** A page with these widgets, one below the other. */
export const contentOf = (...widgets: readonly Factory[]): Factory => around(groupOf(...widgets));

/** The same, where administrators find a style to change. */
export const styledContentOf = (...widgets: readonly Factory[]): Factory =>
  around(inStyle(groupOf(...widgets), {}));

/** The title of the page, over its whole width. */
export const headerRow = (name: string): Factory => row(name, {}, groupOf(PageHeader));
