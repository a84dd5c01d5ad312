import entity, { same } from "korvessa-collections/obj-factories/helpers/entity";
import { buildNested, type Scope } from "korvessa-collections/obj-factories/helpers/scopeable";
import { defineFactory } from "korvessa-utilities/common/factories";
import type { WidgetType } from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

/** Any widget. The option `styleSetting` holds the factory of its style. */
const WidgetConfig = defineFactory(entity)
  .attr("communityId", ["communityId"], same)
  .attr("parentId", ["parentId"], same)
  .attr("pageId", ["pageId"], same)
  .attr("widgetType", "")
  .option("styleSetting")
  .attr(
    "styleSetting",
    ["styleSetting", "scope", "widgetType"],
    (factory: Factory | undefined, scope: Scope, widgetType: string) =>
      factory && buildNested(factory, scope, {}, { widgetType }),
  );

export default WidgetConfig;

/** A widget of this type, which begins with what every widget has. */
export const ofType = (widgetType: WidgetType): Factory =>
  defineFactory(WidgetConfig).attr("widgetType", widgetType);
