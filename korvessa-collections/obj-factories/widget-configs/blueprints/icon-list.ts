/*
 * Builds a row of equal columns, each with a picture, a heading and a text. The number of columns
 * is known only when the list is built, so the children are made in the option `_children` and not
 * passed to `groupOf`. Each column is built with the list's id as its `parentId`, which ties it to
 * the tree.
 */
import { buildNested, type Scope } from "korvessa-collections/obj-factories/helpers/scopeable";
import { styled } from "korvessa-collections/obj-factories/style-settings/defaults/style-settings";
import {
  ImageItem,
  inStyle,
  padding,
  paragraph,
} from "korvessa-collections/obj-factories/widget-configs/blueprints/helpers";
import { Text, TextHeading } from "korvessa-collections/obj-factories/widget-configs/defaults/content";
import { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import { defineFactory } from "korvessa-utilities/common/factories";
import BLUEPRINTS from "korvessa-utilities/constants/blueprints";
import WIDGETS from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";

/**
 * Centred explicitly, because `paragraph` aligns to the left by default and writes the alignment
 * into the text itself.
 */
const description = paragraph("Description goes here. Edit this widgets to change it.", "center");

/**
 * The outer group is the row and the inner one its only column, in which picture, heading and text
 * stand below each other.
 */
const iconItem = groupOf(
  groupOf(
    inStyle(ImageItem, {
      ...padding("0", "0", "15px", "0"),
      alignment: "center",
      imageHeight: "100%",
      imageWidth: "125px",
    }),
    inStyle(defineFactory(TextHeading).attr("widgetName", "Heading").attr("value", "Heading goes here"), {
      ...padding("0", "15px", "8px", "15px"),
      contentMaxWidth: "1200px",
      alignment: "center",
      headingFontSize: "18px",
    }),
    inStyle(defineFactory(Text).attr("widgetName", "Text").attr("value", description), {
      ...padding("0", "15px", "30px", "15px"),
      alignment: "center",
    }),
  ),
)
  .attr("widgetType", WIDGETS.GROUP_COLUMNS)
  .attr("widgetName", "Icon Item");

/**
 * The width is rounded to two decimals: five columns get "20.00%" each, three get "33.33%" and so
 * add up to 99.99%, never more than the row in these cases.
 */
const column = (count: number): Factory =>
  inStyle(groupOf(iconItem), {
    ...padding("0", "0", "0", "0"),
    widgetWidth: `${(100 / count).toFixed(2)}%`,
  });

/** Pictures with a few words each, side by side: as many as the option `count` says. */
const IconList = groupOf()
  .attr("widgetType", WIDGETS.GROUP_COLUMNS)
  .attr("widgetName", "Icon List")
  .attr("fromBlueprint", BLUEPRINTS.ICON_LIST)
  .option("count", 5)
  .option("_children", ["count", "scope", "_id"], (count: number, scope: Scope, parentId: string) =>
    Array.from({ length: count }, () => buildNested(column(count), { ...scope, parentId })),
  )
  .option("styleSetting", styled({ ...padding("60px", "0px", "30px", "0px"), contentMaxWidth: "1000px" }));

/**
 * A `count` of 0 gives a list without columns; `column` is then not called, so nothing is divided
 * by zero.
 */
export default IconList;
