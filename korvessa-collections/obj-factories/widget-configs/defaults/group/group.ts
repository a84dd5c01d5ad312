/*
 * Makes a widget that contains others and builds those others along with it. The child factories
 * pass through the option `_children`, which builds each of them with this group's `_id` as the
 * `parentId` of its scope. The attributes `children` and `childrenIds` both read that one result,
 * so ids and children agree in number and order, and both are empty without children.
 */
import { same } from "korvessa-collections/obj-factories/helpers/entity";
import { buildNested, type Scope } from "korvessa-collections/obj-factories/helpers/scopeable";
import WidgetConfig from "korvessa-collections/obj-factories/widget-configs/defaults/widget-config";
import { defineFactory } from "korvessa-utilities/common/factories";
import WIDGETS from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

type Built = Readonly<Record<string, unknown>>;

/** Holds the widgets that the factories of its option `children` build. */
const Group = defineFactory(WidgetConfig)
  .attr("widgetType", WIDGETS.GROUP)
  .option("children", [])
  .option(
    "_children",
    ["children", "scope", "_id"],
    (children: readonly Factory[], scope: Scope, parentId: string) =>
      children.map((child) => buildNested(child, { ...scope, parentId })),
  )
  .attr("children", ["_children"], same)
  .attr("childrenIds", ["_children"], (children: readonly Built[]) => children.map(({ _id }) => _id));

export default Group;

/** A group of these widgets. */
export const groupOf = (...children: readonly Factory[]): Factory =>
  defineFactory(Group).option("children", children);
